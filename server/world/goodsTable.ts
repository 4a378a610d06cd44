/**
 * What the sample world sells. "#" a category with its id, "##" a group in it with the choices its goods come in
 * (a factor behind "*" raises the price); then a line each: picture, price in yuan, the names it is sold under.
 */
export const goodsTable = `
# 269 生鲜果蔬
## 时令水果 | 净重: 2斤装 5斤装*2.2 9斤装*3.6
strawberry 39.9 丹东红颜草莓 / 现摘奶油草莓
watermelon 26.8 麒麟冰糖西瓜
orange 19.9 赣南脐橙 / 麻阳冰糖橙
lemon 15.8 安岳黄柠檬
banana 12.9 高山甜香蕉
pineapple 22.8 徐闻手撕菠萝
mango 32.8 贵妃芒果
apple 29.9 洛川红富士苹果 / 阿克苏冰糖心苹果
pear 24.9 库尔勒香梨
peach 36.8 阳山水蜜桃
cherry 69.9 大连美早大樱桃
grape 35.8 阳光玫瑰葡萄
kiwi 27.9 周至翠香猕猴桃
blueberry 49.9 怡颗大果蓝莓
coconut 18.8 海南椰青
melon 31.9 吐鲁番哈密瓜
## 新鲜蔬菜 | 净重: 1斤装 3斤装*2.6 5斤装*4.1
tomato 9.9 沙瓤番茄 / 樱桃小番茄
carrot 5.8 带泥胡萝卜
corn 11.9 水果甜玉米
broccoli 8.8 有机西兰花
cucumber 6.5 水果小黄瓜
potato 5.9 黄心土豆
sweet-potato 9.8 六鳌蜜薯 / 烟薯25号
eggplant 6.9 长茄子
cabbage 4.9 高山娃娃菜
ginger 7.9 小黄姜
chili 8.9 樟树港辣椒 / 螺丝椒
garlic 6.8 紫皮大蒜
onion 4.8 红皮洋葱

# 234 粮油肉蛋
## 粮油干货 | 规格: 2.5kg 5kg*1.9 10kg*3.6
rice 32.9 五常稻花香大米 / 湘西富硒大米
peanuts 21.9 红衣花生米
## 肉禽水产 | 规格: 500g 1kg*1.9
steak 79.9 谷饲原切牛排
chicken-leg 28.9 散养土鸡腿
bacon 45.8 湘西烟熏腊肉 / 早餐培根片
shrimp 66.8 青岛大虾
crab 128 阳澄湖大闸蟹
fish 35.9 洞庭湖鲜活鲈鱼
egg 26.8 散养土鸡蛋 / 富硒鲜鸡蛋
## 速食面点 | 规格: 尝鲜装 家庭装*2.5
dumplings 19.9 手工三鲜水饺 / 韭菜鸡蛋水饺
noodles 16.8 长沙手工碱面 / 常德牛肉米粉

# 244 零食糕点
## 烘焙糕点 | 规格: 一份 三份*2.7
bread 12.8 北海道牛奶吐司
croissant 15.9 黄油牛角包
cake 138 草莓奶油生日蛋糕
cookies 22.9 手工蔓越莓曲奇
mooncake 88 广式莲蓉月饼礼盒
## 休闲零食 | 口味: 原味 混合味
chocolate 35.9 72%黑巧克力 / 夹心巧克力球
candy 13.8 水果软糖
cheese 29.9 儿童奶酪棒
ice-cream 25.9 香草冰淇淋
honey 58 秦岭土蜂蜜 / 洋槐蜂蜜

# 421 酒水茶饮
## 茶叶咖啡 | 规格: 100g 250g*2.3
green-tea 68 古丈毛尖 / 安化黑茶 / 明前龙井
coffee 49.9 云南小粒咖啡 / 意式拼配咖啡豆
## 酒类 | 规格: 单瓶 六瓶整箱*5.6
red-wine 89 贺兰山干红葡萄酒
beer 9.9 精酿白啤
rice-wine 25.8 湘西苗家米酒
## 乳品饮料 | 规格: 单瓶 12瓶整箱*10.8
milk 6.9 每日鲜牛奶 / 娟姗纯牛奶
juice 7.9 NFC橙汁 / 沙棘汁
milk-tea 12.9 桂花乌龙奶茶

# 419 服饰鞋包
## 服装 | 颜色: 白色 黑色 蓝色; 尺码: M L XL
t-shirt 59 重磅纯棉T恤 / 新疆棉短袖T恤
dress 168 法式碎花连衣裙
jeans 139 直筒牛仔裤
coat 399 双面呢羊毛大衣
shirt 119 免烫商务衬衫
blouse 109 雪纺女衫
shorts 69 速干运动短裤
## 鞋靴 | 尺码: 37 39 41 43
sneakers 199 轻便缓震跑步鞋
high-heels 219 小猫跟高跟鞋
hiking-boots 289 防水登山鞋
leather-shoes 259 头层牛皮皮鞋
sandals 89 软底凉鞋
slippers 29.9 踩屎感拖鞋
## 箱包配饰 | 颜色: 黑色 米色 红色
handbag 239 通勤手提包
backpack 159 防泼水双肩包
suitcase 299 20寸静音行李箱
sunglasses 99 偏光太阳镜
ring 329 莫桑石戒指
umbrella 49.9 全自动晴雨伞
scarf 79 羊绒围巾
gloves 35 触屏保暖手套
socks 19.9 纯棉中筒袜五双装
cap 45 复古棒球帽
straw-hat 39 拉菲草帽

# 420 数码家电
## 手机数码 | 颜色: 曜石黑 雪域白; 版本: 标准版 旗舰版*1.3
phone 2699 5G智能手机 / 长续航老人手机
laptop 4599 轻薄笔记本电脑
camera 3299 微单相机
headphones 299 头戴式降噪耳机 / 真无线蓝牙耳机
watch 599 运动智能手表
game-controller 189 无线游戏手柄
## 家用电器 | 规格: 标准装 两件装*1.9
television 2199 55寸4K电视机
light-bulb 12.9 护眼LED灯泡
battery 19.9 5号碱性电池20粒
clock 39.9 学生静音闹钟

# 254 家居日用
## 家具家饰 | 颜色: 原木色 米白色
sofa 1899 科技布三人沙发
bed 1599 实木双人床
chair 269 人体工学椅
mirror 129 全身落地镜
candle 39 助眠香薰蜡烛
storage-basket 25.9 棉麻收纳篮
lantern 58 非遗手工灯笼
## 清洁日用 | 规格: 单件 三件装*2.7
bath-soap 12.9 手工精油香皂
tissue 29.9 竹浆抽纸整箱
toothbrush 15.9 软毛牙刷
## 厨房餐具 | 规格: 小号 大号*1.4
frying-pan 129 麦饭石平底锅
stew-pot 159 陶瓷炖锅
kitchen-knife 79 龙泉菜刀
teapot 188 宜兴紫砂壶 / 醴陵釉下彩茶壶
chopsticks 29.9 鸡翅木筷子十双
lunch-box 59 316不锈钢饭盒

# 430 美妆个护
## 美妆护肤 | 规格: 正装 两支装*1.9
lipstick 89 丝绒哑光口红 / 滋润变色唇膏
lotion 139 玻尿酸保湿乳液 / 山茶花身体乳
nail-polish 25 水性可剥指甲油

# 431 母婴玩具
## 母婴用品 | 规格: 160ml 240ml*1.2
baby-bottle 79 宽口径玻璃奶瓶 / 防胀气PPSU奶瓶
## 益智玩具 | 规格: 小号 大号*1.6
teddy-bear 69 抱抱玩具熊
puzzle 35.9 500片风景拼图
kite 29.9 潍坊手工风筝
yo-yo 19.9 竞技溜溜球
balloons 15.9 生日派对气球

# 432 运动户外
## 球类运动 | 规格: 标准款 专业款*1.8
football 89 5号训练足球
basketball 119 室外耐磨篮球
badminton 59 羽毛球12只装
table-tennis 45 三星乒乓球套装
## 户外骑行 | 颜色: 军绿 橙色
skateboard 169 四轮双翘滑板
bicycle 899 27速山地自行车
tent 259 全自动速开帐篷
fishing-rod 139 碳素鱼竿

# 433 鲜花园艺
## 鲜花 | 规格: 11枝 19枝*1.6 33枝*2.5
bouquet 99 混搭鲜花束
roses 129 卡罗拉红玫瑰
tulip 89 荷兰郁金香
sunflower 79 向日葵花束
lotus 39 清水荷花
## 绿植盆栽 | 规格: 小盆 大盆*2.4
potted-plant 35 龟背竹绿植
cactus 12.9 迷你仙人掌

# 434 图书文具
## 图书 | 版本: 平装 精装*1.5
novel 39.8 长篇小说《湘江往事》
textbooks 45 小学语文同步阅读
## 文具画材 | 规格: 基础装 进阶装*1.7
notebook 15.9 A5方格笔记本
paint-set 49 24色水彩画具

# 435 宠物生活
## 宠物食品 | 规格: 1.5kg 3kg*1.9
dog-bone 69 全价通用狗粮 / 冻干双拼狗粮
cat-food 59 主食猫罐头 / 金枪鱼猫条

# 436 五金工具
## 工具 | 规格: 家用 工业级*1.6
toolbox 99 家用工具箱套装
hammer 25.9 木柄羊角锤
screwdriver 35.9 磁性螺丝刀套装
flashlight 45 强光手电筒
ladder 189 加厚铝合金梯
## 礼品 | 规格: 标准 豪华*1.8
gift-box 128 湖南特产礼盒 / 中秋伴手礼盒
`

