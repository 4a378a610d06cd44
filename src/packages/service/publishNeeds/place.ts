import { computed } from 'vue'
import { usePage } from '../../../core/page'
import { districtIn } from '../../../kit/choose/districts'
import { areaOf, locateHere, type Area } from '../../../store/position'
import { addressLine } from '../../../utils/address'
import type { NeedDraft } from './need'

/** Where the work is: where the phone finds itself, unless the user says so or the place is known from the start. */
export function useNeedPlace(need: NeedDraft, placed: boolean) {
  async function locate() {
    if (placed) return
    const here = await locateHere()
    if (!here?.province || placed) return
    placed = true
    const { latitude, longitude, region } = here
    Object.assign(need, {
      regionCode: Number(region) || '',
      regionText: areaOf(here).regionPath,
      address: addressLine(here),
      lal: `${latitude},${longitude}`,
    } satisfies Partial<NeedDraft>)
  }
  usePage({ onShow: locate })

  const area = computed({
    get: (): Area => ({
      region: String(need.regionCode || ''),
      regionText: need.regionText,
      regionPath: need.regionText,
    }),
    set({ region, regionPath }) {
      placed = true
      // Workmen read the district and go to the address: it lies there, or is chosen again.
      if (Number(region) !== Number(need.regionCode)) Object.assign(need, { address: '', lal: '' })
      Object.assign(need, { regionCode: Number(region), regionText: regionPath })
    },
  })
  /** The need appears in the district of its place. */
  async function choosePlace({ address, lal }: { address: string; lal: string }) {
    placed = true
    Object.assign(need, { address, lal })
    const district = await districtIn(address)
    if (district && need.address === address)
      Object.assign(need, { regionCode: Number(district.region), regionText: district.path.join('-') })
  }

  return { area, choosePlace }
}
