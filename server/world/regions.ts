/** The region tree: provinces, cities and districts by their six-digit codes, and the streets of a district. */
import { areaList } from '@vant/area-data'
import { Refused } from '../refused'
import { byKey } from '../sums'

const streetNames = ['人民路', '解放', '新华', '文艺路', '东风', '湘江', '望月湖', '桂花坪']

/** The platform knows no streets there. */
const withoutStreets = ['430181']

/** Whether a code is that of a district, as addresses name it; provinces and cities have codes too. */
export const isDistrict = (code: unknown) => Object.hasOwn(areaList.county_list, String(code))
/** The code of a district that somebody has chosen. */
export function district(code: unknown, message: string) {
  if (!isDistrict(code)) throw new Refused(message)
  return String(code)
}

const country = '100000'
const names: Record<string, string> = { ...areaList.province_list, ...areaList.city_list, ...areaList.county_list }
function parentOf(code: string) {
  if (code.endsWith('0000')) return country
  return code.endsWith('00') ? `${code.slice(0, 2)}0000` : `${code.slice(0, 4)}00`
}
const below = byKey(Object.keys(names), parentOf)

const codeOfDistrict = new Map(Object.entries(areaList.county_list).map(([code, name]) => [name, code]))

export function createRegions() {
  /** The district that an address names; without its city it is the one in the city of `near`. */
  function named(address: string, near: string) {
    const cityOf = (code: string) => `${code.slice(0, 4)}00`
    const known = Object.keys(areaList.county_list).filter(code => address.includes(names[code]))
    return (
      known.find(code => address.includes(names[cityOf(code)])) ?? known.find(code => cityOf(code) === cityOf(near))
    )
  }

  return {
    names,
    /** Province, city and district of a district's code; records have commas between them. */
    path: (code: string, between = ',') =>
      [`${code.slice(0, 2)}0000`, `${code.slice(0, 4)}00`, code].map(part => names[part]).join(between),
    codeOf: (district: string) => codeOfDistrict.get(district),
    named,
    /** Whether an address can lie in a district: it names that one, or none. */
    mayHold: (district: string, address: string) => address.includes(names[district]) || !named(address, district),
    children: (parent = country) =>
      (below.get(parent) ?? []).map(code => ({ id: Number(code), region: code, name: names[code] })),
    towns: (district: string) =>
      isDistrict(district) && !withoutStreets.includes(district)
        ? streetNames.map((name, index) => ({ id: Number(district) * 100 + index + 1, name: `${name}街道` }))
        : [],
  }
}
export type Regions = ReturnType<typeof createRegions>
