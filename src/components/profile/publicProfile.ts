import { computed } from 'vue'
import { getUserBasicInfo } from '../../api/onboarding'
import { extendInfo, userSocial } from '../../api/profile'
import { payload } from '../../core/outcome'
import { useRecord } from '../../core/record'
import { Refusal } from '../../core/request'
import { toast } from '../../platform/prompts'
import { useUserStore } from '../../store/user'
import type { FollowCounts } from '../../types/follow'
import type { BasicInfo } from '../../types/onboarding'
import type { ExtendInfo } from '../../types/profile'
import { UserType } from '../../types/user'

type PublicProfile = BasicInfo & Partial<FollowCounts & ExtendInfo>

/**
 * Somebody as everybody sees him: who an id stands for in a role, his figures, whether the user follows him, and whether it
 * is the user himself. The figures are asked by his `memberId`, at once where the page knows it.
 */
export function usePublicProfile(id: number, userType: UserType, memberId?: number) {
  const user = useUserStore()
  const isMember = userType === UserType.member
  const figuresOf = (member: number) =>
    Promise.all([payload(userSocial(member)), payload(extendInfo(userType, member))])
  const { record, failed, refusal, reload } = useRecord<PublicProfile>(async () => {
    const figures = memberId && figuresOf(memberId)
    const basics = await getUserBasicInfo(userType, isMember ? id : undefined, isMember ? undefined : id)
    if (basics instanceof Refusal) return basics
    const [counts, more] = await (figures || figuresOf(basics.memberId))
    return { ...counts, ...more, ...basics }
  })
  return {
    profile: record,
    failed,
    refusal,
    reload,
    isOwn: computed(() => record.value?.memberId === user.userInfo.memberId),
    followed: (on: unknown) => toast(on ? '关注成功' : '取消成功', 800),
  }
}
