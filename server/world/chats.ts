/** Conversations between members. Each takes part under an id: its own, or that of one of its roles. */
import type { Consultation } from '../../src/types/messages'
import { now } from '../clock'
import { Refused, found } from '../refused'
import type { World } from './parts'
import type { Member } from './people'

interface Message {
  id: number
  fromId: number
  toId: number
  content: string
  time: Date
  read: boolean
  /** What it asks about. */
  about?: Topic
}
/** Something that has been published, and of which kind it is. */
export type Topic = Pick<Consultation, 'messageType'> & { id: number }

export function createChats({ ids, people }: World) {
  /** Oldest first. */
  const messages: Message[] = []
  const isBetween = (one: number, other: number) => (message: Message) =>
    (message.fromId === one && message.toId === other) || (message.fromId === other && message.toId === one)

  return {
    send(fromId: number, toId: number, content: string, about?: Topic) {
      const message: Message = { id: ids.next(), fromId, toId, content, time: now(), read: false, about }
      messages.push(message)
      return message
    },
    /** Whether one member has sent this to the other, under whichever of their ids. */
    hasSent: (from: Member, to: Member, content: string) =>
      messages.some(
        message =>
          message.content === content &&
          people.byRoleId(message.fromId) === from &&
          people.byRoleId(message.toId) === to,
      ),
    /** Newest first. */
    between: (one: number, other: number) => messages.filter(isBetween(one, other)).reverse(),
    markRead(readerId: number, otherId: number) {
      for (const message of messages) if (message.toId === readerId && message.fromId === otherId) message.read = true
    },
    unread: (ids: number[]) => messages.filter(message => !message.read && ids.includes(message.toId)).length,
    /** The last message of each conversation held under one of the ids, newest first. */
    latest(ids: number[]) {
      const conversations = new Map<string, { ownId: number; otherId: number; last: Message; unread: number }>()
      for (const message of messages) {
        for (const ownId of ids.filter(id => id === message.fromId || id === message.toId)) {
          const otherId = ownId === message.fromId ? message.toId : message.fromId
          const key = `${ownId}:${otherId}`
          const unread = (conversations.get(key)?.unread ?? 0) + (message.toId === ownId && !message.read ? 1 : 0)
          // Set anew, so that the conversation moves to the end.
          conversations.delete(key)
          conversations.set(key, { ownId, otherId, last: message, unread })
        }
      }
      return [...conversations.values()].reverse()
    },
    /** A message is removed by who sent it. */
    remove(id: number, ownIds: number[]) {
      const place = messages.findIndex(message => message.id === id)
      const { fromId } = found(messages[place], '消息')
      if (!ownIds.includes(fromId)) throw new Refused('没有权限')
      messages.splice(place, 1)
    },
  }
}
export type Chats = ReturnType<typeof createChats>
