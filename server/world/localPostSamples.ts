/** What the neighbours have put up on the local information board. */
import type { UploadItem } from '../../src/types/uploads'
import { hour } from '../clock'
import { seeded } from '../random'
import type { World } from './parts'
import { neighbours, sampleAccounts } from './peopleSamples'
import { pictureOf } from './pictureSamples'

/**
 * The keys have to match the names of the local kinds that have a template: for a kind without a
 * list here, reading the number of its titles would throw.
 */
const sampleTitles: Record<string, string[]> = {
  好物推荐: ['自家果园的冰糖橙', '外婆晒的红薯干', '乡下土鸡蛋', '手工剁辣椒'],
  房屋租售: ['地铁口两房出租', '朝南单间短租', '小区车位转租', '临街铺面招租'],
  招聘求职: ['粉店招早班帮手', '花店招周末兼职', '求职：会计三年经验', '仓库招分拣员'],
  二手闲置: ['九成新折叠自行车', '儿童书桌转让', '闲置咖啡机', '搬家出冰箱'],
  拼车出行: ['每天河西到五一拼车', '周五回株洲有空位', '早高峰顺风车', '机场拼车'],
  寻人寻物: ['地铁上丢了把蓝伞', '捡到一串钥匙', '寻一只橘猫', '捡到学生卡'],
  宠物领养: ['三只小奶猫找家', '金毛找新主人', '已驱虫的流浪狗等领养', '龟缸连龟一起送'],
  同城活动: ['周六羽毛球缺两人', '岳麓山晨跑小队', '读书会本周主题', '江边野餐局'],
  便民信息: ['本周停水通知', '社区免费磨刀', '疫苗接种点时间', '快递柜搬迁'],
  转让合作: ['奶茶店带设备转让', '找人合伙开早餐店', '摊位转让', '寻水果供货'],
  技能交换: ['教吉他换英语口语', '会修电脑想学做菜', '教游泳，换几张好照片', '教书法'],
  邻里互助: ['帮忙接孩子放学', '谁家有冲击钻借用', '帮邻居代取快递', '找同楼遛狗伙伴'],
}
const streets = ['八一路', '麓山南路', '书院路', '湘府路', '开福寺路', '望月湖']

export function fillLocalPosts({ people, types, localPosts }: World) {
  // A fixed seed repeats the same draws on each start; one more draw in the loop shifts all that
  // follow.
  const chance = seeded(31)
  const kinds = types.LOCAL[0].childs!.filter(kind => kind.templateId)
  const [first] = sampleAccounts(people)
  const others = neighbours(people)
  const authors = [...sampleAccounts(people), ...others.slice(0, 50)]
  for (let round = 0; round < 24; round++)
    for (const kind of kinds) {
      const titles = sampleTitles[kind.serveTypeName]
      // Rounds 0, 8 and 16 go to the first sample account, so it has at least three posts of each
      // kind.
      const member = round % 8 === 0 ? first : chance.pick(authors)
      const title = titles[round % titles.length]
      const url = pictureOf(title, kind.serveTypeName)
      const file: UploadItem = { id: '0', name: 'photo.webp', url, type: 'image', progress: 100, status: 'success' }
      // The street moves on once the four titles are used up: round 5 takes title 1 and street 1.
      // With six streets, the 24 rounds repeat no pair within a kind.
      const street = streets[Math.floor(round / titles.length) % streets.length]
      // The empty serviceId makes publish create a post instead of looking for an old one.
      const post = localPosts.publish(member, {
        serviceType: 'LOCAL',
        serveTypeId: kind.id,
        serveTypeName: kind.serveTypeName,
        serviceId: '',
        templateId: kind.templateId!,
        region: '430102',
        form: {
          serviceName: `${title}（${street}）`,
          description: `${title}，在${street}附近。\n有意的邻居可以私信或打电话，晚上七点后方便。`,
          albumPics: [file],
          phone: member.phone,
          address: `湖南省长沙市${street}`,
          lal: '28.193,112.989',
        },
      })
      // Replaces the time set by publish. Round 3 lies 36 to 47 hours back, so rounds never
      // overlap and the oldest post is less than twelve days old.
      post.createTime = new Date(Date.now() - (round * 12 + chance.between(0, 11)) * hour)
      post.views = chance.between(10, 900)
      others.slice(1, 1 + chance.between(0, 30)).forEach(({ id }) => post.favourites.add(id))
    }
}
