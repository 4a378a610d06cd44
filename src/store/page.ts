import { defineStore } from 'pinia'
import type { PageUrl } from '../core/pages'

/** Where a login returns to, and the loading mask: one flag, lowered by the first who is done. */
export const usePageStore = defineStore('page', {
  state: () => ({ currentPage: '/pages/mall/mall' as PageUrl, loading: false }),
  actions: {
    SET_PAGE(page: PageUrl) {
      this.currentPage = page
    },
    SET_LOADING(loading: boolean) {
      this.loading = loading
    },
  },
})

export const setLoading = (loading: boolean) => usePageStore().SET_LOADING(loading)
