/**
 * The menus of the role centres: each lists what its role sees. Only administrators differ in what they see; an entry
 * that is not for all of them says who must be held.
 */
import { userAdminStatistic, userBusinessStatistic, userSellerStatistic, userWorkmanStatistic } from '../../api/boards'
import type { Reply } from '../../core/request'
import type { RoleStatistic } from '../../types/boards'
import type { RoleName } from '../../types/user'
import { targets as to, type Target } from './targets'

export interface CentreEntry extends Target {
  /** Who holds none of these roles does not see it. */
  holders?: RoleName[]
  /** It stands here only while these figures of its role ask for it. */
  isNeeded?: (statistic: RoleStatistic) => boolean
}
interface MenuGroup {
  title?: string
  columns: number
  /** Icons together on one card, each on a card of its own, or on one with its count as a figure. */
  look: 'icons' | 'cards' | 'figures'
  entries: CentreEntry[]
}
export interface CentreMenu {
  ask: () => Promise<Reply<RoleStatistic>>
  groups: MenuGroup[]
}

const servicePromises = { ...to.promises, text: '服务承诺' }
const goodsPromises = { ...to.promises, text: '商品承诺' }
const serviceCards = [to.companies, to.broadcasts, to.posts, to.deposit, to.customers, to.rules]

export const centerwokermenu: CentreMenu = {
  ask: userWorkmanStatistic,
  groups: [
    {
      columns: 3,
      look: 'icons',
      entries: [to.services, to.serviceOrders, to.tasks, to.afterSales, servicePromises, to.invoices],
    },
    { columns: 3, look: 'cards', entries: serviceCards },
  ],
}

export const centermerchantmenu: CentreMenu = {
  ask: () => userWorkmanStatistic('merchant'),
  groups: [
    { columns: 3, look: 'icons', entries: [to.services, to.serviceOrders, to.afterSales, to.invoices] },
    { columns: 3, look: 'cards', entries: serviceCards },
  ],
}

/** Who has to give back a commission that he has withdrawn pays it into his deposit. */
const deposit: CentreEntry = { ...to.deposit, isNeeded: ({ debt }) => !!debt }

export const centersellermenu: CentreMenu = {
  ask: userSellerStatistic,
  groups: [{ columns: 4, look: 'icons', entries: [to.posts, to.rules, to.invoices, to.broadcasts, deposit] }],
}

export const centerbrandmenu: CentreMenu = {
  ask: userBusinessStatistic,
  groups: [
    {
      columns: 4,
      look: 'icons',
      entries: [
        ...[to.goods, to.goodsOrders, to.afterSales, to.shops, goodsPromises, to.freights],
        ...[to.brands, to.specs, to.coupons, to.invoices, to.rules],
      ],
    },
    { columns: 3, look: 'cards', entries: [to.companies, to.broadcasts, to.posts, to.deposit] },
  ],
}

const only = (target: Target, ...holders: RoleName[]): CentreEntry => ({ ...target, holders })

export const centermenu: CentreMenu = {
  ask: userAdminStatistic,
  groups: [
    {
      title: '商品管理',
      columns: 4,
      look: 'icons',
      entries: [to.goods, to.shops, to.brands, to.brandPool, to.returnReasons],
    },
    {
      title: '服务管理',
      columns: 2,
      look: 'figures',
      entries: [to.services, only(to.localPosts, 'admin', 'regionAdmin')],
    },
    {
      title: '订单管理',
      columns: 4,
      look: 'icons',
      entries: [to.serviceOrders, to.goodsOrders, to.afterSales, to.invoices],
    },
    {
      title: '用户管理',
      columns: 4,
      look: 'icons',
      entries: [
        to.customers,
        { ...to.companies, count: 'qualiCounts', limit: 1e6 },
        to.audits,
        only(to.visitors, 'admin'),
        only(to.broadcasts, 'admin', 'regionAdmin', 'business', 'seller', 'designer', 'workman'),
        only(to.contracts, 'admin', 'marketAdmin'),
      ],
    },
    {
      title: '营销管理',
      columns: 4,
      look: 'icons',
      entries: [
        only(to.activities, 'admin', 'regionAdmin'),
        only(to.gifts, 'admin', 'regionAdmin'),
        only(to.coupons, 'admin'),
        to.posts,
        to.ads,
        only(to.albums, 'admin', 'regionAdmin'),
        to.promises,
      ],
    },
    {
      title: '账户管理',
      columns: 3,
      look: 'cards',
      entries: [
        only(to.deposit, 'admin', 'regionAdmin', 'business', 'seller', 'workman'),
        to.fees,
        only(to.withdrawals, 'admin', 'marketAdmin'),
        only(to.dashboard, 'admin', 'marketAdmin'),
        only(to.refunds, 'admin'),
        only(to.payments, 'admin'),
        only(to.earnings, 'admin'),
        only(to.areaDeposits, 'admin', 'marketAdmin'),
        only(to.cashOuts, 'admin'),
      ],
    },
  ],
}
