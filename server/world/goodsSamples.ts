/** The sample goods, read from their table. */
import { type KeyValue, VerifyStatus } from '../../src/types/options'
import { day } from '../clock'
import { cents } from '../format'
import { seeded } from '../random'
import type { Category, Sku } from './goods'
import { goodsTable } from './goodsTableSamples'
import type { World } from './parts'
import { pictureOf } from './pictureSamples'
import type { Shop } from './shops'

/** Promises that go only with goods of which the table says so. */
const suited: Record<string, RegExp> = { 一年质保: /保修\S*一年/, 坏单包赔: /储存/ }
const sellingLines = ['当季热卖', '产地直发 新鲜到家', '老顾客回购多', '限时尝鲜价', '店长推荐', '']

/** "颜色: 白色 黑色; 尺码: M L*1.2" as dimensions with their values and price factors. */
const readChoices = (text: string) =>
  text.split(';').map(dimension => {
    // "净重: 2斤装 5斤装*2.2" gives the name 净重 with 2斤装 at factor 1 and 5斤装 at factor 2.2. Each
    // dimension needs its colon, or `values` is undefined and the trim throws.
    const [name, values] = dimension.split(':')
    const choices = values.trim().split(/ +(?=\S)/)
    return {
      name: name.trim(),
      values: choices.map(choice => choice.split('*')).map(([value, factor = '1']) => ({ value, factor: +factor })),
    }
  })

const valuesOf = (choices: { value: string }[]) => choices.map(({ value }) => value)

/**
 * Walks the table line by line, adding categories, groups and goods to the world. `sellers` maps
 * the name of each group to its shops, the main one first, and needs an entry for every group.
 */
