/** What sellers show beside their goods: adverts, albums and live rooms. */
import { always, at, get, loading, post, put, toasting } from '../core/operation'
import type { Advert, Album, LiveAccount } from '../types/broadcasts'
import type { SelectOption } from '../types/options'
import type { PageResult } from '../types/request'
import type { RoleName } from '../types/user'

const busy = { ...loading, ...toasting }

/** The user's adverts, or the one of the id. */
export const getAds = (pageNum: number, adId?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<Advert>>('/mall/user/ads', { pageNum: always(pageNum), adId, keywords }, { paramUrl })
export const addAds = (form: Advert) => post('/mall/user/add/ad', form, busy)
export const upDownAd = (adId: number, status: 0 | 1) => put(at`/mall/user/ad/${adId}/status/${status}`)
export const delAd = (adId: number) => put(at`/mall/user/del/ad/${adId}`)

/** The user's albums, or the one of the id. */
export const getAlbums = (pageNum: number, subjectId?: number, paramUrl?: string, keywords?: string) =>
  get<PageResult<Album>>('/mall/user/subjects', { pageNum: always(pageNum), subjectId, keywords }, { paramUrl })
export const addAlbums = (form: Album) => post('/mall/user/add/subject', form, busy)
export const delAlbum = (subjectId: number) => put(at`/mall/user/del/subject/${subjectId}`)

export const liveBroadcastLabel = () => get<SelectOption<number>[]>('/mall/live/subject')
export const livePlatform = () => get<SelectOption<number>[]>('/mall/live/platform')
/** The user's live accounts in a role, or the one of the id. */
export const myLive = (pageNum: number, id?: number, role?: RoleName) =>
  get<PageResult<LiveAccount>>('/mall/user/my/live', { pageNum: always(pageNum), id, role })
export const addLive = (form: LiveAccount) => post('/mall/user/add/live', form, loading)
/** `room` is the link of the running live. */
export const openLive = (form: { id: number; room: string }) => post('/mall/user/open/live', form, loading)
export const closeLive = (form: { id: number }) => post('/mall/user/close/live', form, loading)
export const delLive = (liveId: number) => post(at`/mall/user/del/live/${liveId}`, undefined, loading)
/** Everybody's live rooms; `subjectIds` is one subject's value. */
export const bossOnline = (pageNum: number, subjectIds?: number, keywords?: string) =>
  get<PageResult<LiveAccount>>('/mall/boss/online', { pageNum: always(pageNum), subjectIds, keywords })
