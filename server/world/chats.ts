/** Conversations between members. Each takes part under an id: its own, or that of one of its roles. */
import { Refused, found } from '../kit'
import { seeded } from '../random'
import type { Ids } from '../world'
import type { People } from './people'
import { idInRole, mainRole } from './roles'

interface Message {
  id: number
  fromId: number
  toId: number
  content: string
  time: Date
  read: boolean
}

const openings = [
  '您好，请问这款还有货吗？',
  '师傅，明天上午可以上门吗？',
  '已经收到货了，很满意，谢谢！',
  '请问可以开发票吗？',
  '<enjoy>ok</enjoy>',
  '店里周末营业到几点？',
  '能不能便宜一点？我要三件。',
  '地址写错了，麻烦帮我改一下。',
]
const answers = [
  '您好，有货的，今天下单明天就能送到。',
  '可以的，我九点到，请保持电话畅通。',
  '不客气，欢迎下次再来！',
  '可以，下单时填写发票抬头就行。',
  '<enjoy>weixiao</enjoy>',
  '周末营业到晚上九点半。',
  '三件给您包邮，再送一份小礼品。',
  '好的，已经帮您改好了。',
]

export function createChats(ids: Ids, people: People) {
  /** Oldest first. */
  const messages: Message[] = []
  const isBetween = (one: number, other: number) => (message: Message) =>
    (message.fromId === one && message.toId === other) || (message.fromId === other && message.toId === one)

  const random = seeded(31)
  const [accounts, others] = [people.members.slice(0, 11), people.members.slice(11)]
  const hours = 3600_000
  for (const account of accounts) {
    others.slice(0, 24).forEach((other, place) => {
      const [mine, theirs] = [account.id, idInRole(other, mainRole(other))]
      // The first conversation is long enough to be read page by page.
      const length = place === 0 ? 26 : random.between(1, 4)
      for (let index = 0; index < length; index++) {
        const isMine = index % 2 === 1
        messages.push({
          id: ids.next(),
          fromId: isMine ? mine : theirs,
          toId: isMine ? theirs : mine,
          content: (isMine ? answers : openings)[(place + (index >> 1)) % openings.length],
          time: new Date(Date.now() - (place * 5 + 1) * hours - (length - index) * 60_000),
          read: isMine || index < length - 1 || place > 4,
        })
      }
    })
  }
  messages.sort((one, other) => +one.time - +other.time)

  return {
    send(fromId: number, toId: number, content: string) {
      const message: Message = { id: ids.next(), fromId, toId, content, time: new Date(), read: false }
      messages.push(message)
      return message
    },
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
    /** Only who takes part can remove a message. */
    remove(id: number, ownIds: number[]) {
      const place = messages.findIndex(message => message.id === id)
      const { fromId, toId } = found(messages[place], '消息')
      if (!ownIds.includes(fromId) && !ownIds.includes(toId)) throw new Refused('没有权限')
      messages.splice(place, 1)
    },
  }
}
export type Chats = ReturnType<typeof createChats>
