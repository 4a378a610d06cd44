/** What the app shows of maps. A place is a text, "latitude,longitude", as records hold it. */
import { isAndroid, isIos } from './phone'
import { toast } from './prompts'
import { mapPictureUrl } from './settings'

/** The point that a text holds, if it is one. */
export function pointOf(lal: string) {
  const [latitude, longitude] = lal.split(',').map(part => (part.trim() ? Number(part) : NaN))
  return Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? { latitude, longitude } : undefined
}

/** Opens the phone's map application at a place; in a browser, a map's web page. */
export function openMap(lal: string, name = '位置') {
  if (!lal) return
  const point = pointOf(lal)
  if (!point) return toast('位置信息有误，无法打开地图')
  const { latitude, longitude } = point
  const label = encodeURIComponent(name)
  if (isAndroid) location.href = `geo:${latitude},${longitude}?q=${latitude},${longitude}(${label})`
  else if (isIos) location.href = `maps://?ll=${latitude},${longitude}&q=${label}`
  else window.open(`https://uri.amap.com/marker?position=${longitude},${latitude}&name=${label}`, '_blank', 'noopener')
}

/** The address of a picture of the surroundings; undefined while the build names nobody who draws them. */
export function mapPicture(lal: string) {
  const point = pointOf(lal)
  if (!point || !mapPictureUrl) return undefined
  return mapPictureUrl.replace('{latitude}', `${point.latitude}`).replace('{longitude}', `${point.longitude}`)
}
