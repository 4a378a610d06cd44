/** The fields of a form that the server defines: read from the text in which they travel, checked and answered. */
import type {
  CustomizeRow,
  FormAnswers,
  FormField,
  FormFieldType,
  FormRules,
  FormValue,
  SentFormField,
} from '../../../types/template'
import { parseJson } from '../../../utils/json'
import { splitList } from '../../../utils/text'

const isOn = (flag: unknown) => flag === true || Number(flag) === 1
const list = <T>(text: unknown) => {
  const rows = parseJson<T[]>(text, [])
  return Array.isArray(rows) ? rows : []
}

export const readFields = (formData: string): FormField[] => list<SentFormField>(formData).map(readField)

function readField(sent: SentFormField): FormField {
  const field: FormField = {
    ...sent,
    list: list(sent.list),
    params: parseJson(sent.params, undefined),
    disabled: isOn(sent.disabled),
    show: isOn(sent.show),
    oneKeyPhone: isOn(sent.oneKeyPhone),
    multiple: isOn(sent.multiple),
    previewImage: isOn(sent.previewImage),
    compressed: isOn(sent.compressed),
    capture: splitList(sent.capture),
    sizeType: splitList(sent.sizeType),
    imageExtension: splitList(sent.imageExtension),
    rules: { ...sent.rules, verify: isOn(sent.rules.verify) },
  }
  field.rules.value = readValue(sent.rules.value, field)
  return field
}

function readValue(value: FormValue | null | undefined, { type, list = [] }: FormField): FormValue | undefined {
  if (value === undefined || value === null || value === '') return undefined
  // Stored as a number or as a text, it is the same option.
  const own = (value: string | number) => list.find(option => String(option.value) === String(value))?.value ?? value
  if (type === 'checkbox') return (Array.isArray(value) ? value : String(value).split(',')).map(own)
  if (Array.isArray(value)) return value
  if (type === 'select' || type === 'radio') return own(value)
  if (type === 'numberBox') return Number.isNaN(Number(value)) ? undefined : Number(value)
  return value
}

/** The files that the server holds; what failed on the way, or is still there, is no answer. */
const stored = ({ fileList }: FormRules) => (fileList ?? []).filter(({ status }) => status === 'success')

function matches(regexp: string | undefined, text: string) {
  try {
    return !regexp || new RegExp(regexp).test(text)
  } catch {
    return true
  }
}

/** What is wrong with the answer to a field; empty when nothing is. */
export function complaint({ type, label, uploading, rules }: FormField): string {
  if (uploading) return `${label}还在上传，请稍候`
  if (!rules.verify) return ''
  const { errMess, regexp } = rules
  const text = String(rules.value ?? '')
  switch (type) {
    case 'file':
      return stored(rules).length ? '' : errMess || `请选择${label}`
    case 'customize':
      return stored(rules).length ? '' : errMess || '请上传图片'
    case 'checkbox':
      return text ? '' : errMess || `请选择${label}`
    case 'mobile':
      if (!text) return errMess || '手机号不能为空'
      return /^1\d{10}$/.test(text) ? '' : '手机格式错误'
    default:
      if (!matches(regexp, text)) return `${label}格式不正确`
      return text ? '' : errMess || `${label}不能为空`
  }
}

/** The answers by the names of their fields. Places and things made to measure have one key for the whole form. */
export function answersOf(fields: FormField[]): FormAnswers {
  const answers: FormAnswers = {}
  for (const { type, rules } of fields)
    answers[rules.name] = type === 'file' || type === 'customize' ? stored(rules) : rules.value

  const rulesOf = (kind: FormFieldType) => fields.filter(({ type }) => type === kind).map(({ rules }) => rules)
  const places = rulesOf('map')
  if (places.length) answers.lal = places.findLast(({ lal }) => lal)?.lal ?? ''
  const customized = rulesOf('customize')
  if (customized.length) answers.customize = customized.reduce<CustomizeRow[]>(join, [])
  return answers
}

/** Every field gets all rows back, so that those which an earlier field holds as well count once. */
const join = (rows: CustomizeRow[], { customize }: FormRules) => {
  const held = new Set(rows.map(row => JSON.stringify(row)))
  return [...rows, ...(customize ?? []).filter(row => !held.has(JSON.stringify(row)))]
}
