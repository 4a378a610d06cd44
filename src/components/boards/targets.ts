/** Where the menus of the role centres lead, and what each page is told. */
import type { PageUrl } from '../../core/pages'
import type { RoleStatistic } from '../../types/boards'
import type { RoleName } from '../../types/user'

/**
 * One entry can stand in several menus, and most of them place the very same object. A menu that
 * needs a difference spreads the entry into a new object and overrides fields there, as the seller
 * menu does to add `isNeeded` to `deposit`. Writing to a target itself would change it in each
 * menu that shares it.
 */
export interface Target {
  /**
   * A menu may put its own word over this one: `promises` is '承诺' here, but the worker menu
   * spreads it with '服务承诺' and the brand menu with '商品承诺'.
   */
  text: string
  /** What administrators call it. */
  adminText?: string
  /**
   * A full path, built by `admin`, `brand` or `worker` below. The folder does not tell who sees
   * the entry: `goods` has a brand picture and stands in the administrators' menu too.
   */
  icon: string
  /**
   * Mostly a fixed page. Where the page depends on the role it is a function, as for `invoices`,
   * so code that opens a target has to tell the two apart and call the function with the role, or
   * with '' when there is none.
   */
  url: PageUrl | ((role: RoleName | '') => PageUrl)
  /** The role of the menu, unless said otherwise. */
  query?: ('role' | 'userType' | 'depositBalance')[]
  /**
   * Names a field of the statistic that the menu's `ask` fetches, so a misspelt key fails type
   * checking. A menu can add one: `companies` has no count here, but administrators get
   * 'qualiCounts' with a limit of 1e6.
   */
  count?: keyof RoleStatistic
  /** The count says how many wait for the user; else how many there are. */
  waits?: boolean
  /** A word beside the icon, where there is no count. */
  badge?: string
  /** The highest count that is written out. */
  limit?: number
}

/**
 * Takes the folder first and returns a function that waits for the name:
 * `picture('workerCenter')('01')` gives '/static/drawable-xxhdpi/workerCenter/01.png'. Names are
 * strings, which keeps the leading zero.
 */
const picture = (folder: string) => (name: string) => `/static/drawable-xxhdpi/${folder}/${name}.png`
/**
 * The three names on the left match the folders by position, so both lists must keep the same
 * order. `map` also passes an index, which `picture` ignores; a second parameter there would
 * receive it. This has to run before `targets`, whose entries call these functions while the table
 * is built.
 */
const [admin, brand, worker] = ['adminCenter', 'brandCenter', 'workerCenter'].map(picture)

/**
 * The table is built once, when the module loads, so `invoices` holds this function itself and the
 * page is picked when a role is passed in. Roles are compared by their exact name: 'seller' gets
 * the same page as 'admin', while 'workman', 'merchant', 'regionAdmin' and '' get the other one.
 */
const invoiceCentre = (role: RoleName | ''): PageUrl =>
  role === 'admin' || role === 'seller'
    ? '/packages/mall/manageBillCenterAdmin/manageBillCenterAdmin'
    : '/packages/mall/manageBillCenter/manageBillCenter'

