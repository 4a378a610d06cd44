/** Adverts, albums and live accounts: what role holders put up beside their articles. */
import { AdType, type Advert, type Album, type LiveAccount } from '../../src/types/broadcasts'
import { administrators } from '../../src/types/user'
import type { Call, Routes } from '../kit'
import { idList } from '../lists'
import { Refused } from '../refused'
import { matches } from '../search'
import { isPassed } from '../world/audits'
import { livePlatforms, liveSubjects, type StoredAdvert, type StoredLive } from '../world/broadcasts'
import { asPerson, isWorking } from '../world/roles'
import { asWritten } from '../world/shelves'

/**
 * Gives back the member who was let through, whom the handlers below use as the owner of what they
 * read or save.
 */
const administrator = (call: Call) => call.need(...administrators)
/**
 * Makes a handler that answers 1 whatever the change returns. A change has to refuse by throwing,
 * and before it returns: a promise would not be awaited here, and the 1 would go out before it
 * settled.
 */
const step = (change: (call: Call) => unknown) => (call: Call) => {
  change(call)
  return 1
}

/**
 * Leaves out the stored member and adds the picture of what the advert points to as data.
 */
function advertView({ world }: Call, { member: _, ...advert }: StoredAdvert): Advert {
  // Functions rather than values, so that only the advert's own kind is searched. The Record type
  // demands an entry for each AdType, a new one included. Of a service's comma-separated pictures
  // the first is taken: 'a.jpg,b.jpg' gives 'a.jpg'.
  const pictures: Record<AdType, (id: number) => string | undefined> = {
    [AdType.product]: id => world.goods.find(id)?.pic,
    [AdType.service]: id => world.services.find(id)?.albumPics.split(',')[0],
    [AdType.article]: id => world.school.articles.find(article => article.id === id)?.pic,
  }
  // Without a type or relId, or when the target is no longer found, data is an empty string and
  // the advert is still listed.
  return { ...advert, data: (advert.adType && advert.relId && pictures[advert.adType](advert.relId)) || '' }
}
const liveView = ({ memberId: _, createTime: __, ...live }: StoredLive): LiveAccount => ({
  ...live,
  subjectIdsCh: liveSubjects.find(({ value }) => value === live.subjectIds)?.name,
})
const livePage = (call: Call, lives: StoredLive[]) => call.pageOf(lives, liveView)

