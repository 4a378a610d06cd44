/** What role holders put up beside articles: adverts, and accounts on outside platforms from which they stream. */
import { AdType, type Advert, type LiveAccount } from '../../src/types/broadcasts'
import type { SelectOption } from '../../src/types/options'
import { Refused, found } from '../refused'
import type { Audited } from './audits'
import type { Member } from './people'
import { createShelf } from './shelves'
import { asPerson } from './roles'
import type { World } from './parts'

/**
 * Holds the member itself instead of an id; `advert` goes by it to decide who may change the
 * record.
 */
export type StoredAdvert = Omit<Advert, 'data'> & { member: Member }
/**
 * What `saveLive` puts together itself. The fields of `Audited` are left out here and joined again
 * in `StoredLive`.
 */
type LiveData = Omit<LiveAccount, 'subjectIdsCh' | keyof Audited>
export type StoredLive = Audited & LiveData

/**
 * Values count from 1 in the order of the names, so 购物直播 is 2 and stands at index 1. Records store
 * these values: add new names at the end, or the stored numbers come to mean something else.
 */
const options = (names: string): SelectOption<number>[] =>
  names.split(' ').map((name, index) => ({ name, value: index + 1 }))
export const livePlatforms = options('短视频直播 购物直播 社群直播')
export const liveSubjects = options('生鲜果蔬 家居百货 服饰穿搭 美食探店 手艺工匠 亲子教育')

/**
 * Adverts lie in a plain list with their own permission check in `advert`; live accounts go
 * through a shelf, which is given the same `mayChange`.
 */
export function createBroadcasts({ ids, desks, notices, oversight: { mayChange } }: World) {
  const adverts: StoredAdvert[] = []
  const lives = createShelf<LiveData>(ids, desks, notices, {
    type: 'MEMBER_LIVE',
    name: '直播账号',
    notice: 'MEMBER_LIVE',
    role: () => 'member',
    mayChange,
    url: ({ id }) => `/packages/me/addLiveBroadcast/addLiveBroadcast?id=${id}`,
    title: ({ name }) => name,
    // Optional fields default to empty text, so every row has a value. A platform number is turned
    // back into its name by subtracting one: 3 reads index 2, 社群直播, and an unknown number gives an
    // empty name.
    values: ({ name, platformId, profile = '', description = '', pic = '' }) => [
      { key: '昵称', value: name },
      { key: '直播平台', value: livePlatforms[platformId - 1]?.name ?? '' },
      { key: '分享链接', value: profile },
      { key: '简介', value: description },
      { key: '图片', value: pic },
    ],
  })
  /** The record, for its owner or an administrator who looks after him. */
  function advert(member: Member, id: number) {
    // The record has to be found first, since the permission check asks about its member.
    const record = found(adverts.find(({ adId }) => adId === id))
    if (!mayChange(member, asPerson(record.member.id))) throw new Refused('没有权限')
    return record
  }

  return {
    adverts,
    lives,
    advert,
    // A form with an `adId` changes that advert, and one without adds a new one at the front with
    // status 1. On a change the owner and status stay as they were, but `relId` and `adType` are
    // overwritten even when the form lacks them.
    saveAdvert(member: Member, form: Advert) {
      if (!form.name || !form.pic) throw new Refused('请填写广告名称并上传图片')
      const { name, relId } = form
      const [pic, url] = [String(form.pic), String(form.url ?? '')]
      // A number that is no key of `AdType` is dropped instead of refused; a missing type becomes
      // NaN and ends as undefined too.
      const adType = Number(form.adType) in AdType ? Number(form.adType) : undefined
      const changed = { name: String(name).slice(0, 10), pic, url, relId, adType }
      // `advert` throws before `Object.assign` runs, so a refused change leaves the record
      // untouched.
      if (Number(form.adId)) Object.assign(advert(member, Number(form.adId)), changed)
      else adverts.unshift({ adId: ids.next(), member, status: 1, ...changed })
    },
    saveLive(member: Member, form: LiveAccount) {
      if (!form.name || !form.profile) throw new Refused('请填写昵称和分享链接')
      const old = Number(form.id) ? lives.own(member, Number(form.id)) : undefined
      // The old record is spread first, so that the form's fields win while `online` and `url`
      // keep their stored values; a form cannot set those two. Without a usable platform number
      // the first platform is taken.
      const data = {
        ...(old ?? { online: false, url: '' }),
        name: String(form.name).slice(0, 10),
        pic: String(form.pic ?? ''),
        profile: String(form.profile).slice(0, 500),
        description: String(form.description ?? '').slice(0, 500),
        platformId: Number(form.platformId) || 1,
        subjectIds: Number(form.subjectIds) || undefined,
      }
      lives.save(member, data, old?.id)
    },
    // `advert` either returns a record from this list or throws, so `indexOf` cannot give -1, with
    // which `splice` would take away the last advert.
    removeAdvert: (member: Member, id: number) => void adverts.splice(adverts.indexOf(advert(member, id)), 1),
  }
}
export type Broadcasts = ReturnType<typeof createBroadcasts>
