/*
 * Lints the app, its tests and the local server, and above all keeps imports running one way
 * through the layers. `forbidden` builds a ban on imports; `layerRules` and the entries near the
 * end lay it on folders. Where two entries set the same rule for a file, the later options replace
 * the earlier ones whole instead of adding to them. That is why narrower entries come last and
 * repeat the bans that they still need.
 */
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import own from './scripts/lint-rules.mjs'

/** Who may import whom: each layer takes only from those behind it. */
const layers = ['packages', 'pages', 'components', 'store', 'api', 'kit', 'core', 'utils', 'platform', 'types']
/**
 * The pattern wants at least one `../` or `@/` in front and a slash behind the folder: with
 * `pages` banned, `../pages/me` and `@/pages/me` are caught, while `./pages/me` passes. `more`
 * puts further patterns into the same list, since a second setting of this rule would displace the
 * first.
 */
const forbidden = (folders, message, ...more) => ({
  'no-restricted-imports': [
    'error',
    { patterns: [{ regex: `^(\\.\\./|@/)+(.*/)?(${folders.join('|')})/`, message }, ...more] },
  ],
})
/** What a page's own calls bring back may only open and close pages while that page is on top. */
const unboundNavigation = {
  regex: 'core/navigation$',
  importNames: ['route'],
  message: '写 const { route } = useNavigation()，页面离开后就不会再打开或关闭别的页面',
}
/**
 * The slice drops `packages` and `pages`, so `index + 2` is the layer's own place in `layers` and
 * the ban covers what stands before it. `store`, at index 1, may not take from `packages`,
 * `pages`, `components` or `server`.
 */
const layerRules = layers.slice(2).map((layer, index) => ({
  files: [`src/${layer}/**/*.{ts,vue}`],
  rules: forbidden([...layers.slice(0, index + 2), 'server'], `${layer} 不能依赖更上层的模块`),
}))
/**
 * `types` is left out of the ban, being the one layer that server files may import.
 */
const outsideServer = layers.filter(layer => layer !== 'types')

/**
 * The `src/components` entry has to follow `layerRules` and name `packages` and `pages` again,
 * because it takes the place of the ban made there. `server/world` repeats `outsideServer` for the
 * same reason.
 */
export default ts.config(
  { ignores: ['dist', '.cache', 'src/components.d.ts', 'public', 'android', 'ios'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  {
    files: ['**/*.{ts,vue}'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      // The type check knows names better.
      'no-undef': 'off',
      'no-empty-pattern': 'off',
      'no-throw-literal': 'off',
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { ignoreRestSiblings: true, argsIgnorePattern: '^_', varsIgnorePattern: '^_' },
      ],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      // Whatever HTML a page shows has been through the cleaner; see utils/html.
      'vue/no-v-html': 'off',
      // Formatting is the formatter's.
      ...Object.fromEntries(
        ['html-self-closing', 'max-attributes-per-line', 'singleline-html-element-content-newline', 'html-indent']
          .concat(
            ['html-closing-bracket-newline', 'multiline-html-element-content-newline', 'first-attribute-linebreak'],
            ['attributes-order'],
          )
          .map(rule => [`vue/${rule}`, 'off']),
      ),
    },
  },
  { files: ['**/*.mjs'], languageOptions: { globals: { process: 'readonly', console: 'readonly' } } },
  ...layerRules,
  {
    files: ['{src,tests}/**/*.vue'],
    plugins: { own },
    rules: { 'own/no-shadowed-component': 'error', 'own/one-statement-in-handlers': 'error' },
  },
  { files: ['src/kit/**/*.vue'], plugins: { own }, rules: { 'own/no-area-in-kit': 'error' } },
  { files: ['src/{pages,packages}/**'], plugins: { own }, rules: { 'own/no-foreign-screen': 'error' } },
  {
    files: ['src/{pages,packages}/**/*.vue'],
    rules: {
      'vue/no-restricted-static-attribute': [
        'error',
        { key: 'nav-title', value: '/./', message: '固定的标题写在 src/core/pages.ts，页面打开时马上显示' },
      ],
    },
  },
  { files: ['src/{pages,packages}/**'], rules: forbidden(['server'], '屏幕不依赖本地服务器', unboundNavigation) },
  {
    files: ['src/components/**'],
    rules: forbidden(['packages', 'pages', 'server'], 'components 不能依赖更上层的模块', unboundNavigation),
  },
  {
    files: ['src/{store,components,pages,packages}/**/*.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            ":matches(Program, Program > ExportNamedDeclaration) > VariableDeclaration:matches([kind='let'], :has(> VariableDeclarator > NewExpression[callee.name=/^(Map|Set)$/][arguments.length=0]))",
          message: '模块里记住的内容放进 Memory（platform/storage.ts），登录过期后访客就看不到',
        },
      ],
    },
  },
  { files: ['server/**'], rules: forbidden(outsideServer, '本地服务器只用 src/types') },
  {
    files: ['server/**'],
    ignores: ['**/*.test.ts', 'server/clock.ts', 'server/world/*Samples.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            "NewExpression[callee.name='Date'][arguments.length=0], MemberExpression[object.name='Date'][property.name='now']",
          message: '时间取自 clock.ts 的 now()，示例中的往事才有自己的时间',
        },
      ],
    },
  },
  {
    files: ['server/world/**'],
    rules: forbidden(outsideServer, '本地服务器只用 src/types', {
      regex: '^\\.\\./(kit|world|routes/.*)$',
      message: 'server/world 的文件不依赖由它们组成的东西',
    }),
  },
)
