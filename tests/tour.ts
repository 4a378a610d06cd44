/** Every built page by area, as the tour of all pages opens it: by which sample account, and with which query. */
import type { PagePath } from '../src/core/pages'
import { ServiceOrderStatus as Service } from '../src/types/serviceOrders'
import type { World } from '../server/world'
import type { LocalPost } from '../server/world/localPosts'

/**
 * One visit to one page. `PagePath` lets the compiler reject a path that is not a known page. The
 * phone may be left out or be '', and the spec treats both as a visitor who is not signed in. A
 * plain string serves a query known beforehand; a function is needed as soon as an id has to be
 * looked up, because ids belong to the world of the running test and do not exist when this module
 * loads.
 */
type Stop = [path: PagePath, phone?: string, query?: string | ((world: World, origin: string) => string)]
/**
 * Turns a stop into the address to open, skipping the phone, which the spec passes on separately.
 * A query function runs here, just before its page opens, so it sees the world as the earlier
 * pages of the same test have left it. The question mark stands even before an empty query:
 * `['pages/login/login']` gives `/pages/login/login?`. Nothing is encoded here, so a value that
 * may hold `&` or `#` has to come encoded, as in `dinner`.
 */
export const addressOf = ([path, , query = '']: Stop, world: World, origin: string) =>
  `/${path}?${typeof query === 'string' ? query : query(world, origin)}` as const

/**
 * The customer behind most lookups below: `buyer`, `held` and `talk` search by this number. The
 * account needs an address, a filled cart, a chat, orders of goods in several states and service
 * orders with the workman, or those lookups find nothing.
 */
const shopper = '13800000001'
/**
 * Needs a `sellerId` among its roles for the showcase that the shopper visits, and a coupon whose
 * name begins with 让利 for the discount page.
 */
const seller = '13800000003'
/**
 * The one who must hold the orders that `need` and `held` look for, and who must offer at least
 * one service with a SKU for `ownService`.
 */
const workman = '13800000004'
/**
 * Owns what the shopkeeping pages edit. The world must give this account a main shop, goods both
 * on record and for sale, a freight template, an attribute set, a brand record, coupons, and an
 * order of which a part has been sent.
 */
const brand = '13800000006'
/**
 * Opens just the list of service orders itself; its other use is in `dinner`, where it is the
 * owner whose dishes the shopper orders.
 */
const merchant = '13800000007'
/**
 * Nothing is looked up by this number. Where a page shows somebody's records to the administrator,
 * the query names that other account, as with `memberId` for the brand or `userId` for the
 * all-rounder.
 */
const administrator = '13800000009'
/** Holds many roles. */
const allRounder = '13800000011'
/** Who has begun to apply for every role. */
const newcomer = '13800000020'
/** Whose applications are in review. */
const applicant = '13800000022'

/**
 * Gives the whole person, since `invoices.of` takes the person while the other lookups need just
 * the id. The exclamation mark merely quiets the compiler: without such an account, reading `id`
 * throws and the test stops before the page opens.
 */
const buyer = ({ people }: World) => people.byPhone(shopper)!
/** An order of a customer that the workman has, with a long story. */
const need = ({ serviceOrders, people }: World, customer: string) =>
  serviceOrders
    .all()
    .find(
      ({ member, workman: holder, flows }) =>
        member.phone === customer && holder?.member === people.byPhone(workman) && flows.length > 4,
    )!
/**
 * Found by its exact title, so renaming that order in the sample world breaks the four stops that
 * use it: cancelling, refusing, choosing a workman and the fee details. They can share one order
 * because the tour opens pages without pressing anything on them.
 */
const bidding = ({ serviceOrders }: World) => serviceOrders.all().find(({ title }) => title === '新房开荒保洁')!
/** The bill of which most was refunded. */
const largeRefund = ({ refunds }: World) => {
  // One entry for each refund, with repeats kept on purpose: how often a bill's id occurs is the
  // number of its refunds, which the next step counts.
  const ids = refunds.all.map(({ billOrderId }) => billOrderId)
  // Goes by the number of refunds, not by the money, and takes the first bill that has more than
  // ten. A bill whose id stands here 11 times is chosen, one with 10 is passed over. The list is
  // counted anew for each id tried, which is cheap enough for sample data.
  return ids.find(id => ids.filter(other => other === id).length > 10)!
}
/**
 * Takes the first invoice application that is both for an order of the shopper and in status 1;
 * either condition alone could pick one that the shopper's page is not meant for. The page is
 * opened by the shopper with `role=member`, so the owner has to match.
 */
const application = (world: World) =>
  world.invoices.applications.find(({ order, status }) => order.memberId === buyer(world).id && status === 1)!.id
/** To whom the platform has an invoice to issue. */
const payer = ({ people }: World) => `role=admin&receiverAdminId=${people.byPhone(brand)!.roleIds.businessId}`
/**
 * The id of the first goods for sale, used for both the details and the comments, so the two pages
 * show the same goods. Inside the function `goods` is the world's store, which hides the
 * function's own name.
 */
const goods = ({ goods }: World) => goods.forSale()[0].id
/** What the brand sells. */
const own = ({ goods, people }: World) => goods.records.find(({ shop }) => shop.memberId === people.byPhone(brand)!.id)!
/**
 * Unlike `own`, this searches just what is for sale and compares the owner on the goods themselves
 * instead of through their shop. It fills the release form for editing, while `own` serves the SKU
 * pages.
 */
