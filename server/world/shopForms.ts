/** What the forms of a shop tell. */
import { isServing } from '../../src/types/user'
import { idList } from '../lists'
import { Refused } from '../refused'
import { isMobile, texts } from '../shapes'
import type { World } from './parts'
import { districtOf, type Shop, type ShopForm } from './shops'

/** Service types by their ids, with the group above each. */
export const kindPaths = ({ types }: World, ids: number[]) =>
  ids.flatMap(id => {
    const group = types.REGISTER.find(({ childs }) => childs?.some(kind => kind.id === id))
    const kind = group?.childs!.find(kind => kind.id === id)
    return group && kind ? { id, path: `${group.serveTypeName}/${kind.serveTypeName}` } : []
  })

/** What a shop trades in: goods categories, or service types of a local merchant. */
export function tradedCategories(world: World, { role, categoryIds }: Pick<Shop, 'role' | 'categoryIds'>) {
  if (isServing(role)) return kindPaths(world, categoryIds)
  return categoryIds.flatMap(id => {
    const category = world.goods.category(id)
    return category ? { id, path: [category.parent?.name, category.name].filter(Boolean).join('/') } : []
  })
}

/**
 * All that a form writes but the papers behind the shop. A new one whose address names no district lies in that of its
 * owner.
 */
export function readShop(
  world: World,
  body: Record<string, unknown>,
  role: Shop['role'],
  old: Shop | undefined,
  home: string,
): Omit<ShopForm, 'companyId' | 'brandIds'> {
  const form = texts(body, 'name', 'tel', 'address', 'photo')
  if (!isMobile(form.tel)) throw new Refused('请填写正确的联系电话')
  const lal = body.lal === undefined ? (old?.lal ?? null) : String(body.lal ?? '') || null
  const region = districtOf(world.regions, { ...form, lal }, old ?? { address: '', lal: null, region: home })
  const categories = tradedCategories(world, { role, categoryIds: idList(body.categories ?? body.relCategoryIds) })
  if (!categories.length) throw new Refused('请选择至少一个分类')
  const organization = body.organization === undefined ? (old?.organization ?? 1) : Number(body.organization) ? 1 : 0
  return { ...form, lal, region, organization, categoryIds: categories.map(({ id }) => id) }
}
