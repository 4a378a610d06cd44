import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Icons from 'unplugin-icons/vite'
import Components from 'unplugin-vue-components/vite'
import { defineConfig, type Plugin, type Rolldown } from 'vite'
import { layoutUnits } from './src/utils/css.ts'

const inProject = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const pdfjs = inProject('node_modules/pdfjs-dist')

/** Sizes in rpx become sizes that browsers read. */
const rpx = {
  postcssPlugin: 'rpx',
  Declaration(declaration: { value: string }) {
    if (declaration.value.includes('rpx')) declaration.value = layoutUnits(declaration.value)
  },
}

/** The control kit's icon font travels as a file: inside the style sheet it would hold up the first page. */
const iconFont: Plugin = {
  name: 'icon-font',
  apply: 'build',
  generateBundle(_, bundle) {
    for (const file of Object.values(bundle)) {
      if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
      file.source = String(file.source).replace(/url\(["']?data:font\/woff2[^,]*,([\w+/=]+)["']?\)/, (_, font) => {
        const fileName = 'assets/icons.woff2'
        this.emitFile({ type: 'asset', fileName, source: Buffer.from(font, 'base64') })
        return `url(/${fileName})`
      })
    }
  },
}

/**
 * What documents need beside the code that draws them: character tables, without which Chinese text stays blank, fonts
 * and decoders for scans. Each is fetched when a document asks for it.
 */
const documentData: Plugin = {
  name: 'document-data',
  generateBundle() {
    for (const folder of ['cmaps', 'standard_fonts', 'wasm'])
      for (const name of readdirSync(join(pdfjs, folder)))
        this.emitFile({
          type: 'asset',
          fileName: `pdf/${folder}/${name}`,
          source: readFileSync(join(pdfjs, folder, name)),
        })
  },
  configureServer: ({ middlewares }) =>
    void middlewares.use('/pdf', (request, response, next) => {
      const [, folder, name] = /^\/(\w+)\/([\w.-]+)$/.exec(request.url ?? '') ?? []
      if (folder && readdirSync(join(pdfjs, folder)).includes(name))
        response.end(readFileSync(join(pdfjs, folder, name)))
      else next()
    }),
}

/** With live reload the local server answers inside the development server. */
const localServer: Plugin = {
  name: 'local-server',
  async configureServer({ middlewares, ssrLoadModule }) {
    const { createListener } = await ssrLoadModule(inProject('server/listener.ts'))
    const listener = createListener()
    middlewares.use((request, response, next) =>
      /^\/(mall|pictures|pages|documents|geocode|authorize|agreements)\b/.test(request.url ?? '')
        ? void listener(request, response)
        : next(),
    )
  },
}

const packageOf = (id: string) => /node_modules\/(@[^/]+\/[^/]+|[^/]+)/.exec(id)?.[1]
const startPackages = new Set<string | undefined>()
/** How large a module is if the start doesn't bring its package, and what it imports. The bundler is slow to tell. */
const modules = new Map<string, { foreign: number; imports: readonly string[] }>()

function moduleOf(id: string, graph: Pick<Rolldown.PluginContext, 'getModuleInfo'>) {
  const known = modules.get(id)
  if (known) return known
  const name = packageOf(id)
  const isForeign = !!name && !startPackages.has(name)
  const info = !name || isForeign ? graph.getModuleInfo(id) : undefined
  const found = { foreign: isForeign ? (info?.code?.length ?? 0) : 0, imports: info?.importedIds.slice() ?? [] }
  modules.set(id, found)
  return found
}

/**
 * Whether a module can be fetched with others, or only with much that the start does not bring, such as a package for
 * charts. Small packages come with whatever needs them.
 */
function isLight(id: string, graph: Pick<Rolldown.PluginContext, 'getModuleInfo'>) {
  const needed = new Set([id])
  let size = 0
  for (const one of needed) {
    const { foreign, imports } = moduleOf(one, graph)
    size += foreign
    imports.forEach(next => needed.add(next))
  }
  return !moduleOf(id, graph).foreign && size < 60_000
}

/**
 * What the browser fetches in one file. Each further one is felt on a phone's line, so there is one for the start, one
 * for what pages share, and one for the pages of each area. Large packages, and what draws with them, stay apart:
 * only the pages that use them wait for them.
 */
const filesByUse: Rolldown.CodeSplittingGroup[] = [
  {
    debugName: 'start',
    tags: ['$initial'],
    name(id) {
      startPackages.add(packageOf(id))
      return 'start'
    },
  },
  { debugName: 'shared', minShareCount: 2, name: (id, graph) => (isLight(id, graph) ? 'shared' : null) },
  {
    debugName: 'areas',
    test: /\/src\/packages\//,
    name: (id, graph) => (isLight(id, graph) ? /packages\/(\w+)/.exec(id)![1] : null),
  },
]

export default defineConfig({
  plugins: [
    // Pictures are named by their path under public/ and stay there.
    vue({ template: { transformAssetUrls: false } }),
    Components({
      resolvers: [VantResolver()],
      dirs: [inProject('src/kit'), inProject('src/components')],
      dts: false,
    }),
    // `import Trash from '~icons/ph/trash'`: for what the control kit has no icon.
    Icons({ compiler: 'vue3', scale: 1 }),
    iconFont,
    documentData,
    localServer,
  ],
  css: { postcss: { plugins: [rpx] } },
  build: {
    // What the README asks of phones.
    target: ['es2022', 'safari15.4'],
    chunkSizeWarningLimit: 900,
    rolldownOptions: { output: { codeSplitting: { groups: filesByUse } } },
  },
  // Not the copies of the built app in the projects for phones.
  optimizeDeps: { entries: 'index.html' },
  server: { port: Number(process.env.PORT) || 5180 },
})
