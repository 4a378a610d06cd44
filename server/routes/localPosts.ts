/*
 * Lists local service posts, shows and removes them, and sets or clears a member's favourite on
 * them. Both lists choose their posts first and share the keyword search, paging and rendering.
 * Both favourite routes share one function that changes the post's favourites and the owner's
 * notice together.
 */
import type { Call, Routes } from '../kit'
import { matches } from '../search'
import type { LocalPost } from '../world/localPosts'
import { asPerson } from '../world/roles'

function page(call: Call, posts: LocalPost[]) {
  return call.pageOf(
    posts.filter(post => matches(call.text('keywords'), String(post.answers.form.serviceName))),
    post => call.world.localPosts.view(post, call.member),
  )
}

/**
 * The favourites are keyed by member id, so marking twice leaves one entry. The notice carries the
 * same actor and post either way, which ties the unmarking to the earlier marking.
 */
function mark(call: Call, isMarked: boolean) {
  const { localPosts, notices } = call.world
  const post = localPosts.byId(call.id())
  if (isMarked) post.favourites.add(call.me.id)
  else post.favourites.delete(call.me.id)
  const { serviceName: name, pic: photo } = localPosts.view(post)
  const about = { memberId: post.member.id, actorId: call.me.id, thingId: post.id, photo, name }
  notices[isMarked ? 'mark' : 'unmark']({ type: 'FAVORITE', ...about })
  return 1
}

export const localPostRoutes: Routes = {
  'GET /mall/service/local/list': call => {
    const [serveTypeId, memberId] = [call.number('serveTypeId'), call.number('memberId')]
    // A filter that is missing or 0 lets each post through.
    const posts = call.world.localPosts
      .all()
      .filter(post => (!serveTypeId || post.kind.id === serveTypeId) && (!memberId || post.member.id === memberId))
    return page(call, posts)
  },
  'GET /mall/service/local/pub/list': call => {
    const { me } = call
    // With a role given, posts of members whom the caller oversees join his own.
    const isDesk = call.text('role') !== ''
    return page(
      call,
      call.world.localPosts
        .all()
        .filter(post => post.member === me || (isDesk && call.oversees(asPerson(post.member.id)))),
    )
  },
  'GET /mall/service/local/detail/:id': call => {
    const post = call.world.localPosts.byId(call.id())
    // Each reading counts, the owner's own included.
    post.views++
    return call.world.localPosts.view(post, call.member)
  },
  'PUT /mall/service/local/del/:id': call => {
    call.world.localPosts.remove(call.me, call.id())
    return 1
  },
  'POST /mall/service/favorite/local/:id': call => mark(call, true),
  'POST /mall/service/cancel/favorite/local/:id': call => mark(call, false),
}
