/** What the sample world offers as services: the type trees and the catalogue behind the service products. */
import type { ServeType, ServeTypeDict } from '../../src/types/services'
import { pictureOf } from './pictures'

/**
 * A kind of service, the price of the first thing offered in yuan and the things offered.
 * Workmen come to the customer unless the kind is marked as given in a shop.
 */
interface Offered {
  name: string
  price: number
  inShop: boolean
  items: string[]
}
const row = (name: string, price: number, inShop: boolean, items: string): Offered => ({
  name,
  price,
  inShop,
  items: items.split(' '),
})
const home = (name: string, price: number, items: string) => row(name, price, false, items)
const shop = (name: string, price: number, items: string) => row(name, price, true, items)

/** Groups of kinds; these are the first two levels of the tree that searches and publishing forms show. */
export const catalogue: Record<string, Offered[]> = {
  家政: [
    home('看护/保洁清洗', 88, '日常保洁2小时 深度保洁 擦玻璃 开荒保洁 油烟机清洗 空调清洗 沙发清洗 地毯清洗'),
    home('月嫂育儿', 268, '育儿嫂日托 月嫂预约 催乳护理 早教陪伴 临时带娃 新生儿护理'),
    home('老人陪护', 160, '日间陪护 夜间陪护 陪诊服务 康复按摩 上门输液 助浴服务'),
    home('上门做饭', 98, '家常三菜一汤 湘菜家宴 生日家宴 月子餐 减脂餐 年夜饭'),
  ],
  居家服务: [
    home('物流寄件', 18, '同城急送 大件配送 文件速递 冷链配送 跨城寄件 商家代发'),
    home('家电维修', 60, '空调维修 冰箱维修 洗衣机维修 电视维修 热水器维修 燃气灶维修 电脑维修'),
    home('管道疏通', 80, '马桶疏通 下水道疏通 水管维修 龙头更换 马桶维修 防水补漏'),
    home('开锁换锁', 70, '上门开锁 更换锁芯 智能锁安装 汽车开锁 保险柜开锁 锁具维修'),
    home('家具安装', 90, '衣柜安装 床架安装 灯具安装 窗帘安装 晾衣架安装 家具拆装'),
    home('搬家', 199, '小型搬家 长途搬家 日式搬家 钢琴搬运 公司搬迁 家具搬运'),
    home('墙面粉刷', 300, '旧墙翻新 局部补漆 墙纸铺贴 防霉处理 艺术漆施工 全屋粉刷'),
    home('手机数码维修', 99, '手机换屏 电池更换 数据恢复 主板维修 平板维修 耳机维修'),
  ],
  生活服务: [
    home('生活服务', 39, '洗衣取送 鞋靴护理 衣物熨烫 窗帘清洗 家居收纳 绿植养护'),
    home('宠物', 68, '洗澡 美容 疫苗 驱虫 体检 寄养 洁牙'),
    shop('养车用车', 30, '精致洗车 打蜡抛光 机油保养 轮胎更换 代驾 内饰清洗'),
    shop('医疗牙科', 128, '洁牙 补牙 牙齿美白 儿童涂氟 种植牙咨询 正畸咨询'),
    shop('体检', 299, '入职体检 全身体检 父母体检 女性体检 健康证 婚姻体检 儿童体检 男性体检'),
    shop('母婴服务', 158, '产后修复 婴儿游泳 小儿推拿 满月照 孕妇瑜伽 通乳护理'),
    shop('丽人美发', 58, '洗剪吹 烫发 染发 美甲 美睫 头皮护理'),
    shop('医学美容', 380, '皮肤检测 水光护理 祛痘护理 光子嫩肤 脱毛 眼部护理'),
    shop('按摩足疗', 128, '按摩 足疗 头疗 肩颈推拿 艾灸调理 全身精油'),
    shop('学习培训', 99, '音乐培训 美术培训 运动培训 自习室 职业考证 舞蹈 会计金融 学历提升'),
    home('居家装修', 399, '装修公司量房 定制家居 甲醛服务 窗帘定做 厨卫改造 工装设计'),
    shop('结婚摄影', 2999, '婚纱照内景 婚纱照外景 婚礼跟拍 证件照 婚礼策划 新娘跟妆'),
  ],
  本地生活: [
    shop('美食', 68, '双人套餐 剁椒鱼头四人餐 口味虾三斤装 牛油火锅套餐 烤肉自助 湘菜代金券 小炒黄牛肉套餐'),
    shop('饮品小吃', 12, '招牌奶茶 鲜榨果汁 臭豆腐 糖油粑粑 手冲咖啡 冰粉'),
    shop('蔬菜水果', 19, '生鲜菜场 水果 现货海鲜 果切果捞 火锅食材 粮油调味'),
    shop('超市便利', 20, '牛奶到家 零食小店 酒水饮品 日用百货 夜间便利 米面粮油'),
    shop('浪漫鲜花', 99, '玫瑰花束 生日花篮 绿植盆栽 开业花篮 鲜花包月 永生花礼盒'),
    shop('品质百货', 49, '家居收纳套装 厨房用品 床品四件套 节日礼盒 清洁用品 餐具套装'),
    shop('商场购物', 100, '商场代金券 女装折扣券 童装折扣券 鞋靴折扣券 数码以旧换新 停车券'),
    shop('休闲玩乐', 58, '桌游畅玩 电竞套餐 台球两小时 陶艺体验 射箭体验 茶馆包间'),
    shop('KTV', 128, '下午场三小时 黄金场四小时 通宵场 生日派对包厢 豪华包厢 学生欢唱'),
    shop('密室剧场', 88, '古宅惊魂 长安十二时辰 太空救援 侦探剧本 情侣密室 沉浸剧场'),
    shop('酒吧', 88, '精酿套餐 鸡尾酒双人 驻唱之夜 小吃拼盘 威士忌品鉴 生日布置'),
    shop('运动健身', 49, '健身单次卡 私教体验 游泳月卡 羽毛球场 瑜伽团课 攀岩体验'),
    shop('亲子乐园', 79, '儿童游乐 益智优教 亲子乐园 亲子烘焙 蹦床公园 手工体验'),
    shop('景点游玩', 60, '岳麓山观光车 橘子洲游船 世界之窗门票 海底世界门票 动物园门票 温泉门票'),
    shop('旅游度假', 268, '张家界两日游 凤凰古城三日游 衡山一日游 韶山红色一日游 洞庭湖亲子游 崀山摄影团'),
    shop('酒店民宿', 198, '舒适大床房 江景双床房 亲子主题房 湖畔民宿 电竞酒店 钟点房'),
    shop('电影演出', 39, '电影通兑票 花鼓戏专场 脱口秀 音乐会 儿童剧 话剧'),
    shop('团购', 29, '推荐双人餐 蛋糕六寸 早餐周卡 烘焙拼盘 下午茶 火锅代金券'),
  ],
}