const ownGoods = ({ goods, people }: World) =>
  goods.forSale().find(({ memberId }) => memberId === people.byPhone(brand)!.id)!
/**
 * Takes a post instead of the world, so a stop has to pick the post first and cannot name this
 * function directly as its query. The form and the list are both opened with the first post's
 * kind, and all three values come from that one kind so that they agree with each other.
 */
const kindOf = ({ kind }: LocalPost) =>
  `serveTypeId=${kind.id}&serveTypeName=${kind.serveTypeName}&templateId=${kind.templateId}`
/** Two dishes of the local shop. */
function dinner({ people, services }: World) {
  // Everything that the merchant offers, in the order of the store. The owner is compared by
  // member id, since the services carry that and not the phone.
  const dishes = services.all().filter(({ memberId }) => memberId === people.byPhone(merchant)!.id)
  // The last two dishes, two of each, in the shape of cart lines: the view of the service, with
  // the chosen SKU and the quantity added. These two are written after the spread so that they win
  // over fields of the same name in the view. With a single dish `slice(-2)` would give one line,
  // and with none an empty cart.
  const lines = dishes.slice(-2).map(dish => ({ ...services.view(dish), selectSku: dish.skus, quantity: 2 }))
  // The cart travels as JSON inside the query, and its texts may hold quotes, `&` or `#`. Without
  // the encoding the first `&` would end the value and the page could not parse the rest. The
  // shop's id is written out here, not looked up like the dishes.
  return `shopId=562&cartList=${encodeURIComponent(JSON.stringify(lines))}`
}
/** What a member issues under such a name. */
const coupon =
  (name: string, phone = brand) =>
  ({ coupons, people }: World) => {
    // The outer call merely remembers the name and the phone when the tour is built; from here on
    // the code runs when the page opens and the world exists. The phone is that of the issuer,
    // which defaults to the brand, so a seller's coupon has to name its account, as in
    // `coupon('让利', seller)`.
    const owner = people.byPhone(phone)!.id
    // The name is compared by its beginning, so 新品 finds a coupon called 新品 followed by anything.
    // The first match wins, which means that a new sample coupon of the same owner with the same
    // beginning may take its place if it comes earlier.
    const { id, role } = coupons.issued.find(one => one.memberId === owner && one.name.startsWith(name))!
    // The role is read from the coupon instead of being fixed, so the same helper fits coupons
    // issued as a business and as a seller.
    return `role=${role}&id=${id}`
  }
/** An activity with three forms, welfare goods and guests. */
const course = ({ activities }: World) =>
  `serviceId=${activities.records.find(({ templateId }) => templateId.split(',').length > 2)!.id}`
/**
 * Skips gifts that nobody has been given yet: an empty `given` has length 0, which counts as no
 * match. The form and the details are therefore opened with a gift that has recipients to show.
 */
const gift = ({ activities }: World) => `giftId=${activities.gifts.find(({ given }) => given.length)!.id}`
/**
 * Always the first shop, whoever owns it. Its `adminId` is not taken from the record but asked of
 * the store for that same record, so the two values in the query belong together.
 */
const shop = ({ shops }: World) => `adminId=${shops.adminId(shops.records[0])}&shopId=${shops.records[0].id}`
/** An order of the brand of which a part has been sent. */
function toSend({ orders, people }: World) {
  // Looked up once before the search, since each order is compared with it.
  const owner = people.byPhone(brand)!.id
  // All three conditions are needed: the order was placed at the brand's shop, it is still in
  // status 1, and it has a parcel already. With `parcels` empty the length is 0 and the order is
  // passed over, so one of which nothing has left yet is not taken.
  const { id, bill } = orders.all.find(
    ({ shop, status, parcels }) => shop.memberId === owner && status === 1 && parcels.length,
  )!
  // Both ids come from the same order, the first by way of its bill. There is no `&` at either
  // end, because the stop for sending goods appends `&selectWay` and more itself.
  return `billOrderId=${bill.billOrderId}&orderId=${id}`
}
/** An order that its buyer got in two parcels. */
function inParcels(world: World) {
  // An order with a single parcel is not enough, as the details page is to be seen with several.
  // The buyer has to be the shopper, who is the one that opens the page.
  const { id, bill } = world.orders.all.find(
    ({ parcels, memberId }) => parcels.length > 1 && memberId === buyer(world).id,
  )!
  // The same pair of ids as in `toSend`, here for the buyer's side of an order.
  return `billOrderId=${bill.billOrderId}&orderId=${id}`
}
/**
 * The first after-sales case of the shopper that has a carrier; cases without one are passed over,
 * so the details are opened with the carrier filled in. The owner is read from the order, since
 * the case is compared through it.
 */
const refund = (world: World) =>
  `applyId=${world.afterSales.all.find(({ order, carrier }) => carrier && order.memberId === buyer(world).id)!.id}`
/**
 * Gives the order's `sn` and not its id, because the page for writing a review finds the order by
 * `orderSn`. The caller adds the name of the parameter and the role.
 */
const finished = ({ orders, people }: World, phone: string) =>
  orders.all.find(({ status, memberId }) => status === 3 && memberId === people.byPhone(phone)!.id)!.sn
