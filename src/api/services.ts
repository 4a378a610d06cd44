/** Service products with their SKUs, bookings and forms, and the local information board. */
import { always, at, checkFlag, get, loading, opening, post, put, toasting } from '../core/operation'
import { adapt } from '../core/outcome'
import type { BillOrderId } from '../types/bills'
import type { SearchEntry } from '../types/goods'
import type { KeyValue } from '../types/options'
import type { PageResult } from '../types/request'
import {
  ServicePlace,
  type DictLabel,
  type LocalInfo,
  type LocalOrderSubmit,
  type ServeType,
  type ServeTypeDict,
  type ServiceGroup,
  type ServiceOrderSubmit,
  type ServiceProduct,
  type ServiceProductForm,
  type ServiceSku,
  type ServiceSkuForm,
} from '../types/services'
import type { ShopSaleState } from '../types/shops'
import type { FormSubmission, FormTemplate, TemplateAnswers } from '../types/template'
import type { RoleName, UserType } from '../types/user'

type Region = number | string | null

const places = [ServicePlace.inShop, ServicePlace.atCustomer]
let nameless = 0
/**
 * A service as all pages may rely on it, whatever its record leaves out or tells as text. One without an id gets one of
 * its own, below 0, which opens nothing.
 */
const readService = (service: ServiceProduct): ServiceProduct => ({
  ...service,
  serviceId: Number(service.serviceId) || --nameless,
  skus: service.skus ?? [],
  servicePlace: places.find(place => place === Number(service.servicePlace)),
  range: service.range ?? undefined,
  albumPics: service.albumPics ?? '',
})
const readPage = ({ list, ...page }: PageResult<ServiceProduct>) => ({ ...page, list: list.map(readService) })

/** Services to recommend, or those of the panel "便民服务" (CUSTOM) or "生活服务" (DISPATCH). */
export const serviceRecommendList = (
  pageNum: number,
  region?: Region,
  type?: 'CUSTOM' | 'DISPATCH',
  /** What this shop sells instead, shelf by shelf. */
  shopId?: number,
) =>
  adapt(
    get<PageResult<ServiceGroup>>('/mall/service/recommend', { pageNum: always(pageNum), region, type, shopId }),
    ({ list, ...page }) => ({
      ...page,
      list: list.map(group => ({ ...group, services: group.services?.map(readService) })),
    }),
  )
/** `paramUrl` names the order, such as "sortType=AUTO"; the second argument is not used. */
export const serviceProductList = (
  params: { pageNum: number; serveTypeName?: string; workmanId?: number },
  _?: undefined,
  region?: Region,
  paramUrl?: string,
  keywords?: string,
) =>
  adapt(
    get<PageResult<ServiceProduct>>(
      '/mall/service/list',
      {
        pageNum: always(params.pageNum),
        serveTypeName: params.serveTypeName,
        workmanId: params.workmanId,
        region,
        keywords,
      },
      { paramUrl },
    ),
    readPage,
  )
export const serviceTop = (region?: Region, serveTypeName?: string) =>
  adapt(get<ServiceProduct[]>('/mall/service/top', { ...opening, region, serveTypeName }), list =>
    list.map(readService),
  )
export const serviceHistory = () => get<SearchEntry[]>('/mall/service/search/history')
/** What everybody searches for most. */
export const serviceHistoryTop = () => get<SearchEntry[]>('/mall/service/search/history/top')

/** With a district the answer tells how far away it is. */
export const serviceProductDetail = (serviceId: number, region?: Region) =>
  adapt(get<ServiceProduct>(at`/mall/service/pub/detail/${serviceId}`, { region }), readService)
/** All SKUs, or those whose ids `skuIds` joins with commas; by page when a page is asked for. */
export const getServiceSku = <Page extends number | undefined = undefined>(
  serviceId: number,
  pageNum?: Page,
  skuIds?: string,
  keywords?: string,
) =>
  get<Page extends number ? PageResult<ServiceSku> : ServiceSku[]>(at`/mall/service/${serviceId}/skus`, {
    pageNum,
    skuIds,
    keywords,
  })
/** What a customer has to know before the service, or before that of an order. */
export const serviceDetailAttention = (serviceId?: number, orderId?: number) =>
  get<KeyValue[]>('/mall/service/detail/attention', { ...opening, serviceId, orderId })
