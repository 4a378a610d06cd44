import type { AuditState } from './audit'
import type { KeyValueRow } from './options'
import type { Keyed } from './request'
import type { RoleName } from './user'

/** A node of a service-type tree; the deepest chosen node's `id` is the type's code. */
export interface ServeType {
  id: number
  serveTypeName: string
  childs?: ServeType[]
  /** Ids of the form templates of this type, joined by commas. */
  templateId?: string
  icon?: string
}

/** Which service-type tree is meant; the searches ask for the one without a code. */
export type ServeTypeDict = 'DISPATCH' | 'LOCAL' | 'ENROLL' | 'REGISTER'

/** An entry of a platform dictionary, such as the units or the tags of reviews. */
export interface DictLabel {
  dictCode: string
  dictName: string
}

export enum ServicePlace {
  inShop = 1,
  atCustomer = 2,
}

/** What may be booked of a service product. */
interface ServiceBooking {
  /** Days of the month, joined by commas in the order in which they were chosen. */
  configDates?: string
  /** Times of day, such as "09:00", joined by commas. */
  configTimes?: string
}

export interface ServicePromise {
  name: string
  desc: string
}

export interface ServiceSku {
  skuId: number
  serviceId: number
  /** The model's name; plain text, unlike that of goods. */
  skuData: string
  /** The model's description. */
  spuData: string
  pic: string
  price: number
  unit: string
  unitCh: string
  /** The most that one order may take; 0 without a limit. */
  limitNum: number
  orderCounts?: number
  /** The days on which this bed is somebody's ("2025-05-06"), joined by commas. */
  bookedDates?: string
}

/** A SKU as its editor sends it. */
export interface ServiceSkuForm extends Omit<ServiceSku, 'serviceId' | 'price' | 'orderCounts' | 'bookedDates'> {
  serviceId: number | string
  price: number | string
}

export interface ServiceProduct extends AuditState {
  id: number
  serviceId: number
  serviceName: string
  address: string
  /** Latitude and longitude, joined by a comma. */
  lal: string
  description: string
  /** Addresses of the detail pictures, joined by commas. */
  detailHtml: string
  /** Ids of the chosen promises, joined by commas. */
  serviceIds: string
  /** JSON text of a list of `ServicePromise`. */
  serviceIdsCh: string
  serveTypeId: number
  serveTypeCh: string
  /** Absent where nobody has said it. */
  servicePlace?: ServicePlace
  isBooking: boolean
  booking?: ServiceBooking
  /** The price is quoted for each customer. */
  isTending: boolean
  isEnroll: boolean
  /** 1: several SKUs are ordered together. */
  isCombination: 0 | 1
  /** Ids of the forms to be filled before an order, joined by commas. */
  templateId: string
  pic: string
  /** Addresses of the showcase pictures, joined by commas. */
  albumPics: string
  /** JSON text of the `UploadItem` rows from which the editor starts. */
  albumPicsUpload: string
  detailHtmlUpload: string
  skus: ServiceSku[]
  publishStatus: boolean
  workmanId: number
  memberId: number
  /** Set when the workman also sells goods. */
  sellerId?: number
  isSeller: boolean
  icon: string
  nickname: string
  phone: string
  score: number
  commentCounts: number
  /** How many have bought it; told of some of the best. */
  buyOrder?: number
  /** How many are sold in a month. */
  orderCounts?: number
  /** The distance as text; absent when it is unknown. */
  range?: string
  /** The local shop on whose menu it stands: there alone it is ordered. */
  shopId?: number
  /** The record is tied to the one that a selection list asks about. */
  checked?: boolean
}

/** A service product as its editor sends it; the server adds the rest. */
export interface ServiceProductForm extends Pick<
  ServiceProduct,
  | 'id'
  | 'serviceName'
  | 'address'
  | 'lal'
  | 'description'
  | 'detailHtml'
  | 'serviceIds'
  | 'serveTypeId'
  | 'booking'
  | 'templateId'
  | 'albumPics'
  | 'verifyStatus'
> {
  /** Empty for a new one. */
  serviceId: number | string
  servicePlace: ServicePlace | ''
  isBooking: '1' | '0' | ''
  isTending: '1' | '0' | ''
  isCombination: '1' | '0' | ''
  /** In which of his roles its owner offers a new one. */
  role?: RoleName
}

/** The kinds of certificate with which somebody comes to a physical examination. */
export const certificates = [
  { id: 1, name: '身份证' },
  { id: 2, name: '护照' },
  { id: 3, name: '港澳居民往来内地通行证（回乡证）' },
  { id: 4, name: '台湾居民往来大陆通行证（台胞证）' },
]

/** Who is examined. */
export interface Examination {
  name: string
  phone: string
  /** The id of one of the `certificates`. */
  type: number
  carId: string
  age: number | string
  /** 0 male, 1 female. */
  sex: 0 | 1
  isMatrimony: boolean
  remarks: string
}

/** An order for SKUs of one service product. */
export interface ServiceOrderSubmit extends Keyed {
  serviceId: number | string
  skus: { skuId: number; quantity: number }[]
  /** Where the workman is to come, of the customer's address book; what he told in a form counts before it. */
  addressId?: number
  /** When the customer would like the service; the workman settles the day with him. Left out when empty, as below. */
  bookingTime?: string
  appointment?: Examination
  /** In yuan, as the customer has read it; left out where the workman still has to name his price. */
  payAmount?: number
}

/** One of several services that are ordered together in a local shop. */
export interface LocalOrderLine {
  serviceId: number
  skuId: number
  quantity: number
  note: string
}
export interface LocalOrderSubmit extends Keyed {
  lines: LocalOrderLine[]
  /** The id of one of the customer's addresses, unless he fetches it himself. */
  address: number | '自取'
  couponIds: number[]
  /** What he has read, in yuan; where it comes to something else by now, he is asked to look again. */
  payAmount: number
}

/** Service products that are recommended together. */
export interface ServiceGroup {
  name: string
  services?: ServiceProduct[]
}

/** A post of the local information board. */
export interface LocalInfo {
  serviceId: number
  serviceName: string
  pic: string
  /** Picture addresses, joined by commas. */
  albumPics: string
  description: string
  dataValues: KeyValueRow[]
  /** When it was published, as text. */
  timeCh: string
  viewCounts: number
  favorites: number
  favoriteStatus: boolean
  memberId: number
  icon: string
  nickname: string
  followStatus: boolean
  serveTypeId: number
  /** The names of the type and its parent, joined by "/", parent first. */
  serveTypeCh: string
  templateId: string
}
