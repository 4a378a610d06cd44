/** The types of services, local information and activities, as trees. */
import type { ServeType, ServeTypeDict } from '../../src/types/services'
import { pictureOf } from './pictureSamples'
import { catalogue } from './serviceTableSamples'

/** The kinds of service that are a bed or a room. */
export const roomKinds = Object.values(catalogue).flatMap(kinds =>
  kinds.flatMap(kind => (kind.hasRooms ? kind.name : [])),
)

/** The groups for which needs can be published. */
const dispatched = ['家政', '居家服务']

/** Types whose ids other screens know: the searches start with 26, carrying goods is 44, recommending goods 56. */
const knownIds: Record<string, number> = { '看护/保洁清洗': 26, 物流寄件: 44, 好物推荐: 56 }

/** Kinds of local information. */
const localTypes =
  '好物推荐 房屋租售 招聘求职 二手闲置 拼车出行 寻人寻物 宠物领养 同城活动 便民信息 转让合作 技能交换 邻里互助'
/** Nobody but the platform writes here, hence no form. */
const announcements = '平台公告'
const enrolTypes = '亲子活动 户外徒步 运动比赛 技能培训 公益志愿 相亲交友'

/** Each kind has a form of its own, known by the kind's id. */
const formOf = (type: Pick<ServeType, 'id'>) => `form-${type.id}`

/** The trees by the code that asks for them; the empty one holds what the searches offer. */
export type ServeTypes = Record<ServeTypeDict | '', ServeType[]>

export function createServeTypes(): ServeTypes {
  let last = 100
  const kind = (serveTypeName: string): ServeType => {
    const id = knownIds[serveTypeName] ?? ++last
    return { id, serveTypeName, icon: pictureOf(serveTypeName), templateId: formOf({ id }) }
  }
  const group = (serveTypeName: string, childs: ServeType[]): ServeType => ({ id: ++last, serveTypeName, childs })
  const services = Object.entries(catalogue).map(([name, kinds]) =>
    group(
      name,
      kinds.map(({ name }) => kind(name)),
    ),
  )
  return {
    '': services,
    REGISTER: services,
    DISPATCH: services.filter(type => dispatched.includes(type.serveTypeName)),
    LOCAL: [group('本地资讯', [...localTypes.split(' ').map(kind), { ...kind(announcements), templateId: '' }])],
    ENROLL: [group('活动', enrolTypes.split(' ').map(kind))],
  }
}