export const broadcastRoutes: Routes = {
  'GET /mall/user/ads': call => {
    const me = administrator(call)
    // The two are tested differently below: status 0 is a real value, which the status route
    // stores, so only undefined means no filter, while an adId of 0 filters nothing.
    const [adId, status] = [call.number('adId'), call.number('status')]
    return call.pageOf(
      call.world.broadcasts.adverts.filter(
        advert =>
          advert.member === me &&
          (!adId || advert.adId === adId) &&
          (status === undefined || advert.status === status) &&
          matches(call.text('keywords'), advert.name),
      ),
      advert => advertView(call, advert),
    )
  },
  'POST /mall/user/add/ad': step(call => call.world.broadcasts.saveAdvert(administrator(call), call.body)),
  'PUT /mall/user/ad/:id/status/:status': step(call => {
    // Whatever the path gives other than '1' is stored as 0.
    call.world.broadcasts.advert(call.me, call.id()).status = call.path.status === '1' ? 1 : 0
  }),
  'PUT /mall/user/del/ad/:id': step(call => call.world.broadcasts.removeAdvert(call.me, call.id())),

  'GET /mall/user/subjects': call => {
    const id = call.number('subjectId')
    // The platform's administrators keep all of them, the others their own.
    const chosen = call.world.mall.albums
      .of(administrator(call))
      .map(asWritten)
      .filter(subject => (!id || subject.id === id) && matches(call.text('keywords'), subject.name))
    return call.pageOf(chosen, ({ id, name, goodsIds, verifyStatus, hasPassed, rejectDescribe }): Album => {
      // Ids and pictures are both joined from this one list, so the picture at a position belongs
      // to the id at the same position.
      const goods = call.world.mall.goodsIn(goodsIds)
      return {
        subjectId: id,
        subjectName: name,
        verifyStatus,
        hasPassed,
        rejectDescribe,
        productIds: goods.map(({ id }) => id).join(),
        pics: goods.map(({ pic }) => pic).join(),
      }
    })
  },
  'POST /mall/user/add/subject': step(call => {
    const me = administrator(call)
    const { subjectId, subjectName, productIds }: Album = call.body
    const { mall } = call.world
    // The ids go through goodsIn before they are counted, so the limits of 1 and 30 apply to the
    // goods it yields and not to the ids that were sent.
    const goodsIds = mall.goodsIn(idList(productIds)).map(({ id }) => id)
    if (!subjectName || !goodsIds.length || goodsIds.length > 30) throw new Refused('请填写名称并选择1至30件商品')
    // A missing, zero or unreadable subjectId means a new album; save then gets undefined as the
    // id.
    const old = Number(subjectId) ? mall.albums.own(me, Number(subjectId)) : undefined
    // The body read here has no tag, so the old one is carried over; otherwise an edit would hand
    // an empty tag to save.
    const album = { name: String(subjectName).slice(0, 10), tag: old?.tag ?? '', goodsIds }
    // One article on sale is enough: an album of 30 passes even if the other 29 are not.
    if (!mall.onSale(album).length) throw new Refused('请选择在售的商品')
    mall.albums.save(me, album, old?.id)
  }),
  'PUT /mall/user/del/subject/:id': step(call => call.world.mall.albums.remove(administrator(call), call.id())),

  'GET /mall/live/subject': () => liveSubjects,
  'GET /mall/live/platform': () => livePlatforms,
  'GET /mall/user/my/live': call => {
    // With an id, call.keeps decides who may see the account, so it need not be the user's own;
    // without one only his own are listed.
    const id = call.number('id')
    return livePage(
      call,
      call.world.broadcasts.lives.records
        .filter(live => (id ? live.id === id && call.keeps(asPerson(live.memberId)) : live.memberId === call.me.id))
        .map(asWritten),
    )
  },
  'GET /mall/boss/online': call => {
    const subject = call.number('subjectIds')
    const { broadcasts, people } = call.world
    // A passed account is shown only while its holder has at least one working role.
    const rooms = broadcasts.lives.records.filter(
      live =>
        isPassed(live) &&
        people.byId(live.memberId).roles.some(isWorking) &&
        (!subject || live.subjectIds === subject) &&
        matches(call.text('keywords'), live.name, live.description),
    )
    // Online rooms come first, as true counts 1 and false 0; the sort is stable, so rooms in the
    // same state keep their order. It works in place, but on the array that filter made, which
    // leaves the stored records as they were.
    return livePage(
      call,
      rooms.sort((one, other) => Number(other.online) - Number(one.online)),
    )
  },
  'POST /mall/user/add/live': step(call => call.world.broadcasts.saveLive(call.me, call.body)),
  'POST /mall/user/open/live': step(({ world, me, body }) => {
    const live = world.broadcasts.lives.own(me, Number(body.id))
    // A missing room turns into the text 'undefined', which the pattern refuses. Nothing is
    // written to the account until the check has passed.
    const url = String(body.room)
    if (!/^https?:\/\//.test(url)) throw new Refused('请输入正确的直播间链接')
    Object.assign(live, { online: true, url })
  }),
  'POST /mall/user/close/live': step(({ world, me, body }) => {
    // The url is cleared too, so opening again has to bring one.
    Object.assign(world.broadcasts.lives.own(me, Number(body.id)), { online: false, url: '' })
  }),
  'POST /mall/user/del/live/:id': step(call => call.world.broadcasts.lives.remove(call.me, call.id())),
}
