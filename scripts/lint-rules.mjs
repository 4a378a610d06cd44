/** Faults of this app that neither the type check nor the build can see. */
import { readdirSync } from 'node:fs'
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
      if (isScreen && !isPiece)
        context.report({ node, message: '屏幕之间不能互相引用，共用的部分放进 src/kit 或 src/components' })
    },
  }),
}

/** Templates use pieces without an import, so the rules about imports don't see that the kit reaches for an area. */
const noAreaInKit = {
  create(context) {
    const files = readdirSync('src/components', { recursive: true }).filter(path => path.endsWith('.vue'))
    const pieces = files.map(path => basename(path, '.vue'))
    return context.sourceCode.parserServices.defineTemplateBodyVisitor({
      VElement(node) {
        if (!pieces.includes(node.rawName)) return
        context.report({ node: node.startTag, message: `<${node.rawName}> 属于某个业务，src/kit 不能使用` })
      },
    })
  },
}

/** The formatter puts each statement of `@click="a = 1; b()"` on a line of its own, which the build can't read. */
const oneStatementInHandlers = {
  create: context =>
    context.sourceCode.parserServices.defineTemplateBodyVisitor({
      VOnExpression(node) {
        if (node.body.length > 1) context.report({ node, message: '这里只能写一条语句，请写成函数' })
      },
    }),
}

export default {
  rules: {
    'no-shadowed-component': noShadowedComponent,
    'no-foreign-screen': noForeignScreen,
    'no-area-in-kit': noAreaInKit,
    'one-statement-in-handlers': oneStatementInHandlers,
  },
}
