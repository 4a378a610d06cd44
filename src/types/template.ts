import type { KeyValueRow, ValueType } from './options'
import type { UploadItem } from './uploads'

/** What the answers to a form are filed as. */
export type FormServiceType = 'ORDER' | 'LOCAL' | 'ENROLL' | 'CONTACT_ARCHIVES'

export type FormFieldType =
  | 'text'
  | 'password'
  | 'number'
  | 'code'
  | 'select'
  | 'time'
  | 'textarea'
  | 'file'
  | 'radio'
  | 'checkbox'
  | 'mobile'
  | 'numberBox'
  | 'map'
  | 'customize'

/** An option shows its `name` in select and checkbox fields, its `label` in radio fields. */
interface FormOption {
  value: string | number
  name?: string
  label?: string
  disabled?: boolean
  checked?: boolean
}

/** Something made to measure, as the user describes it in a customize field. */
export interface CustomizeRow {
  title: string
  /** Length, width and height in cm. */
  chang: string
  kuan: string
  gao: string
  remark: string
  placeholder?: string
}

export type FormValue = string | number | (string | number)[]

/** The answer to a field and what is checked of it. */
export interface FormRules<Value = FormValue> {
  /** The key of the answer. */
  name: string
  value?: Value
  /** What a select or time field shows of its value. */
  label?: string
  verify?: boolean
  errMess?: string
  regexp?: string
  fileList?: UploadItem[]
  customize?: CustomizeRow[]
  /** Latitude and longitude of a map field, joined by a comma. */
  lal?: string
}

/** A field of a form, read from the text in which it travels. */
export interface FormField<Value = FormValue> {
  type: FormFieldType
  label: string
  placeholder?: string
  title?: string
  list?: FormOption[]
  disabled?: boolean
  show?: boolean
  /** The parts that a time field offers. */
  params?: Record<string, boolean>
  maxCount?: number
  maxSize?: number
  oneKeyPhone?: boolean
  multiple?: boolean
  previewImage?: boolean
  compressed?: boolean
  capture?: string[]
  sizeType?: string[]
  imageExtension?: string[]
  /** The kinds of files that are taken: "image", "video" and "audio"; pictures only when it names none. */
  accept?: string
  camera?: string
  /** Some of the files are still on their way to the server. */
  uploading?: boolean
  rules: FormRules<Value>
}

type Flag = 0 | 1
type FlagKeys = 'disabled' | 'show' | 'oneKeyPhone' | 'multiple' | 'previewImage' | 'compressed'
type TextKeys = 'list' | 'params' | 'capture' | 'sizeType' | 'imageExtension'

/** A field as `formData` holds it: flags as numbers, `list` and `params` as JSON text, other lists joined by commas. */
export type SentFormField = Omit<FormField, FlagKeys | TextKeys | 'rules'> & {
  [key in FlagKeys]?: Flag
} & { [key in TextKeys]?: string } & { rules: Omit<FormRules, 'verify'> & { verify?: Flag } }

/** A form that the server defines. */
export interface FormTemplate {
  templateId: string
  templateName: string
  /** JSON text of a list of `SentFormField`, with the answers given before. */
  formData: string
  /** 1 once it was submitted for the service asked about. */
  data: Flag
}

/** By the `name` of the fields' rules; besides `lal` of a map and `customize` of a customize field. */
export type FormAnswers = Record<string, FormValue | UploadItem[] | CustomizeRow[] | undefined>

export interface FormSubmission {
  serviceType: FormServiceType
  serveTypeId: number
  serveTypeName: string
  /** The service or other record that the answers belong to; empty for a new one. */
  serviceId: string | number
  templateId: string
  region: string | number
  form: FormAnswers
}

/** An answer as it is read back; things made to measure have a type of their own. */
export type AnswerRow = KeyValueRow | { key: string; type: ValueType.VALUE_SIZES; value: CustomizeRow[] }

/** The answers to one form, as they are read back. */
export interface TemplateAnswers<Row = AnswerRow> {
  templateName: string
  dataValues: Row[]
}
