/** What one page of local services has that the others don't; `local-page` draws it. */
import { inject, type InjectionKey } from 'vue'
import type { PageUrl } from '../../../core/pages'
import type { CategoryTile } from '../../../kit/lists/swiper-grid.vue'
import type { ServiceProduct } from '../../../types/services'
import type { ServiceCard } from '../service'

export interface LocalPage {
  /** The picture behind the head; `ground` is what it runs out into. */
  head: number | string
  ground?: string
  /** The bar is written on in white until the page is scrolled; this colour stands there before the picture does. */
  light?: string
  /** What the search boxes show: the same, or one text in the bar and another below it. */
  words?: string | [bar: string, below: string]

  tiles?: CategoryTile[]
  /** They only mark what was tapped and ask again; once scrolled by, they join the tabs as one row. */
  chooser?: true
  grid?: { max?: number; col?: number; height?: number; ground?: string }
  /** Stand between the tiles and the tabs; `above` in one card with the tiles. */
  above?: TilesBlock
  blocks?: Block[]

  tabs?: (string | Tab)[]
  /** Chips come with the first tap on a tab. */
  chipsLater?: true
  /** The same chips under every tab. */
  chips?: string[]

  /** What is asked for at the start, in this order. */
  first: ('list' | 'best')[]
  /** The order of the list; with "chips" the user chooses it. */
  sort?: 'AUTO' | 'chips'
  /** Without a district the page takes the phone's. */
  located?: true
  /** Another district counts from the next search or tab on. */
  waits?: true
  /** The page of an offer is told the category, and has a face for it. */
  named?: true

  /** How an offer looks: in a row, in a row with its SKUs, or in two columns. */
  row?: RowCard
  skus?: SkuCard
  face?: Face | 'plain'
}

/** A tab with chips below it. */
export interface Tab {
  name: string
  chips?: string[]
}

export interface Offer {
  service: ServiceCard
  /** From 0. */
  place: number
}
/** A text or tags, or how they come from the offer beside which they stand. */
type Say<O = Offer, Said extends string | Tag[] = string> = Said | ((offer: O) => Said | undefined)
export const said = <O, Said extends string | Tag[]>(words: Say<O, Said> | undefined, offer: O) =>
  typeof words === 'function' ? words(offer) : words

export interface Price {
  /** Shown for an offer without a SKU, and what stands before it. */
  without: number
  beforeWithout?: string
  before?: string
  unit?: string
  off?: string
  /** At its end, on a round. */
  end?: string
  /** Today's price is this part of an earlier one. */
  part?: number
}

export interface OfferTile {
  /** Of the picture; without a width it is as wide as its place. */
  width?: number
  height?: number
  /** The words stand beside the picture, or over its foot. */
  words?: 'beside' | 'over' | 'none'
  mark?: Say
  /** Grounds of the marks, the last one for all that follow. */
  marks?: string[]
  price?: Price
  note?: Say
  tag?: string
  action?: Say
  /** Of the whole, where the words stand beside the picture in a row that a finger moves. */
  room?: number
}

/** Some of the best offers under a title. */
export interface OffersBlock {
  title: string
  subtitle?: string
  beside?: string
  icon?: number
  /** How long it still stands, as text before the time, and in seconds. */
  ends?: [text: string, seconds: number]
  ground?: string
  /** The picture behind a title at the left. */
  panel?: number
  /** Takes this part of the width. */
  share?: 'half' | 'third'
  /** These alone, side by side, counted from 0; otherwise all of them, in a row that a finger moves. */
  best?: number[]
  /** Side by side they may have their title at the left, the first above the others, or no pictures. */
  form?: 'titleLeft' | 'podium' | 'lines'
  /** The last ones come first. */
  reversed?: true
  /** So many at a time turn by themselves. */
  turns?: { by: number; every: number; up?: true; columns?: number; boxes?: number }
  /** Stays with its title when there are no offers. */
  kept?: true
  /** A picture that stands before the offers and leads to all services of the category. */
  fixed?: { picture: number; note: string }
  tile: OfferTile
}

