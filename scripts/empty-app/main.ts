/** The stack with nothing on it but the home's categories: what `home-speed.ts` measures the home against. */
import { createPinia, defineStore } from 'pinia'
import { createApp, h } from 'vue'
import type { ProductCategory } from '../../src/types/goods'

const useCategories = defineStore('categories', {
  state: () => ({ rows: [] as ProductCategory[] }),
  actions: {
    async load() {
      this.rows = (await (await fetch('/mall/categories/0')).json()).data
    },
  },
})

const app = createApp({
  setup() {
    const categories = useCategories()
    void categories.load()
    return () =>
      h(
        'div',
        { class: 'strip' },
        categories.rows.map(({ icon }) => h('img', { src: icon, width: 46 })),
      )
  },
})
app.use(createPinia()).mount('#app')
