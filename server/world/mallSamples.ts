/** The sample libraries and subjects of the mall. */
import { VerifyStatus } from '../../src/types/options'
import type { World } from './parts'

/** The first has a fixed id, by which the app opens it; the last ones have no goods yet. */
const firstLibrary = 276
const libraryNames =
  '长沙 株洲 湘潭 衡阳 邵阳 岳阳 常德 张家界 益阳 郴州 永州 怀化 娄底 湘西 武汉 南昌 广州 贵阳 成都 西安 哈尔滨 乌鲁木齐'
const withoutGoods = 4
const localCategories = ['生鲜果蔬', '粮油肉蛋', '零食糕点', '酒水茶饮']

const subjectTable: [name: string, tag: string, groups: string][] = [
  ['当季鲜果', '产地直发', '时令水果'],
  ['一周菜篮子', '清晨采摘', '新鲜蔬菜 肉禽水产'],
  ['湖南人的早餐', '地道家乡味', '速食面点 乳品饮料'],
  ['下午茶时间', '甜而不腻', '烘焙糕点 茶叶咖啡'],
  ['追剧零食包', '好吃不贵', '休闲零食'],
  ['衣橱新成员', '当季新款', '服装 箱包配饰'],
  ['走起来', '脚感舒服', '鞋靴 户外骑行'],
  ['数码尝新', '官方正品', '手机数码 家用电器'],
  ['小家大变样', '品质优选', '家具家饰 厨房餐具'],
  ['周末运动会', '动起来', '球类运动 户外骑行'],
  ['送她一束花', '当日送达', '鲜花 美妆护肤'],
  ['给孩子的礼物', '安全放心', '益智玩具 图书'],
  ['毛孩子口粮', '适口性好', '宠物食品'],
  ['芙蓉区的夜宵', '街坊都说好', '肉禽水产 速食面点'],
  ['办公室的下午', '一起拼单', '茶叶咖啡 休闲零食'],
]
/** What a regional administrator has put together waits for the platform. */
const regionalSubjects = ['芙蓉区的夜宵', '办公室的下午']

export function fillMall({ ids, people, goods, mall }: World) {
  const editor = people.members.find(({ roles }) => roles.includes('marketAdmin'))?.id ?? 0
  const regional = people.members.find(({ roles }) => roles.includes('regionAdmin'))?.id ?? 0
  mall.libraries.push(
    ...libraryNames.split(' ').map((city, index) => ({ id: firstLibrary + index, name: `${city}馆` })),
  )
  const open = mall.libraries.slice(0, -withoutGoods)
  const local = goods.forSale().filter(({ category }) => localCategories.includes(category.parent?.name ?? ''))
  // Half of the local goods stand in the first library, so that it fills several pages.
  local.forEach((one, index) => (one.libraryId = open[index % 2 ? 0 : (index / 2) % open.length].id))

  for (const [name, tag, groups] of subjectTable) {
    const chosen = goods.forSale().filter(({ category }) => groups.split(' ').includes(category.name))
    const goodsIds = chosen.slice(0, 30).map(({ id }) => id)
    const isWaiting = regionalSubjects.includes(name)
    mall.albums.records.push({
      id: ids.next(),
      memberId: isWaiting ? regional : editor,
      name,
      tag,
      goodsIds,
      verifyStatus: isWaiting ? VerifyStatus.VERIFY_PENDING : VerifyStatus.VERIFY_PASSED,
      rejectDescribe: '',
      createTime: new Date(),
    })
  }
}