type Tone = 'blue' | 'green' | 'orange' | 'lime' | 'pink' | 'gold' | 'violet' | 'red'
export interface FixedTile {
  name: string
  says?: string
  pictures?: (number | string)[]
  tone?: Tone
  /** In its corner. */
  mark?: string
  /** A picture behind the whole tile. */
  ground?: number
  /** Leads on in place of the whole tile. */
  button?: string
}
/** Tiles that are always there and lead to all services of the category. */
export interface TilesBlock {
  tiles: FixedTile[]
  columns: number
  /** The first one is as high as two. */
  tall?: true
  /** Each leads to the services of its name, or none leads anywhere. */
  lead?: 'name' | 'nowhere'
  ground?: string
  title?: string
  share?: 'half'
  form?: 'quick'
}

/** Coupons that are kept nowhere: taking one marks it until the page is left. */
export interface CouponsBlock {
  title: string
  beside?: string
  /** Stands below what each is worth. */
  worth?: string
  /** What can be done with one that is free, and with one that was taken. */
  actions?: [take: string, use: string]
  coupons: {
    fee: number
    state: 'open' | 'taken' | 'locked'
    /** What it is for. */
    range: string
    until: string
    shop?: string
  }[]
}
/** Pictures that lead to all services of the category; several turn by themselves. */
interface PicturesBlock {
  pictures: number[]
  height: number
  words?: [line: string, action: string]
  share?: 'half'
}
/** Where an evening can be spent, each with its picture. */
export const evenings = { KTV: 566, 酒吧: 563, 电玩游戏: 564, '密室/沉浸游玩': 565, 新奇体验: 575 }
/** Neighbouring kinds of places: each tap asks for the offers again. */
interface KindsBlock {
  kinds: (keyof typeof evenings)[]
}
export type Block = OffersBlock | TilesBlock | CouponsBlock | PicturesBlock | KindsBlock

/** Texts for services that are given at the customer's, in a shop, and at a place that nobody has told. */
export type ByPlace = [atCustomer: string, inShop: string, unknown?: string]
export type Tag = string | { grey: string }

interface RowCard {
  tags: string[]
  /** Tells where the service is given. */
  places?: true
}
export interface SkuCard {
  person?: ByPlace
  sold?: ByPlace
  /** A line of what people say. */
  says?: ByPlace
  tags?: Say<{ place: number }, Tag[]>
  /** After the number of reviews, where that is told. */
  reviews?: string
  /** Behind the name. */
  places?: ByPlace
  /** Before each SKU: the last one stands for all that follow. */
  badges?: string[]
  /** Before the first SKUs, one each. */
  flags?: string[]
  priceless?: true
  off?: string
  /** It stands before the price. */
  offFirst?: true
  part?: number
  /** At the end of each SKU. */
  end?: string
  /** Where there are more than two SKUs. */
  more?: string
}

/** An offer in one of two columns; texts in pairs are those of the left and the right one. */
export interface Face {
  /** On the foot of the picture. */
  mark?: Say<FaceOffer>
  /** The picture and name of the offer stand there too. */
  shop?: true
  kind?: string
  score?: 'badge' | 'tinted' | 'stars'
  note?: Say<FaceOffer>
  tags?: Say<FaceOffer, Tag[]>
  /** The name of the first SKU. */
  model?: true
  price?: Price | [left: Price, right: Price]
  beside?: [left: string, right: string]
}
interface FaceOffer {
  service: ServiceProduct
  column: number
  place: number
}

export const picture = (number: number | string) => `/static/drawable-xxhdpi/service/${number}.png`

/** The page of a local category, by its name in the page table. */
export const localUrl = <Name extends string>(name: Name) => `/packages/localService/${name}/${name}` as const

/** Each name with the number of its picture, and with its page where it has one of its own; "low" names stand lower. */
export const tiles = (pictures: Record<string, number | [number, PageUrl]>, names?: 'low') =>
  Object.entries(pictures).map(([serveTypeName, value]): CategoryTile => {
    const [number, url] = Array.isArray(value) ? value : [value]
    return { serveTypeName, icon: picture(number), isMarginTop: names !== 'low', url }
  })

/** Opens a list of services: of the type with this name, or of the whole category. */
export const openListKey: InjectionKey<(name?: string) => unknown> = Symbol('open list')
export const useOpenList = () => inject(openListKey)!
