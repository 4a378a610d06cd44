import { useScrolled } from '../../core/page'

/** The frame of a page that opens with `<state-head>`: once that is scrolled away, the bar says how the record stands. */
export function useStateBand() {
  const scrolled = useScrolled(30)
  return (state: string, tint: string) => ({
    navTitle: scrolled.value ? state : '',
    navBgColor: scrolled.value ? tint : '',
    backgroundColorLayout: `linear-gradient(${tint} calc(var(--nav-bottom) + 190rpx), var(--page) 0)`,
  })
}
