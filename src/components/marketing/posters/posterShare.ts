/*
 * Builds a component that renders `SharePoster` with settings fixed in advance and passes
 * `showPic` on to it.
 */
import { h, ref, type ComponentPublicInstance, type SetupContext } from 'vue'
import type { PosterInfo } from './layouts'
import SharePoster from './share-poster.vue'

type Own = Pick<InstanceType<typeof SharePoster>['$props'], 'layout' | 'kind' | 'list' | 'shareColor'>

interface Props {
  infoObj?: PosterInfo
  size?: number
  isShowShare?: boolean
  shareColor?: string
  onShareWxxcx?: () => void
}

/** A component that shares one kind of poster. */
export const posterShare = (own: Own) =>
  ({
    // No props are declared, so Vue hands a parent's attributes on to `SharePoster`, where they
    // win over `own`.
    setup(_: unknown, { expose }: SetupContext) {
      const poster = ref<InstanceType<typeof SharePoster>>()
      // Throws before mounting, while `poster` is still empty.
      expose({ showPic: () => poster.value!.showPic() })
      return () => h(SharePoster, { ...own, ref: poster })
    },
  }) as unknown as new () => ComponentPublicInstance<Props> & { showPic(): void }
