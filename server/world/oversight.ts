/** Who looks after whom: the platform's administrators after everybody, those of a region after the members of its base. */
import type { World } from './parts'
import type { Member } from './people'
import { isAdministrator, isForPlatform, type Owned } from './roles'

// The papers that members change here say themselves to which base each belongs: they are read when somebody asks.
export function createOversight(world: World) {
  const { people } = world
  const baseOf = (memberId: number): string | undefined =>
    world.qualifications.registration(memberId, 'regionAdmin')?.region
  /**
   * Whether the base of a region looks after what belongs to a role: its owner has chosen that base for it. As a person
   * he is looked after wherever he has a role. Administrators belong to no base but their own.
   */
  function isInArea(region: string | undefined, { memberId, role }: Owned): boolean {
    const { registrationsOf, isCurrent } = world.qualifications
    const isHere = registrationsOf(memberId).some(
      record => record.region === region && (role === 'member' || record.role === role) && isCurrent(record),
    )
    return isHere && (!isAdministrator(people.byId(memberId)) || baseOf(memberId) === region)
  }
  /**
   * Whether an administrator looks after this: everything, or what belongs to the base that is his. Other administrators
   * are looked after by the platform alone.
   */
  function oversees(administrator: Member, owned: Owned): boolean {
    if (isForPlatform(administrator)) return true
    if (!administrator.roles.includes('regionAdmin')) return false
    const isOther = owned.memberId !== administrator.id && isAdministrator(people.byId(owned.memberId))
    return !isOther && isInArea(baseOf(administrator.id), owned)
  }

  return {
    isInArea,
    oversees,
    /** Whether a member may change what another owns: it is his own, or he looks after it. */
    mayChange: (member: Member, owned: Owned): boolean => member.id === owned.memberId || oversees(member, owned),
    /**
     * Whether an administrator may decide: he looks after who owns a record or has sold, or is the platform's where
     * nobody has yet. What is his own, or what he has applied for, another one decides on.
     */
    mayJudge: (administrator: Member, owner: Owned | undefined, applicantId?: number): boolean =>
      ![owner?.memberId, applicantId].includes(administrator.id) &&
      (owner ? oversees(administrator, owner) : isForPlatform(administrator)),
  }
}
export type Oversight = ReturnType<typeof createOversight>
