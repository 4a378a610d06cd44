/** Faults of this app that neither the type check nor the build can see. */
import { basename, dirname, resolve, sep } from 'node:path'
import { compileScript, parse } from 'vue/compiler-sfc'

const camel = name => name.replace(/-(\w)/g, (_, letter) => letter.toUpperCase())

const componentTag = 1
const elementsOf = node => (node?.children ?? []).flatMap(child => [child, ...elementsOf(child)])
const isComponentImport = ({ source }) => /\.vue$|^~icons\//.test(source)

/** `const upload = ref()` takes the place of `<upload>`: nothing is drawn there, or an endless loop. */
const noShadowedComponent = {
  create: context => ({
    Program() {
      if (!context.filename.endsWith('.vue')) return
      const { descriptor } = parse(context.sourceCode.text, { filename: context.filename })
      if (!descriptor.scriptSetup) return
      const { bindings, imports } = compileScript(descriptor, { id: context.filename })
      for (const { tag, tagType, loc } of elementsOf(descriptor.template?.ast)) {
        const name = camel(tag ?? '')
        if (tagType !== componentTag || /^[A-Z]/.test(name) || !Object.hasOwn(bindings, name)) continue
        if (imports[name] && isComponentImport(imports[name])) continue
        const { line, column } = loc.start
        context.report({ loc: { line, column: column - 1 }, message: `变量 ${name} 会取代组件 <${tag}>，请改名` })
      }
    },
  }),
}

/** What two screens need is a shared piece; a screen takes its own pieces from beside it. */
const noForeignScreen = {
  create: context => ({
    ImportDeclaration(node) {
      const source = node.source.value
      if (!source.startsWith('.')) return
      const folder = dirname(context.filename)
      const target = resolve(folder, source)
      const isScreen = /[\\/]src[\\/](pages|packages)[\\/]/.test(target)
      const isPiece = target.startsWith(folder + sep) && !/^\w+\.vue$/.test(basename(target))
      if (isScreen && !isPiece) context.report({ node, message: '屏幕之间不能互相引用，共用的部分放进 src/components' })
    },
  }),
}

export default { rules: { 'no-shadowed-component': noShadowedComponent, 'no-foreign-screen': noForeignScreen } }
