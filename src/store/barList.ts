/*
 * Derives the entries of the tab bar from the user store, as a computed list that is built anew
 * when the user's data there changes. Nothing here is set by hand.
 */
import { defineStore } from 'pinia'
import { computed } from 'vue'
import type { PageUrl } from '../core/pages'
import { login, useUserStore } from './user'

export interface TabItem {
  text: string
  pagePath: PageUrl
  iconPath: string
  selectedIconPath: string
  count?: number
}

/**
 * `mall` gives icon_mall.png and, when selected, icon_mall_fill.png; a picture named otherwise is
 * passed as `filled`, like `message_full`.
 */
const tab = (text: string, pagePath: PageUrl, plain: string, filled = `${plain}_fill`): TabItem => ({
  text,
  pagePath,
  iconPath: `/static/drawable-xxhdpi/icon_${plain}.png`,
  selectedIconPath: `/static/drawable-xxhdpi/icon_${filled}.png`,
})

/** The tab bar: the third tab counts unread messages, the last one wears the user's picture. */
export const useBarListStore = defineStore('barList', () => {
  const user = useUserStore()
  const list = computed<TabItem[]>(() => {
    const { icon } = user.userInfo
    // Stays as it is for a visitor or a user without a picture; otherwise the picture replaces
    // both icons, selected or not.
    const me = tab('我的', '/pages/me/me', 'me')
    return [
      tab('商城', '/pages/mall/mall', 'mall'),
      tab('服务', '/pages/service/service', 'service'),
      { ...tab('消息', '/pages/message/message', 'message', 'message_full'), count: user.userCount.messageCounts },
      tab('商学院', '/pages/businessSchoolRule/businessSchoolRule', 'school'),
      login() && icon ? { ...me, iconPath: icon, selectedIconPath: icon } : me,
    ]
  })
  return { list }
})
