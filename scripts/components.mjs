/** Before each type check: declares every piece of `src/kit` and `src/components`, since templates use them without an import. */
import { readdirSync, writeFileSync } from 'node:fs'
import { basename } from 'node:path'

const pascal = name => name.replace(/(^|-)(\w)/g, (_, _dash, letter) => letter.toUpperCase())
const pieces = ['kit', 'components']
  .flatMap(folder => readdirSync(`src/${folder}`, { recursive: true }).map(path => `${folder}/${path}`))
  .map(path => path.replaceAll('\\', '/'))
  .filter(path => path.endsWith('.vue'))
  .sort()
  .map(path => `    ${pascal(basename(path, '.vue'))}: typeof import('./${path}').default`)

writeFileSync(
  'src/components.d.ts',
  `// Written by scripts/components.mjs; the control kit's types declare its own components.
import 'vant'

declare module 'vue' {
  interface GlobalComponents {
${pieces.join('\n')}
  }
}
`,
)
