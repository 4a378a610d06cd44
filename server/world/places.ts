/** Where some districts lie: what the sample knows of geography. */
import type { Regions } from './regions'

const places: [latitude: number, longitude: number, code: string][] = [
  [28.193, 112.989, '430102'],
  [28.235, 112.931, '430104'],
  [28.137, 113.034, '430111'],
  [28.112, 112.99, '430103'],
  [28.256, 112.985, '430105'],
  [28.353, 112.819, '430112'],
  [27.836, 113.152, '430211'],
  [29.378, 113.12, '430602'],
  [39.921, 116.443, '110105'],
  [39.959, 116.298, '110108'],
  [31.221, 121.544, '310115'],
  [31.188, 121.436, '310104'],
  [23.125, 113.361, '440106'],
  [22.533, 113.93, '440305'],
  [30.572, 104.066, '510107'],
  [30.554, 114.316, '420106'],
  [30.26, 120.13, '330106'],
  [32.06, 118.797, '320102'],
  [34.234, 108.945, '610113'],
  [29.563, 106.551, '500103'],
  [34.746, 113.625, '410105'],
  [36.651, 117.12, '370102'],
  [26.075, 119.297, '350102'],
  [28.683, 115.858, '360102'],
  [41.805, 123.431, '210102'],
  [25.04, 102.712, '530102'],
]

export function nearestDistrict(latitude: number, longitude: number) {
  const distance = ([north, east]: (typeof places)[number]) =>
    (north - latitude) ** 2 + ((east - longitude) * Math.cos((latitude * Math.PI) / 180)) ** 2
  return places.reduce((nearest, place) => (distance(place) < distance(nearest) ? place : nearest))[2]
}

/** Latitude and longitude of a district, or of its city, joined by a comma; empty for one that lies elsewhere. */
export function positionOf(district: string) {
  const near = [6, 4].map(length => places.find(([, , code]) => code.slice(0, length) === district.slice(0, length)))
  return (
    near
      .find(place => place)
      ?.slice(0, 2)
      .join() ?? ''
  )
}

/** Whether two districts belong to the same city. */
export const isSameCity = (one: string, other: string) => one.slice(0, 4) === other.slice(0, 4)

/** How many kilometres lie between two positions, each with latitude and longitude joined by a comma. */
export function kilometres(one: string, other: string) {
  const [[north, east], [otherNorth, otherEast]] = [one, other].map(position => position.split(',').map(Number))
  return 111 * Math.hypot(north - otherNorth, (east - otherEast) * Math.cos((north * Math.PI) / 180))
}

/** How far a place is from a district, as text; undefined for one in another city, or known only to lie there too. */
export function distanceFrom(district: string, { region, lal }: { region: string; lal: string | null }) {
  const here = positionOf(district)
  if (!here || !lal || lal === here || !isSameCity(region, district)) return undefined
  const away = kilometres(lal, here)
  return away < 1 ? `${Math.round(away * 100) * 10}m` : `${away.toFixed(1)}km`
}

/** What an address, or a part of one, may mean. A district without a place of its own lies where its city does. */
export function placesNamed(regions: Regions, text: string) {
  const addressOf = (code: string) => [...new Set(regions.path(code).split(','))].join('')
  const known = places.flatMap(([latitude, longitude, code]) =>
    [{ name: `${regions.names[code]}人民广场` }, ...regions.towns(code)].map(({ name }, index) => ({
      name,
      address: addressOf(code) + name,
      latitude: latitude + index * 0.004,
      longitude,
    })),
  )
  const found = known.filter(({ address }) => address.includes(text))
  if (found.length) return found.slice(0, 20)
  const district = Object.keys(regions.names).find(code => !code.endsWith('00') && text.startsWith(addressOf(code)))
  const place = district && places.find(([, , code]) => isSameCity(code, district))
  return place ? [{ name: text, address: text, latitude: place[0], longitude: place[1] }] : []
}