/** Something that the shopper has got. */
function bought(world: World) {
  // Searches by the same two conditions as `finished` does for the shopper, so both land on the
  // same order: the one that is reviewed is also the one from which something is sent back.
  const { sn, lines } = world.orders.all.find(({ status, memberId }) => status === 3 && memberId === buyer(world).id)!
  // After-sales service is asked for one line of an order, not for the whole, so the id is that of
  // the first line, while `sn` names the order around it.
  return `orderItemId=${lines[0].id}&orderSn=${sn}`
}
/**
 * Made in two steps so that the tour can name the state and leave the world for later. A hold
 * takes precedence over the status: an order in progress that is held as `SERVICE_REFUND_APPLIED`
 * is found under the latter and not under `SERVICE_IN_PROGRESS`. Neither the customer nor the
 * workman is checked, which is what sets it apart from `held`.
 */
const serviceOrder = (wanted: Service) => (world: World) =>
  `orderId=${world.serviceOrders.all().find(({ status, hold }) => (hold ?? status) === wanted)!.orderId}`
/** The shopper's order in that state that the workman has, with its last application for a refund. */
const held = (wanted: Service) => (world: World) => {
  // The order's workman is called `holder` here and in the search below, because `workman` has to
  // go on meaning the phone number with which he is compared. An order that nobody has taken gives
  // undefined in that comparison and so never matches. If no order fits, taking the fields apart
  // throws before the page is opened.
  const {
    orderId,
    workman: holder,
    refunds,
  } = world.serviceOrders
    .all()
    .find(
      ({ status, hold, member, workman: holder }) =>
        (hold ?? status) === wanted && member.phone === shopper && holder?.member.phone === workman,
    )!
  // The holder is certain to exist, as the search matched his phone. Refunds are taken from the
  // end, so after a rejected application and a second one it is the second that counts. An order
  // without refunds is still allowed and puts the word `undefined` in `applyId`, as for stops that
  // merely make an appointment or sign in.
  return `orderId=${orderId}&workmanId=${holder!.workmanId}&applyId=${refunds.at(-1)?.id}`
}

/**
 * Opens a conversation that exists already, so that the chat has messages to show instead of an
 * empty page.
 */
const talk = ({ people, chats }: World) => {
  // The store takes a list of member ids, here with just the shopper's, and the first conversation
  // of its answer is used. Without any conversation this line throws.
  const [{ otherId, ownId }] = chats.latest([people.byPhone(shopper)!.id])
  // Seen from a message that came in: the other side is the sender and the shopper, who opens the
  // page, the receiver. Swapping the two would open the chat as if the shopper were the other
  // person.
  return `senderId=${otherId}&receiverId=${ownId}`
}
/** The most that an order can be: several SKUs, a day and a time, two forms. */
const combination = ({ services }: World) => services.all().find(({ isCombination }) => isCombination)!
/** The workman's own. */
const ownService = ({ services }: World) => services.all().find(service => service.workman.member.phone === workman)!
/**
 * The kind does two jobs: it selects the service and is handed to the page as `name`. The tour
 * calls this for three kinds, so the same page stands there three times and is seen with a
 * different sort of service each time.
 */
const sku = ({ services }: World, kind: string) => {
  // Belonging to the kind is not enough; the service must have `booking` set too. Services without
  // it are passed over even if they come first, and a kind that has none with it makes the line
  // throw.
  const { serviceId, skus } = services.all().find(service => services.isOf(service, kind) && service.booking)!
  // The first SKU stands for the service, so a service found above needs at least one. The slash
  // in 看护/保洁清洗 may stay as it is, since a query may contain slashes.
  return `serviceId=${serviceId}&skuId=${skus[0].skuId}&name=${kind}`
}

/**
 * For editing the brand's shop and for showing its details; the stop that opens the shop form
 * without a query shows it empty instead.
 */
function ownShop({ shops, people }: World) {
  // An account may have several shops, so the store is asked for the main one. The `memberId` is
  // read from that shop, which keeps it in step with the id beside it.
  const { id, memberId } = shops.mainOf(people.byPhone(brand)!.id)
  // Leaves out the role, which both stops append as `&role=business`.
  return `shopId=${id}&memberId=${memberId}`
}
/** The brand's own set. */
const attributes = ({ attributeSets, people }: World) => attributeSets.of(people.byPhone(brand)!.id)[0]
/**
 * Needs nothing from the world, so it gives a finished string as soon as the tour is built. The
 * district is the one that the spec stores as the phone's region, 430102 or 芙蓉区, so the page and
 * the kept place agree. The name differs from stop to stop and is the only thing besides the path
 * that tells these pages apart.
 */
const category = (name: string) => `name=${name}&region=430102&regionText=芙蓉区`

