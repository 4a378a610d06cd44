/** The records that role holders keep and administrators audit, and the audit itself. */
import { always, at, checkFlag, get, loading, post, toasting } from '../core/operation'
import type { AuditDecision, AuditItem, AuditType, ManagedUser } from '../types/audit'
import type { Brand, Company, DictEntry, DictForm, DictType, PoolBrand } from '../types/onboarding'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { RoleName } from '../types/user'

/** Brands, of which an editor asks for the one `brandId`. */
export const myBrands = (
  pageNum?: number,
  brandId?: number,
  memberId?: number,
  paramUrl?: string,
  keywords?: string,
  role?: RoleName,
) => get<PageResult<Brand>>('/mall/user/my/brands', { pageNum, brandId, memberId, keywords, role }, { paramUrl })
/**
 * `Partial` lets a caller leave out any field of the brand, so the compiler does not report an
 * incomplete form; the form has to check that itself.
 */
export const addBrand = (brand: Partial<Brand>) => post('/mall/user/add/brand', brand, loading)
/**
 * The id travels in the path, so there is no body. The explicit `undefined` holds the body's place
 * and keeps `loading` in the third position, where `post` takes its options.
 */
export const delBrand = (brandId: number) => post(at`/mall/user/del/brand/${brandId}`, undefined, loading)
/** How many brands there are in each audit state. */
export const brandsVerifyGroup = (role?: RoleName, memberId?: number) =>
  get<SelectOption<number>[]>('/mall/user/brands/verify/group', { role, memberId })

/**
 * The argument order differs from `myBrands`: there the second number is `brandId`, here it is
 * `pageSize`. Calling `getBrands(1, 25)` therefore asks for pages of 25, not for brand 25.
 */
export const getBrands = (pageNum: number, pageSize?: number, keywords?: string, brandId?: number, paramUrl?: string) =>
  get<PageResult<PoolBrand>>('/mall/brands', { pageNum: always(pageNum), pageSize, keywords, brandId }, { paramUrl })
/**
 * Needs a complete `PoolBrand`, whereas `addBrand` accepts a partial `Brand` and writes to a
 * different path.
 */
export const addBrandPools = (brand: PoolBrand) => post('/mall/add/brand', brand, { ...loading, ...toasting })

/** Companies, of which an editor asks for the one `qualiId`. */
export const myCompanys = (
  pageNum?: number,
  qualiId?: number,
  memberId?: number,
  paramUrl?: string,
  keywords?: string,
  role?: RoleName,
) => get<PageResult<Company>>('/mall/user/my/company', { pageNum, qualiId, memberId, keywords, role }, { paramUrl })
export const addCompany = (company: Partial<Company>) => post('/mall/user/add/company', company, loading)
export const delCompany = (qualiId: number) => post(at`/mall/user/del/company/${qualiId}`, undefined, loading)
/**
 * `role` comes before `memberId`, as in `brandsVerifyGroup`, while `myCompanys` takes `memberId`
 * first and `role` last.
 */
export const companyVerifyGroup = (role?: RoleName, memberId?: number) =>
  get<SelectOption<number>[]>('/mall/user/company/verify/group', { role, memberId })

/** Return reasons and promises, of which an editor asks for the one `id`. */
export const myDict = (
  type: DictType,
  pageNum: number,
  id?: number,
  memberId?: number,
  available?: number,
  keywords?: string,
  paramUrl?: string,
  checkType?: string,
  checked?: number | string | boolean,
  checkTypeId?: number,
  role?: RoleName,
) =>
  get<PageResult<DictEntry>>(
    '/mall/user/my/dict',
    {
      type: always(type),
      pageNum: always(pageNum),
      id,
      memberId,
      available,
      keywords,
      checkType,
      checkFlag: checkFlag(checked),
      checkTypeId,
      role,
    },
    { paramUrl },
  )
export const addDict = (entry: DictForm) => post('/mall/user/add/dict', entry, loading)
/**
 * Both values are path segments and nothing is sent as a body: entry 12 with `available` 0
 * addresses `/mall/user/update/dict/12/0`. The order inside the template therefore matters as much
 * as the values.
 */
export const updateDict = (dictId: number, available: 0 | 1) =>
  post(at`/mall/user/update/dict/${dictId}/${available}`, undefined, loading)
/**
 * Typed by `DictType`, the same type that `myDict` requires as its first argument and
 * `promiseVerifyGroup` accepts as its second.
 */
export const getPromiseTypes = () => get<SelectOption<DictType>[]>('/mall/user/promise/type/select')
export const promiseVerifyGroup = (role?: RoleName, type?: DictType) =>
  get<SelectOption<number>[]>('/mall/user/promise/verify/group', { role, type })

/**
 * The path names no record, so `decision` itself has to say what is being decided.
 */
export const userAudit = (decision: AuditDecision) => post('/mall/user/audit', decision, { ...loading, ...toasting })
/**
 * The page comes as one object, unlike the positional page arguments of the other lists here. Its
 * `pageNum` is required and `pageSize` may be left out; the two strings after it stay positional.
 */
export const getMyAudit = (
  { pageNum, pageSize }: { pageNum: number; pageSize?: number },
  paramUrl?: string,
  keywords?: string,
) => get<PageResult<AuditItem>>('/mall/user/my/audit', { pageNum: always(pageNum), pageSize, keywords }, { paramUrl })
export const getAuditStatus = () => get<SelectOption<AuditType>[]>('/mall/user/audit/select')

/**
 * `paramUrl` stands before `keywords` here, but after it in `getBrands`. Both are optional
 * strings, so an order copied from there compiles and sends the search text as `paramUrl`.
 */
export const myUsers = (pageNum: number, pageSize?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<ManagedUser>>('/mall/user/my/users', { pageNum: always(pageNum), pageSize, keywords }, { paramUrl })
export const adminTypeSelect = () => get<SelectOption<RoleName>[]>('/mall/user/admin/type/select')
