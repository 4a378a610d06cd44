import { defineStore } from 'pinia'

/** The loading mask: one flag, lowered by the first who is done. */
export const usePageStore = defineStore('page', {
  state: () => ({ loading: false }),
  actions: {
    SET_LOADING(loading: boolean) {
      this.loading = loading
    },
  },
})

export const setLoading = (loading: boolean) => usePageStore().SET_LOADING(loading)