// One line a page, sorted by path; a page with two sides stands here twice.
// prettier-ignore
export const tour: Record<string, Stop[]> = {
  account: [
    ['packages/login/code/code', '', ({ codes }) => codes.picture('1') && `phone=${shopper}&cid=1&checkCode=${codes.answerOf('1')}`],
    ['packages/login/phone/phone'],
    ['packages/me/accountSecurity/accountSecurity', shopper],
    ['packages/me/accountTrash/accountTrash', shopper],
    ['packages/me/loginLog/loginLog', administrator],
    ['packages/me/barcodeScan/barcodeScan', shopper],
    ['packages/me/scanPcLoginResult/scanPcLoginResult', shopper, ({ tickets }) => `str=${tickets.create(2)}`],
    ['packages/me/scanResult/scanResult', shopper, ({ tickets }) => `str=${tickets.create(0)}`],
    ['packages/me/updatePassword/updatePassword', shopper],
    ['packages/me/updatePhone/updatePhone', shopper],
    ['pages/guide/guide'],
    ['pages/login/login'],
  ],
  profile: [
    ['packages/me/address/add', shopper, world => `id=${buyer(world).addresses[0].addressId}`],
    ['packages/me/address/address', shopper],
    ['packages/me/feedback/feedback', shopper],
    ['packages/me/historyUserCustomersManage/historyUserCustomersManage', administrator, 'role=admin'],
    ['packages/me/historyUserCustomersManage/historyUserCustomersManage', workman, 'role=workman'],
    ['packages/me/rulesPreview/rulesPreview', '', (_, origin) => `url=${origin}/agreements&title=用户协议`],
    ['packages/me/setting/setting', shopper],
    ['packages/me/updataBgPhoto/updataBgPhoto', shopper],
    ['packages/me/userDetail/userDetail', administrator, ({ people }) => `role=admin&userId=${people.byPhone(allRounder)!.id}`],
    ['packages/me/userDetail/userDetail', workman, world => `role=workman&userId=${buyer(world).id}`],
    ['packages/me/userInfo/userInfo', shopper],
    ['packages/me/workerEditUserInfo/workerEditUserInfo', workman, world => `userId=${buyer(world).id}`],
    ['packages/service/cropper/cropper', shopper],
    ['pages/me/me', shopper],
    ['pages/me/me'],
  ],
  mall: [
    ['packages/mall/categories/categories'],
    ['packages/mall/categories/goods', '', ({ goods }) => `id=${goods.categories[0].id}`],
    ['packages/mall/cityPositioning/cityPositioning', shopper],
    ['packages/mall/goodsComment/goodsComment', shopper, world => `productId=${goods(world)}`],
    ['packages/mall/goodsDetail/goodsDetail', shopper, world => `id=${goods(world)}`],
    ['packages/mall/hotProduct/hotProduct', shopper],
    ['packages/mall/labelProduct/labelProduct', shopper, ({ goods }) => `id=${goods.categories[0].id}&keywords=${goods.categories[0].name}`],
    ['packages/mall/licenseInfo/licenseInfo', '', shop],
    ['packages/mall/localMuseumMallDetail/localMuseumMallDetail', shopper, ({ mall }) => `libId=${mall.libraries[0].id}`],
    ['packages/mall/newProduct/newProduct'],
    ['packages/mall/qualityShop/qualityShop'],
    ['packages/mall/search/search', shopper],
    ['packages/mall/shop/shop', shopper, shop],
    ['packages/mall/shopDetailsInfo/shopDetailsInfo', shopper, shop],
    ['packages/mall/subjectProduct/subjectProduct', '', ({ mall }) => `subjectId=${mall.subjects()[0].id}&subjectName=${mall.subjects()[0].name}`],
    ['pages/mall/mall', shopper],
  ],
  cart: [
    ['packages/mall/cart/cart', shopper],
    ['packages/mall/orderConfirm/orderConfirm', shopper, world => `ids=${world.carts.of(buyer(world).id)[0].id}`],
    ['packages/me/userBuyWorkerCart/userBuyWorkerCart', workman, world => `userId=${buyer(world).id}`],
  ],
  orders: [
    ['packages/mall/stateApplyRefund/stateApplyRefund', administrator, 'orderId=1&memberId=1&applyId=1&orderItemId=1'],
    ['packages/me/afterSalesApplication/afterSalesApplication', shopper],
    ['packages/me/afterSalesDetail/afterSalesDetail', shopper, refund],
    ['packages/me/afterSaleService/afterSaleService', brand, 'role=business'],
    ['packages/me/afterSalesInfo/afterSalesInfo', shopper, bought],
    ['packages/me/businessAgreeRefund/businessAgreeRefund', brand, 'orderItemId=1&type=0&price=39.8'],
    ['packages/me/businessRejectRefund/businessRejectRefund', brand, 'orderItemId=1'],
    ['packages/me/changeAddress/changeAddress', shopper, ({ orders }) => `orderId=${orders.all[0].id}&regionCh=湖南省长沙市&name=林晓雨`],
    ['packages/me/orderDetail/orderDetail', shopper, inParcels],
    ['packages/me/orderList/orderList', shopper, 'current=0'],
    ['packages/me/productOrder/productOrder', brand, 'role=business'],
    ['packages/me/sendGoods/sendGoods', brand, world => `${toSend(world)}&selectWay=快递物流&selectWayValue=4`],
    ['packages/me/sendInfo/sendInfo', shopper, 'id=1&orderItemId=1&orderSn=1'],
    ['packages/me/userContent/userContent', shopper, world => `orderSn=${finished(world, shopper)}&role=member`],
  ],
  localService: [
    ['packages/localService/allCategories/allCategories', '', category('更多')],
    ['packages/localService/labelBar/labelBar', '', category('酒吧')],
    ['packages/localService/labelBeautyHair/labelBeautyHair', '', category('丽人美发')],
    ['packages/localService/labelBeverageSnack/labelBeverageSnack', '', category('饮品小吃')],
    ['packages/localService/labelCarRental/labelCarRental', '', category('租车')],
    ['packages/localService/labelEscapeRoom/labelEscapeRoom', '', category('密室剧场')],
    ['packages/localService/labelFitnessExercise/labelFitnessExercise', '', category('运动健身')],
    ['packages/localService/labelFood/labelFood', '', category('美食')],
    ['packages/localService/labelGroupBuying/labelGroupBuying', '', category('团购')],
    ['packages/localService/labelHomeDecoration/labelHomeDecoration', '', category('居家装修')],
    ['packages/localService/labelHotelHomestay/labelHotelHomestay', '', category('酒店民宿')],
    ['packages/localService/labelKeepCar/labelKeepCar', '', category('养车用车')],
    ['packages/localService/labelKtv/labelKtv', '', category('KTV')],
    ['packages/localService/labelLearningTraining/labelLearningTraining', '', category('学习培训')],
    ['packages/localService/labelLeisurePlay/labelLeisurePlay', '', category('休闲玩乐')],
    ['packages/localService/labelLifeServices/labelLifeServices', '', category('生活服务')],
    ['packages/localService/labelMassagePedicure/labelMassagePedicure', '', category('按摩足疗')],
    ['packages/localService/labelMedicalBeauty/labelMedicalBeauty', '', category('医学美容')],
    ['packages/localService/labelMedicalDentistry/labelMedicalDentistry', '', category('医疗牙科')],
    ['packages/localService/labelMotherBaby/labelMotherBaby', '', category('母婴服务')],
    ['packages/localService/labelMovie/labelMovie', '', category('电影演出')],
    ['packages/localService/labelNovelExperience/labelNovelExperience', '', category('新奇体验')],
    ['packages/localService/labelParentChild/labelParentChild', '', category('亲子乐园')],
    ['packages/localService/labelPet/labelPet', '', category('宠物')],
    ['packages/localService/labelPhysicalExamination/labelPhysicalExamination', '', category('体检')],
    ['packages/localService/labelQualityDepartment/labelQualityDepartment', '', category('品质百货')],
    ['packages/localService/labelScenicSpots/labelScenicSpots', '', category('景点游玩')],
    ['packages/localService/labelShopping/labelShopping', '', category('商场购物')],
    ['packages/localService/labelSubstituteDriving/labelSubstituteDriving', '', category('代驾')],
    ['packages/localService/labelSupermarket/labelSupermarket', '', category('超市便利')],
    ['packages/localService/labelTakePhoto/labelTakePhoto', '', category('拍照写真')],
    ['packages/localService/labelTravel/labelTravel', '', category('旅游度假')],
    ['packages/localService/labelVegetablesFruits/labelVegetablesFruits', '', category('蔬菜水果')],
    ['packages/localService/labelWeddingPhotography/labelWeddingPhotography', '', category('结婚摄影')],
    ['packages/localService/lableRomanticFlower/lableRomanticFlower', '', category('浪漫鲜花')],
  ],
  services: [
    ['packages/localService/localShop/localShop'],
    ['packages/localService/localOrderConfirm/localOrderConfirm', shopper, dinner],
    ['packages/localService/physicalAppointment/physicalAppointment', shopper, 'bookingTime=2030-01-05'],
    ['packages/localService/serviceCart/serviceCart', shopper],
    ['packages/me/addServiceSku/addServiceSku', workman, world => `serviceId=${ownService(world).serviceId}&skuId=${ownService(world).skus[0].skuId}`],
    ['packages/me/release/release', workman, world => `selectServiceId=${ownService(world).serviceId}`],
    ['packages/me/releaseManage/releaseManage', administrator, 'role=admin'],
    ['packages/service/bossOnline/bossOnline', shopper],
    ['packages/service/confirmOrderDetail/confirmOrderDetail', shopper, world => `bookingTime=2030-01-05&serviceId=${combination(world).serviceId}`],
    ['packages/service/localhost/localhost', shopper],
    ['packages/service/localhostDetail/localhostDetail', shopper, ({ localPosts }) => `serviceId=${localPosts.all()[0].id}`],
    ['packages/service/localhostInfoUp/localhostInfoUp', shopper, ({ localPosts }) => kindOf(localPosts.all()[0])],
    ['packages/service/localhostLabelList/localhostLabelList', shopper, ({ localPosts }) => kindOf(localPosts.all()[0])],
    ['packages/service/localhsotUpManage/localhsotUpManage', shopper],
    ['packages/service/searchService/searchService', shopper],
    ['packages/service/searchServiceProduct/searchServiceProduct', shopper, 'regionText=芙蓉区'],
    ['packages/service/searchWorker/searchWorker', shopper],
    ['packages/service/workerDetail/workerDetail', shopper, ({ workmen }) => `workmanId=${workmen.all()[0].workmanId}`],
    ['packages/service/workerProductDetail/workerProductDetail', shopper, world => `serviceId=${combination(world).serviceId}`],
    ['packages/service/workerProductDetailLabel/workerProductDetailLabel', shopper, 'regionText=芙蓉区'],
    ['packages/service/workerProductSkuDetail/workerProductSkuDetail', shopper, world => sku(world, '看护/保洁清洗')],
    ['packages/service/workerProductSkuDetail/workerProductSkuDetail', shopper, world => sku(world, '体检')],
    ['packages/service/workerProductSkuDetail/workerProductSkuDetail', shopper, world => sku(world, '旅游度假')],
    ['pages/service/service', shopper],
  ],
  serviceOrders: [
    ['packages/me/serverOrder/serverOrder', merchant, 'role=merchant'],
    ['packages/service/acceptance/acceptance', workman],
    ['packages/service/acceptanceList/acceptanceList', workman, 'title=去看看'],
    ['packages/service/components/serviceList/applyRefundPayModal', shopper, world => `${held(Service.SERVICE_WAIT_BOOK)(world)}&title=防盗门换锁芯&serveTypeCh=开锁换锁`],
    ['packages/service/components/serviceList/appointModal', workman, held(Service.SERVICE_WAIT_BOOK)],
    ['packages/service/components/serviceList/biddingModal', workman, serviceOrder(Service.SERVICE_WAIT_OFFER)],
    ['packages/service/components/serviceList/cancelModal', shopper, world => `orderId=${bidding(world).orderId}`],
    ['packages/service/components/serviceList/finishedModal', workman, held(Service.SERVICE_IN_PROGRESS)],
    ['packages/service/components/serviceList/refuseModal', workman, world => `orderId=${bidding(world).orderId}`],
    ['packages/service/components/serviceList/rejectApplyRefundModal', workman, held(Service.SERVICE_REFUND_APPLIED)],
    ['packages/service/components/serviceList/secondServiceModal', workman, serviceOrder(Service.SERVICE_IN_PROGRESS)],
    ['packages/service/components/serviceList/signInModal', workman, held(Service.SERVICE_BOOKED)],
    ['packages/service/components/serviceList/stateApplyRefundModal', administrator, world => `${held(Service.SERVICE_APPEAL_RAISED)(world)}&memberId=${buyer(world).id}`],
    ['packages/service/components/serviceList/stateModal', shopper, world => `${held(Service.SERVICE_BOOKED)(world)}&type=serviceOrder&productName=防盗门换锁芯&applyFee=160`],
    ['packages/service/components/serviceList/workerChoose', shopper, world => `orderId=${bidding(world).orderId}&isAccepted=0&tenderLimit=1,3&orderType=3`],
    ['packages/service/components/serviceList/workerFeeDetail', shopper, world => `orderId=${bidding(world).orderId}`],
    ['packages/service/dispatchOrder/dispatchOrder', shopper, 'current=0'],
    ['packages/service/evaluate/evaluate', shopper, held(Service.SERVICE_FINISHED)],
    ['packages/service/publishNeeds/publishNeeds', shopper],
    ['packages/service/userOrderDispathDetail/userOrderDispathDetail', shopper, world => `orderId=${need(world, shopper).orderId}`],
    ['packages/service/workermanOrderacceptanceDetail/workermanOrderacceptanceDetail', workman, world => `orderId=${need(world, shopper).orderId}`],
  ],
  marketing: [
    ['packages/service/workerShowcaseManage/workerShowcaseManage', seller],
    ['packages/service/workerShowcase/workerShowcase', shopper, ({ people }) => `sellerId=${people.byPhone(seller)!.roleIds.sellerId}`],
    ['packages/service/workerShowcase/workerShowcase', allRounder, 'isMe=1'],
    ['packages/service/sellerRecord/sellerRecord', seller],
    ['packages/me/popularize/popularize', seller],
    ['packages/me/popularizeUser/popularizeUser', seller],
    ['packages/me/popularizeShare/popularizeShare', seller],
    ['packages/me/followFansList/followFansList', shopper, `text=${encodeURIComponent('我的关注')}`],
    ['packages/me/homePage/homePage', shopper, ({ people }) => `userType=3&userId=${people.byPhone(seller)!.id}`],
    ['packages/me/coupon/coupon', brand, 'role=business'],
    ['packages/me/addCoupon/addCoupon', brand, 'role=business'],
    ['packages/me/addCoupon/addCoupon', brand, coupon('新品')],
    ['packages/me/couponDetail/couponDetail', brand, coupon('店铺')],
    ['packages/me/userCoupon/userCoupon', shopper, `waitReceiveCoupon=3&navTitle=${encodeURIComponent('优惠券')}`],
    ['packages/service/sellerDiscount/sellerDiscount', seller, 'role=seller'],
    ['packages/service/addDiscount/addDiscount', seller, coupon('让利', seller)],
    ['packages/me/points/points', shopper],
    ['packages/me/pointExchange/pointExchange', shopper],
    ['packages/me/timeLimitSecondsKill/timeLimitSecondsKill', shopper],
    ['packages/me/activityAdmin/activityAdmin', administrator],
    ['packages/me/activityAdminDetail/activityAdminDetail', administrator, course],
    ['packages/me/addActivity/addActivity', administrator],
    ['packages/me/addActivity/addActivity', administrator, course],
    ['packages/me/activityUser/activityUser', shopper],
    ['packages/me/activityUserDetail/activityUserDetail', shopper, course],
    ['packages/me/activityApplyInfo/activityApplyInfo', shopper, course],
    ['packages/me/gift/gift', administrator],
    ['packages/me/addGift/addGift', administrator],
    ['packages/me/addGift/addGift', administrator, gift],
    ['packages/me/giftDetail/giftDetail', administrator, gift],
    ['packages/me/Ad/Ad', administrator],
    ['packages/me/addAd/addAd', administrator],
    ['packages/me/addAlbum/addAlbum', administrator],
    ['packages/me/addLiveBroadcast/addLiveBroadcast', seller, 'role=seller'],
    ['packages/me/album/album', administrator],
    ['packages/me/liveBroadcast/liveBroadcast', seller, 'role=seller'],
    ['packages/me/openRecord/openRecord', allRounder, 'role=vip'],
    ['packages/me/openSeller/openSeller', allRounder],
  ],
  school: [
    ['packages/me/addPost/addPost', seller, 'role=seller&userType=3'],
    ['packages/me/post/post', seller, 'role=seller&userType=3'],
    ['packages/service/businessSchool/businessSchool', shopper],
    ['packages/service/businessSchoolRuleDetails/businessSchoolRuleDetails', newcomer, ({ school }) => `id=${school.rules[0].id}&name=${school.rules[0].name}&url=/documents/rule/${school.rules[0].id}.pdf`],
    ['packages/service/contentDetail/contentDetail', shopper, ({ school }) => `articleId=${school.articles[0].id}`],
    ['packages/service/lableMore/lableMore', shopper],
    ['pages/businessSchoolRule/businessSchoolRule', shopper],
  ],
  messages: [
    ['packages/me/message/message', shopper],
    ['packages/message/chatMessage/chatMessage', shopper, talk],
    ['packages/message/interactiveMessage/interactiveMessage', shopper],
    ['packages/message/interactiveMessageDetails/interactiveMessageDetails', shopper, 'current=1'],
    ['packages/message/orderMessage/orderMessage', shopper],
    ['packages/message/systemMessage/systemMessage', shopper],
    ['pages/message/message', shopper],
  ],
  onboarding: [
    ['packages/me/addBrand/addBrand', brand, ({ qualifications: { brands }, people }) => `brandId=${brands.records.find(({ memberId }) => memberId === people.byPhone(brand)!.id)!.id}`],
    ['packages/me/addBrandPool/addBrandPool', administrator, ({ qualifications }) => `brandId=${qualifications.brandPool[0].brandId}`],
    ['packages/me/addCompany/addCompany', brand],
    ['packages/me/addPromise/addPromise', administrator, 'role=admin'],
    ['packages/me/addReason/addReason', administrator, 'role=admin'],
    ['packages/me/brandPool/brandPool', administrator],
    ['packages/me/contractMange/contractMange', administrator, 'role=admin'],
    ['packages/me/filePreview/filePreview', newcomer, ({ contracts }) => `url=${contracts.for('workman')[0].file}`],
    ['packages/me/myBrand/myBrand', brand, 'role=business'],
    ['packages/me/myCompany/myCompany', administrator, 'role=admin'],
    ['packages/me/myPromise/myPromise', brand, 'role=business'],
    ['packages/me/realIdentify/realIdentify', newcomer, 'userType=2&role=business'],
    ['packages/me/realIdentify/realIdentify', applicant, 'userType=2&role=business'],
    ['packages/me/reason/reason', administrator, 'role=admin'],
    ['packages/me/registerInfo/bankInfo/bankInfo', newcomer, 'userType=5&role=workman'],
    ['packages/me/registerInfo/basicInfo/basicInfo', newcomer, 'userType=2&role=business'],
    ['packages/me/registerInfo/companyInfo/companyInfo', applicant, 'userType=2'],
    ['packages/me/registerInfo/contractInfo/contractInfo', newcomer, 'userType=5&role=workman'],
    ['packages/me/registerInfo/contractInfo/contractInfo', applicant, 'userType=5&role=workman'],
    ['packages/me/registerInfo/depositInfo/depositInfo', workman, 'userType=5&role=workman'],
    ['packages/me/registerInfo/experienceInfo/experienceInfo', applicant, 'userType=5&role=workman'],
    ['packages/me/registerInfo/laborDispatch/laborDispatch', newcomer, 'userType=5&role=workman'],
    ['packages/me/registerInfo/registerInfo', newcomer, 'userType=2&role=business&applyFlows=[{"step":0}]'],
    ['packages/me/registerInfo/rulesInfo/rulesInfo', newcomer, 'role=workman'],
    ['packages/me/registerInfo/serviceShopInfo/serviceShopInfo', applicant, 'userType=7&role=merchant'],
    ['packages/me/registerInfo/shopInfo/shopInfo', newcomer, 'userType=2&role=business'],
    ['packages/me/registerInfo/shopInfo/shopInfo', applicant, 'userType=2&role=business'],
  ],
  shopkeeping: [
    ['packages/me/addGoodSku/addGoodSku', brand, world => `productId=${own(world).id}&skuId=${own(world).skus[0].id}`],
    ['packages/me/addShop/addShop', brand, world => `${ownShop(world)}&role=business`],
    ['packages/me/addShop/addShop', brand],
    ['packages/me/addFreight/addFreight', brand, ({ freights, people }) => `id=${freights.of(people.byPhone(brand)!.id)[0].id}`],
    ['packages/me/addProductCategory/addProductCategory', brand],
    ['packages/me/addProductCategoryAttr/addProductCategoryAttr', brand, world => `categoryId=${attributes(world).id}&attrId=${attributes(world).attributes[0].id}`],
    ['packages/me/freight/freight', brand],
    ['packages/me/goodsRelease/goodsRelease', brand, 'role=business'],
    ['packages/me/goodsRelease/goodsRelease', brand, world => `role=business&productId=${ownGoods(world).id}`],
    ['packages/me/goodsReleaseManage/goodsReleaseManage', brand, 'role=business'],
    ['packages/me/goodsReleaseManage/goodsReleaseManage', administrator, 'role=admin'],
    ['packages/me/myProductCategory/myProductCategory', brand],
    ['packages/me/myProductCategoryAttr/myProductCategoryAttr', brand, world => `categoryId=${attributes(world).id}`],
    ['packages/me/skuManage/skuManage', brand, world => `productId=${own(world).id}`],
    ['packages/me/skuManage/skuManage', workman, world => `serviceId=${combination(world).serviceId}`],
    ['packages/me/myShop/myShop', administrator, 'role=admin'],
    ['packages/me/myShop/myShop', brand, 'role=business'],
    ['packages/me/shopDetails/shopDetails', brand, world => `${ownShop(world)}&role=business`],
  ],
  boards: [
    ['packages/me/brandCenter/brandCenter', allRounder],
    ['packages/me/designerCenter/designerCenter', applicant],
    ['packages/me/merchantCenter/merchantCenter', allRounder],
    ['packages/me/sellerCenter/sellerCenter', allRounder],
    ['packages/me/statisticalData/statisticalData', allRounder],
    ['packages/me/statisticsMenu/statisticsMenu', allRounder],
    ['packages/me/statistic/statistic', administrator, 'role=admin'],
    ['packages/me/areaStatistic/areaStatistic', administrator, 'name=岳麓区&region=430104'],
    ['packages/me/orderStatistics/orderStatistics', brand, 'role=business'],
    ['packages/me/serverOrderStatistics/serverOrderStatistics', workman],
    ['packages/me/billStatistics/billStatistics', brand, 'allMount=1234.5'],
    ['packages/me/vipCenter/vipCenter', shopper],
    ['packages/me/workerCenter/workerCenter', allRounder],
    ['packages/me/workerCenter/workerCenter', applicant],
  ],
  invoices: [
    ['packages/me/manageBill/manageBill', shopper],
    ['packages/me/editorBill/editorBill', shopper, world => `billId=${world.invoices.of(buyer(world))[1].billId}`],
    ['packages/me/selectBill/selectBill', shopper],
    ['packages/me/apliyBill/apliyBill', shopper, 'orderId=1&orderSn=2026121800008517&billAmount=332.33'],
    ['packages/me/showBill/showBill', shopper, world => `billAmount=332.33&role=member&applyBillId=${application(world)}`],
    ['packages/mall/manageBillCenter/manageBillCenter', brand, 'role=business'],
    ['packages/mall/manageBillCenterAdmin/manageBillCenterAdmin', administrator, 'role=admin'],
    ['packages/me/openBill/openBill', administrator, world => `billAmount=9.5&billStatus=2&${payer(world)}`],
    ['packages/mall/selectOrderBill/selectOrderBill', administrator, payer],
    ['packages/me/editorCompanyBill/editorCompanyBill', brand, 'role=business'],
  ],
  finance: [
    ['packages/me/addFee/addFee', administrator],
    ['packages/me/areaDepositManage/areaDepositManage', administrator, 'role=admin'],
    ['packages/me/bill/bill', administrator, 'role=admin'],
    ['packages/me/billDetails/billDetails', administrator, world => `role=admin&billOrderId=${largeRefund(world)}`],
    ['packages/me/billWater/billWater', brand],
    ['packages/me/cash/cash', administrator, 'role=admin&type=order'],
    ['packages/me/cash/cash', administrator, 'role=admin&type=total'],
    ['packages/me/cash/cash', administrator, 'role=admin&type=verify'],
    ['packages/me/cashedManage/cashedManage', administrator, 'role=admin'],
    ['packages/me/deposit/deposit', brand, 'role=business'],
    ['packages/me/depositInfoDetails/depositInfoDetails', administrator, ({ deposits }) => `id=${deposits.movements.find(({ transfer }) => transfer)!.id}&feeUsed=10`],
    ['packages/me/deposittopUp/deposittopUp', brand, 'role=business'],
    ['packages/me/fee/fee', administrator, 'role=admin'],
    ['packages/me/historicalIncome/historicalIncome', allRounder],
    ['packages/me/historicalIncomeDetails/historicalIncomeDetails', administrator, ({ people }) => `type=order&memberId=${people.byPhone(brand)!.id}`],
    ['packages/me/historicalIncomeDetails/historicalIncomeDetails', brand],
    ['packages/me/profit/profit', allRounder, 'profit=241.8&feeRate=6'],
    ['packages/me/profitManage/profitManage', administrator],
    ['packages/me/profitMenu/profitMenu', allRounder],
    ['packages/me/profitMenu/profitMenu', administrator, ({ people }) => `memberId=${people.byPhone(brand)!.id}&role=admin`],
    ['packages/me/refundManage/refundManage', administrator, 'role=admin'],
    ['packages/me/signManage/signManage', administrator],
    ['packages/me/waitIncomeDetails/waitIncomeDetails', administrator, ({ people }) => `memberId=${people.byPhone(brand)!.id}`],
    ['packages/me/withdrawApply/withdrawApply', administrator],
  ],
  audit: [
    ['packages/me/auditCenter/auditCenter', administrator],
    ['packages/me/auditing/auditing', administrator],
  ],
}