export function fillGoods({ ids, qualifications: { promises }, goods }: World, sellers: Map<string, Shop[]>) {
  // All draws below share this one source, so their order matters: one more draw early on shifts
  // what later goods get.
  const random = seeded(23)
  const samplePromises = promises.records
    .filter(
      ({ type, verifyStatus, status }) =>
        type === 'PRODUCT_SERVE_PROMISE' && verifyStatus === VerifyStatus.VERIFY_PASSED && status,
    )
    // The others suit only some goods.
    .slice(0, 4)

  function sampleSkus(choices: ReturnType<typeof readChoices>, extra: KeyValue[], price: number, pic: string): Sku[] {
    const key = choices.map(({ name }) => name).join('+')
    // Builds every combination, one dimension at a time, and multiplies the factors: two colours
    // and two versions, one at 1.3, make four SKUs, two of them at 1.3. The start is one empty
    // combination, because from an empty list `flatMap` would build nothing.
    const combinations = choices.reduce<{ values: string[]; factor: number }[]>(
      (built, { values }) =>
        built.flatMap(one =>
          values.map(({ value, factor }) => ({ values: [...one.values, value], factor: one.factor * factor })),
        ),
      [{ values: [], factor: 1 }],
    )
    return combinations.map(({ values, factor }) => {
      const id = ids.next()
      // Despite its name this is the selling price; the cost price is 60% of it. A price of 3990
      // with factor 2.2 sells at 8778 and costs 5267, both rounded to whole numbers.
      const cost = Math.round(price * factor)
      return {
        id,
        name: values.join('/'),
        data: values.map(value => ({ key, value })),
        extra,
        price: cost,
        cost: Math.round(cost * 0.6),
        pic,
        stock: random.between(0, 9) ? random.between(5, 300) : 0,
        sign: `ST${id}`,
      }
    })
  }

  // These carry over from line to line: goods belong to the latest "#" and "##" above them, so
  // both must come before the first goods.
  let top: Category | undefined
  let group: Category | undefined
  let choices: ReturnType<typeof readChoices> = []
  let facts: KeyValue[] = []
  let groupId = 500
  for (const line of goodsTable.split('\n').filter(Boolean)) {
    const [mark, first, ...rest] = line.split(' ')
    if (mark === '#') {
      top = { id: Number(first), name: rest[0], icon: '', children: [] }
      goods.categories.push(top)
    } else if (mark === '##') {
      // Groups have no id in the table and are numbered from 501 on.
      group = { id: ++groupId, name: first, icon: '', parent: top, children: [] }
      top!.children.push(group)
      // After the title come the choices and the facts, both required, then attributes, which may
      // be missing.
      const [, kinds, about, brought] = line.split('|')
      choices = readChoices(kinds)
      facts = readChoices(about).map(({ name: key, values }) => ({ key, value: valuesOf(values).join(' ') }))
      if (brought)
        group.attributes = readChoices(brought).map(({ name, values }) => ({
          id: ids.next(),
          setId: group!.id,
          name,
          values: valuesOf(values),
        }))
    } else {
      // The first word of a goods line is its price. Each name after it, parted by " / ", becomes
      // goods of its own.
      for (const name of line.slice(mark.length + 1).split(' / ')) {
        const [pic, about] = [pictureOf(name), pictureOf(group!.name, '详情')]
        top!.icon ||= pic
        group!.icon ||= pic
        // The place in the list before this push. The remainders below use it to spread shops,
        // states and flags evenly, without drawing for them.
        const number = goods.records.length
        const [main, ...others] = sellers.get(group!.name)!
        // Odd numbers go to the main shop, even ones to the others in turn: with two others, 0
        // goes to the first, 2 to the second, 4 to the first again. So a group needs at least two
        // shops.
        const shop = number % 2 ? main : others[(number / 2) % others.length]
        const id = ids.next()
        if (!shop.categoryIds.includes(group!.id)) shop.categoryIds.push(group!.id)
        // Key and value are joined without a space so that the patterns in `suited` can match
        // across them: 保修 with 一年 reads 保修一年.
        const known = facts.map(({ key, value }) => key + value).join(' ')
        const sold = random.between(20, 9000)
        goods.records.push({
          id,
          memberId: shop.memberId,
          verifyStatus:
            number % 41 === 16
              ? VerifyStatus.VERIFY_FAILED
              : number % 41 === 33
                ? VerifyStatus.VERIFY_PENDING
                : VerifyStatus.VERIFY_PASSED,
          rejectDescribe: number % 41 === 16 ? '主图不清晰，请重新上传' : '',
          createTime: new Date(Date.now() - random.between(1, 300) * day),
          shop,
          category: group!,
          name,
          pic,
          album: [pic, about],
          details: [about, pictureOf('售后', '详情')],
          keywords: random.pick(sellingLines),
          description: `${name}，${shop.tag}，支持本地配送。`,
          brandId: shop.brandIds[0],
          promiseIds: samplePromises
            .filter((promise, index) => (number + index) % 3 && (suited[promise.name]?.test(known) ?? true))
            .map(promise => promise.id),
          skus: sampleSkus(choices, facts, cents(mark), pic),
          onSale: number % 17 !== 16,
          isPublic: number % 31 !== 30,
          recommended: number % 4 === 0,
          commissionRate: number % 6 ? random.between(3, 15) : 0,
          warehouse: number % 12 === 5,
          sold,
          buyers: Math.round(sold * 0.8),
          buyersAgain: Math.round(sold * 0.15),
          views: sold * random.between(5, 30),
          lowestDays: random.between(7, 420),
        })
      }
    }
  }
  // Has to run before the sort, while the index is still the order of creation. Goods 27, 56 and
  // so on are sold out in every SKU; others whose draws all came to 0 get 12 of their first SKU,
  // so that only the chosen ones are sold out.
  for (const [index, { skus }] of goods.records.entries()) {
    if (index % 29 === 27) skus.forEach(sku => (sku.stock = 0))
    else if (skus.every(sku => !sku.stock)) skus[0].stock = 12
  }
  // Mixed, as the mall shows them when nothing else orders them.
  goods.records.sort((one, other) => ((one.id * 7919) % 1009) - ((other.id * 7919) % 1009))
}
