/** Forms that the server defines, and what members have answered to them. */
import type { ServeType } from '../../src/types/services'
import type {
  AnswerRow,
  FormAnswers,
  FormFieldType,
  FormSubmission,
  FormTemplate,
  SentFormField,
  TemplateAnswers,
} from '../../src/types/template'
import type { UploadItem } from '../../src/types/uploads'
import { Refused, found } from '../refused'
import type { ServeTypes } from './serviceTable'

/** The form in which workmen and administrators keep notes about a user. */
export const contactArchiveForm = '5f2a9c0d7b3e4816a0c4d2e1f8b76935'
/** A form with every kind of field. */
export const everyFieldForm = 'form-every-field'
/** What whoever comes to a home has to know beforehand. */
export const entryForm = 'form-entry'

interface Form {
  templateId: string
  templateName: string
  fields: SentFormField[]
}
export interface Submission extends FormSubmission {
  memberId: number
  createTime: Date
}

type Extra = Partial<Omit<SentFormField, 'rules'>> & Partial<SentFormField['rules']>
/** A field; a label with a star has to be answered. */
function field(type: FormFieldType, label: string, name: string, extra: Extra = {}): SentFormField {
  const { value, regexp, errMess, ...rest } = extra
  const verify = label.endsWith('*') ? 1 : 0
  const text = label.replace('*', '')
  const placeholder = `${type === 'select' ? '请选择' : '请输入'}${text}`
  return { type, label: text, placeholder, ...rest, rules: { name, verify, value, regexp, errMess } }
}
const options = (names: string) =>
  JSON.stringify(names.split(' ').map((name, index) => ({ value: String(index + 1), name, label: name })))
const day = JSON.stringify({ year: true, month: true, day: true, hour: false, minute: false, second: false })
const dayAndTime = JSON.stringify({ year: true, month: true, day: true, hour: true, minute: true, second: false })

const contact = [field('text', '联系人*', 'contact'), field('mobile', '联系电话*', 'phone', { oneKeyPhone: 1 })]
const fieldsFor = {
  order: [
    ...contact,
    field('map', '服务地址*', 'address'),
    field('radio', '房屋类型', 'house', { list: options('住宅 商铺 办公室') }),
    field('textarea', '需求说明', 'remarks', { placeholder: '可说明面积、楼层等' }),
    field('file', '现场照片', 'photos', { maxCount: 3 }),
  ],
  local: [
    field('text', '标题*', 'serviceName'),
    field('textarea', '详细内容*', 'description'),
    field('file', '图片*', 'albumPics', { maxCount: 6 }),
    field('mobile', '联系电话*', 'phone'),
    field('map', '所在位置', 'address'),
  ],
  enrol: [
    ...contact,
    field('numberBox', '参加人数*', 'people', { value: 1 }),
    field('radio', '性别', 'gender', { list: options('男 女') }),
    field('textarea', '备注', 'remarks'),
  ],
  archive: [
    field('text', '称呼*', 'name'),
    field('select', '客户类型', 'kind', { title: '客户类型', list: options('新客户 老客户 重点客户') }),
    field('checkbox', '常用服务', 'services', { list: options('保洁 维修 搬家 疏通') }),
    field('textarea', '备注', 'remarks'),
  ],
  entry: [
    field('text', '楼层*', 'floor'),
    field('radio', '电梯*', 'lift', { list: options('有电梯 无电梯') }),
    field('textarea', '门禁和停车', 'access'),
  ],
  every: [
    field('text', '项目名称*', 'title'),
    field('password', '查询口令', 'password'),
    field('number', '面积（平方米）*', 'area', { regexp: '^\\d+(\\.\\d{1,2})?$' }),
    field('mobile', '联系电话*', 'phone', { oneKeyPhone: 1 }),
    field('code', '验证码', 'code'),
    field('select', '房屋类型*', 'house', { title: '房屋类型', list: options('一居 两居 三居 别墅') }),
    field('time', '量房时间*', 'time', { params: dayAndTime, placeholder: '请选择时间' }),
    field('time', '入住日期', 'day', { params: day, placeholder: '请选择日期' }),
    field('radio', '装修风格', 'style', { list: options('现代 中式 北欧') }),
    field('checkbox', '改造区域*', 'rooms', { list: options('客厅 卧室 厨房 卫生间') }),
    field('numberBox', '房间数*', 'count', { value: 1 }),
    field('map', '房屋位置*', 'address'),
    field('textarea', '其他要求', 'remarks'),
    field('file', '户型图*', 'plan', { maxCount: 3, errMess: '请上传户型图' }),
    field('file', '现场录像和录音', 'recordings', { maxCount: 3, accept: 'image,video,audio' }),
    field('customize', '定制家具', 'furniture', { maxCount: 3, placeholder: '请输入' }),
  ],
}

const addresses = (files: unknown) =>
  ((files ?? []) as UploadItem[]).map(file => file.response?.data ?? file.url).filter(Boolean)