// One line a target.
// prettier-ignore
export const targets = {
  goods: { text: '商品管理', icon: brand('shangpingguanli'), url: '/packages/me/goodsReleaseManage/goodsReleaseManage', count: 'products', limit: 1e6 },
  shops: { text: '我的店铺', adminText: '店铺管理', icon: brand('wodedianpu'), url: '/packages/me/myShop/myShop', count: 'myShops' },
  brands: { text: '我的品牌', adminText: '品牌管理', icon: brand('wodepinpai'), url: '/packages/me/myBrand/myBrand', count: 'myBrands', limit: 1e6 },
  brandPool: { text: '品牌池', icon: worker('14'), url: '/packages/me/brandPool/brandPool', query: [] },
  returnReasons: { text: '退货原因', icon: worker('15'), url: '/packages/me/reason/reason' },
  freights: { text: '运费配置', icon: brand('yunfeipeizhi'), url: '/packages/me/freight/freight', query: [] },
  specs: { text: '商品规格', icon: brand('shangpingguige'), url: '/packages/me/myProductCategory/myProductCategory', query: [], count: 'attributeCategories' },
  coupons: { text: '优惠券', icon: brand('youhuiquan'), url: '/packages/me/coupon/coupon' },

  services: { text: '服务管理', icon: worker('01'), url: '/packages/me/releaseManage/releaseManage', count: 'services', limit: 1e6 },
  localPosts: { text: '本地资讯', icon: worker('16'), url: '/packages/service/localhsotUpManage/localhsotUpManage', count: 'locals' },
  tasks: { text: '服务接单', icon: worker('03'), url: '/packages/service/acceptance/acceptance' },
  promises: { text: '承诺', icon: worker('05'), url: '/packages/me/myPromise/myPromise', count: 'servePromise' },

  serviceOrders: { text: '服务订单', icon: worker('02'), url: '/packages/me/serverOrder/serverOrder', count: 'serviceOrders', waits: true },
  goodsOrders: { text: '商品订单', icon: brand('dingdanguanli'), url: '/packages/me/productOrder/productOrder', count: 'myOrders', waits: true },
  afterSales: { text: '售后处理', icon: worker('04'), url: '/packages/me/afterSaleService/afterSaleService', count: 'returnApplies', waits: true },
  invoices: { text: '发票管理', icon: worker('06'), url: invoiceCentre },

  customers: { text: '我的客户', adminText: '入驻用户', icon: worker('12'), url: '/packages/me/historyUserCustomersManage/historyUserCustomersManage' },
  companies: { text: '公司信息', icon: worker('07'), url: '/packages/me/myCompany/myCompany' },
  audits: { text: '审批管理', icon: worker('17'), url: '/packages/me/auditing/auditing', query: [] },
  visitors: { text: '访客日志', icon: worker('18'), url: '/packages/me/loginLog/loginLog', query: [], count: 'loginCounts' },
  broadcasts: { text: '我的直播', icon: worker('08'), url: '/packages/me/liveBroadcast/liveBroadcast' },
  contracts: { text: '合同管理', icon: worker('20'), url: '/packages/me/contractMange/contractMange' },
  rules: { text: '规则学习', icon: worker('13'), url: '/packages/me/registerInfo/rulesInfo/rulesInfo' },

  activities: { text: '活动管理', icon: worker('21'), url: '/packages/me/activityAdmin/activityAdmin', query: [] },
  gifts: { text: '礼品管理', icon: worker('22'), url: '/packages/me/gift/gift', query: [] },
  posts: { text: '推广中心', icon: worker('09'), url: '/packages/me/post/post', query: ['role', 'userType'] },
  ads: { text: '广告管理', icon: worker('23'), url: '/packages/me/Ad/Ad', query: [] },
  albums: { text: '专辑管理', icon: worker('24'), url: '/packages/me/album/album', query: [] },

  deposit: { text: '我的保证金', icon: worker('11'), url: '/packages/me/deposit/deposit', query: ['role', 'depositBalance'], badge: '充值' },
  fees: { text: '费用管理', icon: worker('25'), url: '/packages/me/fee/fee' },
  withdrawals: { text: '结算申请', icon: worker('26'), url: '/packages/me/withdrawApply/withdrawApply', query: [] },
  dashboard: { text: '数据看板', icon: worker('27'), url: '/packages/me/statistic/statistic' },
  refunds: { text: '退款单', icon: admin('4'), url: '/packages/me/refundManage/refundManage', count: 'refundFee', limit: 1e8 },
  payments: { text: '支付管理', icon: admin('5'), url: '/packages/me/bill/bill' },
  earnings: { text: '账单', icon: admin('6'), url: '/packages/me/profitManage/profitManage' },
  areaDeposits: { text: '保证金', icon: admin('7'), url: '/packages/me/areaDepositManage/areaDepositManage' },
  cashOuts: { text: '提现管理', icon: admin('8'), url: '/packages/me/cashedManage/cashedManage' },
} satisfies Record<string, Target>
