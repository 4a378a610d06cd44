import { route } from '../core/navigation'
import { login, useUserStore } from './user'

/**
 * Opens the talk with somebody. The user speaks as himself, or under the given id where it is that of one of his roles. A
 * visitor logs in first; without an `otherId` nothing happens.
 */
export function openChat(otherId: number | undefined, ownId?: number) {
  if (!login()) return route({ url: '/pages/login/login' })
  if (!otherId) return
  const { memberId, icon, roleIds } = useUserStore().userInfo
  const own =
    ownId && Object.values(roleIds ?? {}).includes(ownId)
      ? { receiverId: ownId }
      : { receiverId: memberId, receiverPhoto: icon }
  return route({ url: '/packages/message/chatMessage/chatMessage', params: { senderId: otherId, ...own } })
}
