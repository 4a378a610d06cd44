/** The cloud warehouses, each the base of one district. */
import type { WarehouseBase } from '../../src/types/onboarding'
import { pictureNamed } from './pictureSamples'
import type { World } from './parts'

export type Warehouse = WarehouseBase

/** The district of the sample administrator comes first. */
const cities = ['430100', '430200', '430300', '430400']

export const createWarehouses = ({ regions }: World): Warehouse[] =>
  cities
    .flatMap(city => regions.children(city))
    .map(({ region, name }) => ({
      region,
      name,
      userName: `${name}云仓`,
      userPhoto: pictureNamed('shops/warehouse'),
    }))