/** True while the time is free. */
export const isSelectTime = (params: { bookingTime: string; skuId: number; serviceId: number }) =>
  get<boolean>('/mall/service/booking/check', {
    bookingTime: always(params.bookingTime),
    skuId: always(params.skuId),
    serviceId: always(params.serviceId),
  })
/** Of a workman's service shop, by the workman's id. */
export const serviceShopIssaleable = (adminId?: number) =>
  get<ShopSaleState>('/mall/service/shop/issaleable', { adminId })
/** The customer's answers to the forms of a service, with those of a related order. */
export const getUserTemplateInfo = (serviceId: number, relOrderId?: number) =>
  get<TemplateAnswers[]>('/mall/service/submit/template', { serviceId: always(serviceId), relOrderId })
/** Several ids are joined by commas. */
export const templateInfo = (templateId: string, serviceId?: number | string) =>
  get<FormTemplate[]>(at`/mall/activeform/template/${templateId}`, { serviceId: always(serviceId) })
export const userSubTemplate = (form: FormSubmission) => post('/mall/activeform/submit', form)
export const generateOrder = (form: ServiceOrderSubmit | LocalOrderSubmit) =>
  post<{ billOrderId: BillOrderId }>('/mall/service/generate/order', form, { ...loading, ...toasting })

/** The service products that a role manages. */
export const serviceList = (
  pageNum: number,
  pageSize?: number,
  keywords?: string,
  checkType?: string,
  checkTied?: number | boolean | string,
  checkTypeId?: number,
  paramUrl?: string,
  role?: RoleName,
) =>
  adapt(
    get<PageResult<ServiceProduct>>(
      '/mall/service/pub/list',
      {
        pageNum: always(pageNum),
        pageSize,
        keywords,
        checkType,
        checkFlag: checkFlag(checkTied),
        checkTypeId,
        role,
      },
      { paramUrl },
    ),
    readPage,
  )
export const wokerRelease = (service: ServiceProductForm) => post('/mall/service/publish', service)
export const serviceProductDel = (serviceId: number) => put(at`/mall/service/del/${serviceId}`)
export const serviceProductUpSale = (serviceId: number) => put(at`/mall/service/puton/${serviceId}`)
export const serviceProductDownSale = (serviceId: number) => put(at`/mall/service/putoff/${serviceId}`)
export const serviceSku = (sku: ServiceSkuForm) => post('/mall/service/publish/sku', sku)
export const serviceSkuDel = (form: { serviceId: number; skuId: number }) => post('/mall/service/del/sku', form)
export const unit = () => get<DictLabel[]>('/mall/dict', { query: 'unit' })
/** The tags offered with a review. */
export const dictLabels = (query: 'orderComment' | 'artisanOrderComment') =>
  get<DictLabel[]>('/mall/dict/labels', { query: always(query) })

export const workerServeTypes = (userType: UserType, role = 0, dictCode?: ServeTypeDict) =>
  get<ServeType[]>('/mall/user/serve/types', {
    userType: always(userType),
    role: always(role),
    dictCode: always(dictCode),
  })
/** The service types that the user himself offers. */
export const workerMyServeTypes = (userType: UserType, role = 0) =>
  get<ServeType[]>('/mall/user/my/serve/types', { userType: always(userType), role: always(role) })

export const localServiceList = (
  params: { pageNum: number; serveTypeId?: number; memberId?: number },
  paramUrl?: string,
) =>
  get<PageResult<LocalInfo>>(
    '/mall/service/local/list',
    {
      pageNum: always(params.pageNum),
      serveTypeId: always(params.serveTypeId),
      memberId: always(params.memberId),
    },
    { paramUrl },
  )
/** The posts that the user manages in a role. */
export const editLocalServiceList = (
  params: { pageNum: number; pageSize: number; role?: RoleName },
  keywords?: string,
) =>
  get<PageResult<LocalInfo>>('/mall/service/local/pub/list', {
    pageNum: always(params.pageNum),
    pageSize: always(params.pageSize),
    role: params.role,
    keywords,
  })
export const localServcieDetail = (serviceId: number, role?: RoleName) =>
  get<LocalInfo>(at`/mall/service/local/detail/${serviceId}`, { role })
export const delLocalServiceList = (serviceId: number) => put(at`/mall/service/local/del/${serviceId}`)
export const favoriteLocal = (serviceId: number) => post(at`/mall/service/favorite/local/${serviceId}`)
export const unFavoriteLocal = (serviceId: number) => post(at`/mall/service/cancel/favorite/local/${serviceId}`)