/**
 * Who sells it: the groups of goods, pictures in turn, district and names; the first of a line has the most goods.
 * "全部" adds a shop to all groups above.
 */
export const shopTable = `
时令水果 fruit-shop/fruit-stall/orchard 430102 果然鲜水果铺 湘江边鲜果行 老张家果园
新鲜蔬菜 vegetable-market 430104 湘味坊菜园子 早市蔬菜直供
粮油干货/肉禽水产 grain-shop/fish-shop 430102 湘味坊粮油 洞庭鲜味 土货集市
速食面点 noodle-house 430103 老街手工面馆 饺子婆婆
烘焙糕点/休闲零食 bakery 430102 湘味坊糕点 麦香烘焙屋 甜蜜零食铺
茶叶咖啡/酒类 tea-house 430105 湘味坊茶酒 古丈茶庄
乳品饮料 milk-tea-bar 430104 鲜奶配送站 桂花乌龙茶饮
服装 clothes-shop 430103 素衣坊服饰 南门口服装城 棉语生活馆
鞋靴/箱包配饰 shoe-shop 430111 足下生风鞋包 行囊鞋包
手机数码/家用电器 electronics-shop 430104 极光数码 智慧家电城 麓谷电脑
家具家饰/清洁日用/厨房餐具 home-shop 430111 暖居家具 日用百货仓 匠心厨具
美妆护肤 beauty-shop 430102 花颜美妆 素肌护肤
母婴用品/益智玩具 toy-shop 430105 小熊母婴 童趣玩具屋
球类运动/户外骑行 sports-shop 430104 动力运动 山野户外
鲜花/绿植盆栽 flower-shop 430102 花时间花店 绿野园艺
图书/文具画材 book-shop 430103 止间书店 文心文具
宠物食品 pet-shop 430105 毛孩子宠物 喵星补给站
工具/礼品 gift-shop/hardware-shop 430111 湘礼特产 老周五金
全部 home-shop 430102 湘江百货商城
`