const isEmpty = (answer: unknown): boolean =>
  Array.isArray(answer) ? answer.every(isEmpty) : answer === undefined || answer === null || answer === ''

/** The answers of one form as rows to read. */
function answerRows(fields: SentFormField[], answers: FormAnswers): AnswerRow[] {
  return fields.flatMap(({ type, label, list, rules }): AnswerRow[] => {
    const answer = answers[rules.name]
    if (isEmpty(answer)) return []
    const chosen = (list ? JSON.parse(list) : []) as { value: string; name: string }[]
    const names = chosen.filter(option => [answer].flat().map(String).includes(option.value)).map(option => option.name)
    if (type === 'password' || type === 'code') return []
    if (type === 'mobile') return [{ key: label, value: String(answer), type: 2 }]
    if (type === 'file') return [{ key: label, value: addresses(answer).join(','), type: 3 }]
    if (type === 'customize')
      return [
        { key: label, value: addresses(answer).join(','), type: 3 },
        { key: '定制项目', value: (answers.customize ?? []) as never, type: 4 },
      ]
    const showAll = type === 'map' || type === 'textarea'
    const text = { key: label, value: names.length ? names.join('、') : String(answer), showAll }
    return type === 'map' && answers.lal ? [text, { key: '位置', value: String(answers.lal), type: 1 }] : [text]
  })
}

export function createForms(types: ServeTypes) {
  const forms = new Map<string, Form>()
  const submissions: Submission[] = []
  const add = (templateId: string, templateName: string, fields: SentFormField[]) =>
    forms.set(templateId, { templateId, templateName, fields })
  const addKinds = (tree: ServeType[], title: string, fields: SentFormField[]) =>
    tree
      .flatMap(type => type.childs!)
      .forEach(kind => kind.templateId && add(kind.templateId, kind.serveTypeName + title, fields))

  addKinds(types[''], '申请表', fieldsFor.order)
  addKinds(types.LOCAL, '信息表', fieldsFor.local)
  addKinds(types.ENROLL, '报名表', fieldsFor.enrol)
  add(contactArchiveForm, '联系档案', fieldsFor.archive)
  add(everyFieldForm, '全屋定制登记表', fieldsFor.every)
  add(entryForm, '入户信息表', fieldsFor.entry)

  const submitted = (templateId: string, serviceId: string | number, memberId?: number) =>
    submissions.find(
      given =>
        given.templateId === templateId && String(given.serviceId) === String(serviceId) && given.memberId === memberId,
    )

  return {
    /** The forms with what the member answered before; unknown ids are left out. */
    forMember(templateIds: string, serviceId: string, memberId?: number): FormTemplate[] {
      return templateIds.split(',').flatMap(id => {
        const form = forms.get(id)
        if (!form) return []
        const given = serviceId ? submitted(id, serviceId, memberId) : undefined
        const fields = form.fields.map(field => ({
          ...field,
          rules: { ...field.rules, ...(given && givenRules(field, given.form)) },
        }))
        return {
          templateId: id,
          templateName: form.templateName,
          formData: JSON.stringify(fields),
          data: given ? 1 : 0,
        }
      })
    },
    submit(memberId: number, given: FormSubmission): Submission {
      const form = found(forms.get(String(given.templateId)), '表单')
      const answers = Object(given.form) as FormAnswers
      const missing = form.fields.find(({ rules }) => rules.verify && isEmpty(answers[rules.name]))
      if (missing) throw new Refused(`${missing.label}不能为空`)
      const old = submitted(form.templateId, given.serviceId, memberId)
      if (old) submissions.splice(submissions.indexOf(old), 1)
      const submission = { ...given, form: answers, memberId, createTime: new Date() }
      submissions.push(submission)
      return submission
    },
    submitted,
    /** What a member answered about a record, form by form. */
    given: (serviceId: string | number, memberId: number) =>
      submissions
        .filter(given => String(given.serviceId) === String(serviceId) && given.memberId === memberId)
        .map(({ form }) => form),
    /** What was answered about a service or other record, by everybody or by one member. */
    answers: (serviceId: string | number, memberId?: number): TemplateAnswers[] =>
      submissions
        .filter(given => String(given.serviceId) === String(serviceId))
        .filter(given => memberId === undefined || given.memberId === memberId)
        .map(given => {
          const { templateName, fields } = forms.get(given.templateId)!
          return { templateName, dataValues: answerRows(fields, given.form) }
        }),
    rows: (submission: Submission) => answerRows(forms.get(submission.templateId)!.fields, submission.form),
  }
}
export type Forms = ReturnType<typeof createForms>

/** The part of a field's rules that holds an answer given before. */
function givenRules({ type, rules }: SentFormField, answers: FormAnswers): Partial<SentFormField['rules']> {
  const answer = answers[rules.name]
  if (type === 'file') return { fileList: answer as UploadItem[] }
  if (type === 'customize') return { fileList: answer as UploadItem[], customize: answers.customize as never }
  if (type === 'map') return { value: answer as string, lal: String(answers.lal ?? '') }
  return { value: answer as string }
}
