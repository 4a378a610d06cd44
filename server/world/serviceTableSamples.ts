/** What the sample world offers as services, by which their types are named too. */
import { ServicePlace } from '../../src/types/services'

/**
 * A kind of service, the price of the first thing offered in yuan, the things offered, and whether workmen come to the
 * customer, receive him in a shop, or do both.
 */
export interface Offered {
  name: string
  price: number
  places: ServicePlace[]
  items: string[]
  /** What those who offer it locally call themselves, after a name of their own. */
  house?: string
  /** What is sold is a bed or a room, which one guest has at a time. */
  hasRooms?: true
  /** It stands on the menus of local shops, which bring it; this is their picture. */
  front?: string
}
const { atCustomer, inShop } = ServicePlace
const given =
  (...places: ServicePlace[]) =>
  (name: string, price: number, items: string, house?: string): Offered => ({
    name,
    price,
    places,
    items: items.split(' '),
    house,
  })
const [home, shop, both] = [given(atCustomer), given(inShop), given(atCustomer, inShop)]
const rooms = (...offered: Parameters<typeof shop>): Offered => ({ ...shop(...offered), hasRooms: true })
const menu = (front: string, ...offered: Parameters<typeof home>): Offered => ({ ...home(...offered), front })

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
    home(
      '生活服务',
      39,
      '家政保洁 保姆月嫂 送水 房屋维修 水电维修 家电清洗 洗涤护理 收纳整理 二手回收 数码维修 心理咨询 奢侈品回收',
      '到家',
    ),
    home('宠物', 68, '洗澡 美容 疫苗 诊疗 绝育 驱虫 体检 洁牙 寄养 食品用品', '宠物馆'),
    shop('养车用车', 30, '洗车 美容 保养 新车试驾 租车 维修 补胎 内饰清洁 打蜡 抛光 停车场 代办年检 代驾', '车坊'),
    shop('医疗牙科', 128, '口腔牙科 眼科 综合医院 体检 中医 眼镜 妇科 产科 男科 洁牙 补牙 儿童涂氟', '诊所'),
    shop('体检', 299, '入职体检 全身体检 父母体检 女性体检 健康证 婚姻体检 儿童体检 男性体检', '体检中心'),
    both(
      '母婴服务',
      158,
      '月子中心 备孕检查 孕早期检查 产检 孕妇摄影 孕妇瑜伽 通乳催乳 产后恢复 月嫂育儿嫂 母婴店 婴儿游泳',
      '母婴馆',
    ),
    both(
      '丽人美发',
      58,
      '美发 美甲 美容/清洁 潮流染发 美睫 头疗 SPA按摩 纹眉纹绣 瑜伽 舞蹈 脱毛 防脱养发 祛痘 减肥瘦身',
      '造型',
    ),
    shop(
      '医学美容',
      380,
      '美白嫩肤 抗衰除皱 瘦脸轮廓 祛痘清洁 祛斑祛痘 光子嫩肤 水光补水 脱毛 玻尿酸 小气泡美肤',
      '医美',
    ),
    both('按摩足疗', 128, '推拿养生 泰式 采耳 头疗 修脚 洗浴汗蒸 艾灸调理 肩颈推拿', '足道'),
    both(
      '学习培训',
      99,
      '音乐培训 美术培训 运动培训 自习室 职业考证 篮球 科学探索 舞蹈 会计金融 学历提升 英语口语',
      '学堂',
    ),
    home('居家装修', 399, '装修公司 定制家居 家具家居 建材 甲醛服务 工装 成品家具 窗帘 厨卫洁具 家用电器', '装饰'),
    shop('结婚摄影', 2999, '婚纱摄影 全球旅拍 婚宴 婚礼策划 婚礼礼服 个性写真 彩妆造型 三金首饰 跟拍 喜糖喜帖', '影楼'),
  ],
  本地生活: [
    shop(
      '美食',
      68,
      '奶茶咖啡 小吃快餐 自助餐 甜品烘焙 火锅串串 剁椒双人餐 牛油火锅四人餐 烤串啤酒套餐 双人下午茶 手工米粉单人餐 海鲜自助晚餐 麻辣小龙虾',
      '小馆',
    ),
    menu('milk-tea-bar', '饮品小吃', 12, '招牌奶茶 鲜榨果汁 手冲咖啡 炸鸡薯条 冰淇淋杯 关东煮 糯米丸子 柠檬茶', '茶铺'),
    menu(
      'vegetable-market',
      '蔬菜水果',
      19,
      '生鲜菜场 水果 现货海鲜 果切果捞 火锅食材 酒水饮品 零食小店 鲜花绿植 粮油调味 土鸡蛋 黑猪肉',
      '鲜生',
    ),
    menu('grain-shop', '超市便利', 20, '大型超市 便利店 生鲜菜市 水果果切 零食速食 饮料乳品 酒水 生活用品', '便利'),
    both('浪漫鲜花', 99, '推荐花束 玫瑰 向日葵 新中式花束 芍药 郁金香 绿植盆栽 开业花篮', '花坊'),
    menu(
      'gift-shop',
      '品质百货',
      49,
      '乳品烘焙 肉蛋水产 蔬菜水果礼篮 中外名酒 熟食冻品 每周特价 新品体验 大牌预售 小饼干礼盒',
      '百货',
    ),
    shop('商场购物', 100, '商场 休闲街区 服饰 运动户外 鞋靴 特色集市 眼镜 3C数码 电动车', '广场'),
    shop(
      '休闲玩乐',
      58,
      '私人影院 台球馆 网吧电竞 茶馆 棋牌室 密室沉浸 DIY手工坊 健身中心 游泳馆 电玩游戏 休闲娱乐',
      '乐园',
    ),
    rooms('KTV', 128, '下午场三小时 黄金场四小时 通宵场 生日派对包厢 豪华包厢 学生欢唱', '歌厅'),
    shop('密室剧场', 88, '古宅惊魂 长安十二时辰 太空救援 侦探剧本 密室逃脱 沉浸剧场', '密室'),
    shop('酒吧', 88, '精酿套餐 鸡尾酒双人 驻唱之夜 小吃拼盘 威士忌品鉴 生日布置', '小酒馆'),
    shop('运动健身', 49, '台球 健身中心 羽毛球 游泳 赛车 武术搏击 球类运动 拳击 找教练 足球', '运动馆'),
    shop(
      '亲子乐园',
      79,
      '儿童乐园 电玩游戏 亲子活动 研学营地 幼儿所 篮球培训 儿童独立营 母婴购 早教 排行榜乐园联票',
      '亲子园',
    ),
    shop(
      '景点游玩',
      60,
      '景点 一日游 当地参团 自然风光 名胜古迹 展览展馆 主题乐园 城市观光 演出演艺 动植物园',
      '旅行社',
    ),
    shop('旅游度假', 268, '跟团游 一日游 包车游 拼小团 景点门票 自由行 出境游 租车 周边游 火车票机票', '旅行社'),
    rooms('酒店民宿', 198, '舒适大床房 江景双床房 亲子主题房 湖畔民宿 电竞酒店 钟点房 山间木屋 城堡酒店', '客栈'),
    shop('电影演出', 39, '电影/影院 音乐现场 川剧变脸 脱口秀 儿童剧 花鼓戏专场 动画大片 英语原声电影', '影剧院'),
    shop('团购', 29, '推荐双人餐 六寸蛋糕 早餐周卡 烘焙拼盘 火锅代金券 电影双人票', '优选'),
    both('艺术创作', 168, '油画体验 陶艺拉坯 书法定制 人像速写 木雕手作 墙绘设计', '工坊'),
    shop(
      '拍照写真',
      199,
      '证件照 个人写真 婚纱摄影套系 儿童摄影 全家福 亲子照 孕妇照 婴儿摄影 国风写真 自拍馆',
      '照相馆',
    ),
    shop('新奇体验', 88, '蹦床公园 卡丁车 室内滑雪 热气球 太空漫游 射箭馆 攀岩 游乐园夜场', '体验馆'),
    shop('租车', 158, '经济轿车 城市越野 商务七座 新能源车 敞篷跑车 皮卡', '车行'),
  ],
}
