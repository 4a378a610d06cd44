/** The user's district, by which lists of services, shops and local offers are chosen. Kept under `region`. */
import { addDeviceLoc } from '../api/account'
import { getRegionCode } from '../api/profile'
import { payload } from '../core/outcome'
import { currentPosition, locationEnabled, openLocationSettings } from '../platform/location'
import { getIosPermission, getPermission, permit } from '../platform/permissions'
import { isIos, isPhone, phone, type AddressParts } from '../platform/phone'
import { modalConfirm } from '../platform/prompts'
import { getPushClientId } from '../platform/push'
import { storage } from '../platform/storage'
import { parseJson } from '../utils/json'

export interface RegionInfo extends Partial<AddressParts> {
  latitude?: number
  longitude?: number
  /** The server's code of the district. */
  region?: string
  /** A city that the user chose himself; lists prefer it to the district. */
  cityRegion?: string
  cityName?: string
}

/** The district in which something is looked for. */
export interface Area {
  region?: string
  /** The district's name. */
  regionText: string
  /** Province, city and district, joined by "-". */
  regionPath: string
}
export const areaOf = ({ region, province, city, district }: RegionInfo): Area => ({
  region,
  regionText: district ?? '',
  regionPath: [province, city, district].filter(Boolean).join('-'),
})

export const storedRegion = () => parseJson<RegionInfo>(storage.get('region'), {})

/** Where the mall searches for the user: in the city that he chose, else in his district. */
export function searchArea() {
  const { region, cityRegion } = storedRegion()
  return cityRegion ? { position: cityRegion } : { region }
}

/** From now on the mall searches in this city. */
export const chooseCity = (cityName: string, cityRegion: string) =>
  void keep({ ...storedRegion(), cityRegion, cityName })

/**
 * The stored position, or with `useCache` false a fresh one; fails when the phone gives none, or the server doesn't say which
 * district it is in.
 */
export async function getLocation(useCache = true, prompt = true): Promise<RegionInfo> {
  if (useCache && storedRegion().region) return storedRegion()
  void askPermission(prompt)
  const { latitude, longitude, address, region } = await freshPosition()
  return keep({ ...(useCache && chosenCity()), latitude, longitude, ...address, region })
}

const turnOn = { title: '请开启定位', content: '请开启定位，获取当前位置', confirmText: '去开启' }

/** Where the user is now. On a phone that does not tell it, he is led to the setting that allows it. */
export async function locateHere(): Promise<RegionInfo | undefined> {
  if (isPhone && !(await permit('LOCATION')))
    await modalConfirm({ ...turnOn, title: '请开启授权', content: '请开启定位授权', cancelText: '' }).then(
      () => phone.openSettings({ page: 'app' }),
      () => {},
    )
  else if (!(await locationEnabled()))
    await modalConfirm({ ...turnOn, cancelText: '' }).then(openLocationSettings, () => {})
  else return getLocation(false).catch(() => undefined)
}

/** Refreshes the stored position in the background; a city that the user chose stays chosen. */
export async function initLocation(): Promise<RegionInfo> {
  void askPermission(false)
  const { address, region } = await freshPosition()
  return keep({ ...chosenCity(), ...address, region })
}

function chosenCity() {
  const { cityRegion, cityName } = storedRegion()
  return cityRegion && { cityRegion, cityName }
}

function keep(record: RegionInfo) {
  storage.set('region', JSON.stringify(record))
  return record
}

// eslint-disable-next-line no-restricted-syntax -- asked of the phone, whoever uses it
let hasAsked = false
async function askPermission(prompt: boolean) {
  // A browser has no settings to which its user could be led: he hears of them once.
  if (!isPhone && hasAsked) return
  hasAsked = true
  try {
    await (isIos ? getIosPermission('LOCATION') : getPermission('LOCATION'))
    if (!prompt || (await locationEnabled())) return
    await modalConfirm({ ...turnOn, cancelText: '稍后开启' }).then(openLocationSettings)
  } catch (refusal) {
    console.log(refusal)
  }
}

async function freshPosition() {
  const position = await currentPosition()
  const { address, ...point } = position
  const { city, country, district, province, street, streetNum } = address
  const place = { city, country, district, province, street, streetNum }
  const remarks = JSON.stringify(position)
  void payload(addDeviceLoc({ ...point, ...place, remarks, device_no: getPushClientId() || null }))
  const found = await payload(getRegionCode(district))
  if (!found) throw new Error('no district')
  return { ...position, region: found.region }
}
