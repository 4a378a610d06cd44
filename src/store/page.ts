import { defineStore } from 'pinia'

/** The loading mask: one flag, which the first call that ends takes down for all. */
export const usePageStore = defineStore('page', {
  state: () => ({ loading: false }),
  actions: {
    SET_LOADING(loading: boolean) {
      this.loading = loading
    },
  },
})

export const setLoading = (loading: boolean) => usePageStore().SET_LOADING(loading)
