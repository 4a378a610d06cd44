/**
 * The menus of the role centres. An entry shows where the centre's role is among its `roles` and the user holds one of
 * `holders`; without these it always shows. The lists look alike and are not: each menu has its own.
 */
import { userAdminStatistic, userBusinessStatistic, userSellerStatistic, userWorkmanStatistic } from '../../api/boards'
import type { Reply } from '../../core/request'
import type { RoleStatistic } from '../../types/boards'
import { UserType, type RoleName } from '../../types/user'
import { targets, type Target } from './targets'

export interface CentreEntry extends Target {
  roles?: RoleName[]
  holders?: RoleName[]
}
interface MenuGroup {
  title?: string
  /** The roles of a centre that read the title. */
  titled?: RoleName[]
  columns: number
  /** Icons together on one card, each on a card of its own, or on one with its count as a figure. */
  look: 'icons' | 'cards' | 'figures'
  entries: CentreEntry[]
}
export interface CentreMenu {
  ask: () => Promise<Reply<RoleStatistic>>
  /** Who sees any of it. */
  holders: RoleName[]
  /** The only user type for which it shows. */
  userType?: UserType
  groups: MenuGroup[]
}

const to = (
  target: keyof typeof targets,
  roles?: RoleName[],
  holders?: RoleName[],
  own: Partial<Target> = {},
): CentreEntry => ({ ...targets[target], ...own, roles, holders })

const roleHolders: RoleName[] = ['workman', 'designer', 'business', 'seller', 'regionAdmin', 'admin']

/** Workmen and merchants serve alike, but only workmen take tasks and promise something. */
const serviceMenu = (role: 'workman' | 'merchant', holders: RoleName[]): CentreMenu => ({
  ask: userWorkmanStatistic,
  holders,
  groups: [
    {
      columns: 3,
      look: 'icons',
      entries: [
        to('services', [role, 'admin'], [role, 'admin', 'regionAdmin']),
        to('serviceOrders', [role, 'admin'], ['admin', 'regionAdmin', role]),
        to('tasks', ['workman', 'admin'], ['admin', 'regionAdmin', 'workman']),
        to('afterSales', ['business', 'admin', role], ['business', role, 'admin', 'regionAdmin']),
        to('promises', ['workman'], ['workman'], { text: '服务承诺' }),
        to('invoices'),
      ],
    },
    {
      columns: 3,
      look: 'cards',
      entries: [
        to('companies'),
        to(
          'broadcasts',
          ['business', 'seller', 'designer', role, 'admin'],
          ['business', 'seller', 'designer', role, 'admin', 'regionAdmin'],
        ),
        to('posts'),
        to('deposit', ['admin', 'business', 'seller', role], ['admin', 'regionAdmin', 'business', 'seller', role]),
        to('customers', [role, 'admin', 'regionAdmin'], [role, 'admin', 'regionAdmin']),
        to('rules', [role], [role]),
      ],
    },
  ],
})
export const centerwokermenu = serviceMenu('workman', roleHolders)
export const centermerchantmenu = serviceMenu('merchant', [...roleHolders, 'merchant'])

const learners: RoleName[] = ['business', 'seller', 'designer', 'workman', 'admin']

export const centersellermenu: CentreMenu = {
  ask: userSellerStatistic,
  holders: roleHolders,
  userType: UserType.seller,
  groups: [
    {
      columns: 4,
      look: 'icons',
      entries: [
        to('posts'),
        to('rules', learners, [...learners, 'regionAdmin']),
        to('invoices'),
        to('broadcasts', learners, [...learners, 'regionAdmin']),
      ],
    },
  ],
}

export const centerbrandmenu: CentreMenu = {
  ask: userBusinessStatistic,
  holders: roleHolders,
  groups: [
    {
      columns: 4,
      look: 'icons',
      entries: [
        to('goods', ['business', 'admin'], ['business', 'admin', 'regionAdmin']),
        to('goodsOrders', ['business', 'admin'], ['admin', 'regionAdmin', 'business']),
        to('afterSales', ['business', 'admin', 'workman'], ['business', 'workman', 'admin', 'regionAdmin']),
        to('shops', ['business', 'admin'], ['business', 'admin', 'regionAdmin']),
        to('promises', ['business'], ['workman', 'business'], { text: '商品承诺' }),
        to('freights', ['business'], ['business']),
        to('brands', ['business', 'admin'], ['admin', 'regionAdmin', 'business']),
        to('specs', ['business'], ['business']),
        to('coupons', ['business'], ['business']),
        to('invoices'),
        to(
          'rules',
          ['business', 'seller', 'designer', 'admin'],
          ['business', 'seller', 'designer', 'admin', 'regionAdmin'],
        ),
      ],
    },
    {
      columns: 3,
      look: 'cards',
      entries: [
        to('companies'),
        to(
          'broadcasts',
          ['business', 'seller', 'designer', 'workman', 'admin'],
          ['business', 'seller', 'designer', 'workman', 'admin', 'regionAdmin'],
        ),
        to('posts'),
        to(
          'deposit',
          ['admin', 'business', 'seller', 'workman'],
          ['admin', 'regionAdmin', 'business', 'seller', 'workman'],
        ),
      ],
    },
  ],
}

