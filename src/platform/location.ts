/** Where the phone is, with the address of the point. */
import { isIos, isPhone, phone, type AddressParts, type FoundPlace } from './phone'
import { baseUrl } from './settings'

interface Position {
  latitude: number
  longitude: number
  altitude: number
  accuracy: number
  address: AddressParts
}

export async function currentPosition(): Promise<Position> {
  const { coords } = await fix({ enableHighAccuracy: true, timeout: 10000, maximumAge: 60000 })
  const { latitude, longitude, accuracy } = coords
  const address = await addressOf({ latitude, longitude })
  // Maps of the mainland are drawn in a shifted system; iPhones report plain positions.
  const point = isIos ? { latitude, longitude } : toMapSystem(latitude, longitude)
  return { ...point, accuracy, altitude: coords.altitude ?? 0, address }
}

async function fix(options: PositionOptions) {
  if (isPhone) return (await import('@capacitor/geolocation')).Geolocation.getCurrentPosition(options)
  return new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  )
}

const addressOf = (point: { latitude: number; longitude: number }): Promise<AddressParts> =>
  isPhone ? phone.addressOf(point) : geocode(`latitude=${point.latitude}&longitude=${point.longitude}`)

/** The places that an address, or a part of one, may mean; the likeliest first. */
export const findPlaces = async (text: string): Promise<FoundPlace[]> =>
  isPhone ? (await phone.placesNamed({ text })).places : geocode(`text=${encodeURIComponent(text)}`)

/** A browser has no geocoder: the server tells of the places that it knows. */
async function geocode(query: string) {
  const reply = await fetch(`${baseUrl()}/geocode?${query}`)
  if (!reply.ok) throw new Error('no answer')
  return reply.json()
}

export const locationEnabled = async () => !isPhone || (await phone.locationEnabled()).enabled
export const openLocationSettings = async () => {
  if (isPhone) await phone.openSettings({ page: 'location' })
}

/** From GPS coordinates (WGS 84) to those of Chinese maps (GCJ 02). */
function toMapSystem(latitude: number, longitude: number) {
  const [x, y] = [longitude - 105, latitude - 35]
  if (x < -33 || x > 33 || y < -34.2 || y > 20.9) return { latitude, longitude }
  const { sin, cos, sqrt, abs, PI } = Math
  const wave = (at: number, ...heights: [height: number, per: number][]) =>
    heights.reduce((sum, [height, per]) => sum + (height * 2 * sin(at * PI * per)) / 3, 0)
  const short = wave(x, [20, 6], [20, 2])
  const north =
    -100 +
    2 * x +
    3 * y +
    0.2 * y * y +
    0.1 * x * y +
    0.2 * sqrt(abs(x)) +
    short +
    wave(y, [20, 1], [40, 1 / 3]) +
    wave(y, [160, 1 / 12], [320, 1 / 30])
  const east =
    300 +
    x +
    2 * y +
    0.1 * x * x +
    0.1 * x * y +
    0.1 * sqrt(abs(x)) +
    short +
    wave(x, [20, 1], [40, 1 / 3]) +
    wave(x, [150, 1 / 12], [300, 1 / 30])
  const [radius, flattening] = [6378245, 0.006693421622965943]
  const angle = (latitude * PI) / 180
  const bend = 1 - flattening * sin(angle) ** 2
  return {
    latitude: latitude + (north * 180) / (((radius * (1 - flattening)) / (bend * sqrt(bend))) * PI),
    longitude: longitude + (east * 180) / ((radius / sqrt(bend)) * cos(angle) * PI),
  }
}
