/**
 * Formatted text of others, made harmless: on its way into the editor, out of it, and onto every page. What is left
 * is text, lists, tables, links, pictures and films; nothing runs, and nothing leaves its place on the page.
 */
import createPurifier from 'dompurify'

const words = (text: string) => text.split(' ')
const tags = words(
  'a b big blockquote br center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ins ' +
    'li ol p pre s section small span strike strong sub sup table tbody td tfoot th thead tr u ul video',
)
const attributes = words('align alt class color colspan data-list dir height href poster rowspan src style width')

const styles =
  /^(background-color|border-.+-(color|style|width)|border-collapse|color|direction|font-(size|style|weight)|height|letter-spacing|line-height|list-style-type|(margin|padding)-.+|max-width|text-(align|decoration-.+|indent)|vertical-align|white-space|width)$/
const isNegative = (value: string) => /(^|[\s(])-\.?\d/.test(value)

const isWebAddress = (address: string) => /^https?:\/\//i.test(address)
/** Pictures come from the web or from the app itself, which has a protocol of its own on some phones. */
const isShown = (address: string) => {
  const { protocol } = Object.assign(document.createElement('a'), { href: address })
  return ['http:', 'https:', location.protocol].includes(protocol)
}

const rules: Record<string, (value: string) => boolean> = { href: isWebAddress, src: isShown, poster: isShown }

const purifier = createPurifier(window)
purifier.addHook('afterSanitizeAttributes', node => {
  if (!(node instanceof HTMLElement)) return
  for (const [name, allowed] of Object.entries(rules)) {
    if (node.hasAttribute(name) && !allowed(node.getAttribute(name)!)) node.removeAttribute(name)
  }
  // The app's own classes would let a text dress up as a part of the app.
  const indent = /\bql-indent-\d\b/.exec(node.className)
  if (indent) node.className = indent[0]
  else node.removeAttribute('class')
  for (const name of [...node.style]) {
    if (!styles.test(name) || isNegative(node.style.getPropertyValue(name))) node.style.removeProperty(name)
  }
  if (!node.style.length) node.removeAttribute('style')
  if (node.localName === 'a') Object.assign(node, { target: '_blank', rel: 'noopener noreferrer' })
  if (node.localName === 'video') node.setAttribute('controls', '')
})

export const cleanHtml = (html?: string | null) =>
  purifier.sanitize(html ?? '', {
    ALLOWED_TAGS: tags,
    ALLOWED_ATTR: attributes,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