export const centermenu: CentreMenu = {
  ask: userAdminStatistic,
  holders: [...roleHolders, 'marketAdmin'],
  groups: [
    {
      title: '商品管理',
      titled: ['business', 'admin', 'regionAdmin'],
      columns: 4,
      look: 'icons',
      entries: [
        to('goods', ['business', 'admin'], ['business', 'admin', 'regionAdmin', 'marketAdmin']),
        to('shops', ['business', 'admin'], ['business', 'admin', 'regionAdmin', 'marketAdmin']),
        to('brands', ['business', 'admin'], ['admin', 'regionAdmin', 'business', 'marketAdmin']),
        to('brandPool', ['admin'], ['admin', 'regionAdmin', 'marketAdmin']),
        to('returnReasons', ['admin'], ['admin', 'regionAdmin', 'marketAdmin']),
      ],
    },
    {
      title: '服务管理',
      titled: ['workman', 'admin', 'regionAdmin'],
      columns: 2,
      look: 'figures',
      entries: [
        to('services', ['workman', 'admin'], ['workman', 'admin', 'regionAdmin', 'marketAdmin']),
        to('localPosts', ['regionAdmin', 'admin'], ['admin', 'regionAdmin']),
      ],
    },
    {
      title: '订单管理',
      titled: ['workman', 'business', 'admin', 'regionAdmin'],
      columns: 4,
      look: 'icons',
      entries: [
        to('serviceOrders', ['workman', 'admin'], ['admin', 'regionAdmin', 'workman', 'marketAdmin']),
        to('goodsOrders', ['business', 'admin'], ['admin', 'regionAdmin', 'business', 'marketAdmin']),
        to(
          'afterSales',
          ['business', 'admin', 'workman'],
          ['business', 'workman', 'admin', 'regionAdmin', 'marketAdmin'],
        ),
        to('invoices', ['business', 'admin'], ['business', 'admin', 'regionAdmin', 'marketAdmin']),
      ],
    },
    {
      title: '用户管理',
      titled: ['workman', 'admin', 'business', 'seller', 'regionAdmin', 'designer'],
      columns: 4,
      look: 'icons',
      entries: [
        to('customers', ['workman', 'admin', 'regionAdmin'], ['workman', 'admin', 'regionAdmin', 'marketAdmin']),
        to('companies', undefined, undefined, { count: 'qualiCounts', limit: 1e6 }),
        to('audits', ['admin', 'regionAdmin'], ['admin', 'regionAdmin', 'marketAdmin']),
        to('visitors', ['admin'], ['admin']),
        to(
          'broadcasts',
          ['business', 'seller', 'designer', 'workman', 'admin'],
          ['business', 'seller', 'designer', 'workman', 'admin', 'regionAdmin'],
        ),
        to('contracts', ['admin'], ['admin', 'marketAdmin']),
      ],
    },
    {
      title: '营销管理',
      columns: 4,
      look: 'icons',
      entries: [
        to('activities', ['admin'], ['admin', 'regionAdmin']),
        to('gifts', ['admin'], ['admin', 'regionAdmin']),
        to('posts'),
        to('ads', ['admin'], ['admin', 'regionAdmin', 'marketAdmin']),
        to('albums', ['admin'], ['admin', 'regionAdmin']),
        to('promises', ['admin'], ['admin', 'regionAdmin', 'marketAdmin']),
      ],
    },
    {
      title: '账户管理',
      titled: ['workman', 'admin', 'business', 'seller', 'regionAdmin'],
      columns: 3,
      look: 'cards',
      entries: [
        to(
          'deposit',
          ['admin', 'business', 'seller', 'workman'],
          ['admin', 'regionAdmin', 'business', 'seller', 'workman'],
        ),
        to('fees'),
        to('withdrawals', ['admin'], ['admin', 'marketAdmin']),
        to('dashboard', ['admin'], ['admin', 'marketAdmin']),
        to('refunds', ['admin'], ['admin']),
        to('payments', ['admin'], ['admin']),
        to('earnings', ['admin'], ['admin']),
        to('areaDeposits', ['admin', 'marketAdmin'], ['admin', 'marketAdmin']),
        to('cashOuts', ['admin'], ['admin']),
      ],
    },
  ],
}
