/** What the kit asks the app for. */
import { regionList, regionTownsList } from './api/profile'
import { payload } from './core/outcome'
import { fetched } from './core/request'
import { handIn } from './kit/app'
import { getLocation, storedRegion } from './store/position'
import { hasPermission, useUserStore } from './store/user'
import { platformRoles } from './types/user'

/**
 * Must run before the kit calls `app()`, which gives undefined until then. Each entry is a
 * function, so user and position are read at the time of each call.
 */
export const equipKit = () =>
  handIn({
    // Large, and of no use to the first page.
    choices: async (kind, query) => (await fetched('choices', import('./store/choices'))).kinds[kind](query),
    // Without a list the result stays undefined, not an empty array.
    regions: async parent =>
      (await payload(regionList(parent)))?.map(({ region, name }) => ({ value: region, text: name })),
    // A street's value is its `id`, where a region's is its `region` code.
    streets: async district =>
      (await payload(regionTownsList(district)))?.map(({ id, name }) => ({ value: id, text: name })),
    district: () => storedRegion().region,
    // A failure of `getLocation` rejects this promise too.
    findDistrict: async () => (await getLocation(false)).region,
    followsLinks: () => !!useUserStore().userInfo.isAdmin,
    passesAtOnce: () => hasPermission(platformRoles),
  })