/** The groups for which needs can be published. */
const dispatched = ['家政', '居家服务']

/** Types whose ids other screens know: the searches start with 26, carrying goods is 44, recommending goods 56. */
const knownIds: Record<string, number> = { '看护/保洁清洗': 26, 物流寄件: 44, 好物推荐: 56 }

/** Kinds of local information. */
const localTypes =
  '好物推荐 房屋租售 招聘求职 二手闲置 拼车出行 寻人寻物 宠物领养 同城活动 便民信息 转让合作 技能交换 邻里互助'
/** Nobody but the platform writes here, hence no form. */
const announcements = '平台公告'
const enrolTypes = '亲子活动 户外徒步 运动比赛 技能培训 公益志愿 相亲交友'

/** Each kind has a form of its own, known by the kind's id. */
const formOf = (type: Pick<ServeType, 'id'>) => `form-${type.id}`

/** The trees by the code that asks for them; the empty one holds what the searches offer. */
export type ServeTypes = Record<ServeTypeDict | '', ServeType[]>

export function createServeTypes(): ServeTypes {
  let last = 100
  const kind = (serveTypeName: string): ServeType => {
    const id = knownIds[serveTypeName] ?? ++last
    return { id, serveTypeName, icon: pictureOf(serveTypeName), templateId: formOf({ id }) }
  }
  const group = (serveTypeName: string, childs: ServeType[]): ServeType => ({ id: ++last, serveTypeName, childs })
  const services = Object.entries(catalogue).map(([name, kinds]) =>
    group(
      name,
      kinds.map(({ name }) => kind(name)),
    ),
  )
  return {
    '': services,
    REGISTER: services,
    DISPATCH: services.filter(type => dispatched.includes(type.serveTypeName)),
    LOCAL: [group('本地资讯', [...localTypes.split(' ').map(kind), { ...kind(announcements), templateId: '' }])],
    ENROLL: [group('活动', enrolTypes.split(' ').map(kind))],
  }
}
