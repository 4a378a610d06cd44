/** The cloud warehouses, each the base of one district. */
import type { WarehouseBase } from '../../src/types/onboarding'
import { pictureNamed } from './pictures'
import type { World } from './parts'

export type Warehouse = WarehouseBase

/** Four cities; the district of the sample administrator comes first. */
const served = /^430[1-4](?!00)/

export const createWarehouses = ({ regions }: World): Warehouse[] =>
  Object.entries(regions.names)
    .filter(([region]) => served.test(region))
    .map(([region, name]) => ({
      region,
      name,
      userName: `${name}云仓`,
      userPhoto: pictureNamed('shops/warehouse'),
    }))
