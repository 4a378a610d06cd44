/** The forms that customers, authors, guests and workmen fill in. */
import type { ServeType } from '../../src/types/services'
import type { FormFieldType, SentFormField } from '../../src/types/template'
import { contactArchiveForm } from './forms'
import type { World } from './parts'

/** A form with every kind of field. */
export const everyFieldForm = 'form-every-field'
/** What whoever comes to a home has to know beforehand. */
export const entryForm = 'form-entry'
/** What every activity may ask of its participants, beside the form of its kind. */
const safetyForm = 'form-safety'

/**
 * Lets a field's own properties and those of its rules be given side by side; field() sorts them
 * apart.
 */
type Extra = Partial<Omit<SentFormField, 'rules'>> & Partial<SentFormField['rules']>
/** A field; a label with a star has to be answered. */
function field(type: FormFieldType, label: string, name: string, extra: Extra = {}): SentFormField {
  // These three belong in the rules; whatever else is given lands on the field itself.
  const { value, regexp, errMess, ...rest } = extra
  // Only a star at the very end counts. It becomes verify 1, which submit() in the forms checks,
  // and is cut from the label that people read.
  const verify = label.endsWith('*') ? 1 : 0
  const text = label.replace('*', '')
  // The label "联系人*" gives "请输入联系人".
  const placeholder = `${type === 'select' ? '请选择' : '请输入'}${text}`
  // The rest comes after the placeholder, so a field can bring its own, and before the rules,
  // which it cannot replace.
  return { type, label: text, placeholder, ...rest, rules: { name, verify, value, regexp, errMess } }
}
/**
 * Numbers the names from 1 as strings: "男 女" becomes the values "1" and "2". Answers hold these
 * numbers, so reordering the names changes what earlier answers mean. A name cannot contain a
 * space.
 */
const options = (names: string) =>
  JSON.stringify(names.split(' ').map((name, index) => ({ value: String(index + 1), name, label: name })))
/**
 * Which parts of a time can be picked, as the JSON text that a time field takes in its params.
 */
const day = JSON.stringify({ year: true, month: true, day: true, hour: false, minute: false, second: false })
const dayAndTime = JSON.stringify({ year: true, month: true, day: true, hour: true, minute: true, second: false })

/**
 * The same two field objects stand in the order form and the enrolment form, so changing one in
 * place would change both.
 */
const contact = [field('text', '联系人*', 'contact'), field('mobile', '联系电话*', 'phone', { oneKeyPhone: 1 })]
/**
 * Within one form the third argument has to be unique, since answers are stored under it.
 */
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
  safety: [
    field('text', '紧急联系人*', 'relative'),
    field('mobile', '紧急联系电话*', 'relativePhone'),
    field('checkbox', '健康情况', 'health', { list: options('高血压 心脏病 哮喘 过敏体质') }),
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

/**
 * Meant to run once, after the service types are filled in: it registers the forms and then
 * rewrites the template ids of the activities.
 */
export function fillForms({ types, forms }: World) {
  // Works on the second level of the tree, the kinds of service. Kinds without a template id are
  // skipped; where two share one, the later form replaces the earlier.
  const addKinds = (tree: ServeType[], title: string, fields: SentFormField[]) =>
    tree
      .flatMap(type => type.childs!)
      .forEach(kind => kind.templateId && forms.add(kind.templateId, kind.serveTypeName + title, fields))

  // These three calls have to precede the loop at the end, because they register each form under
  // the kind's single id, which that loop turns into a list for activities.
  addKinds(types[''], '申请表', fieldsFor.order)
  addKinds(types.LOCAL, '信息表', fieldsFor.local)
  addKinds(types.ENROLL, '报名表', fieldsFor.enrol)
  forms.add(contactArchiveForm, '联系档案', fieldsFor.archive)
  forms.add(everyFieldForm, '全屋定制登记表', fieldsFor.every)
  forms.add(entryForm, '入户信息表', fieldsFor.entry)
  forms.add(safetyForm, '安全信息表', fieldsFor.safety)
  // Joins the ids with commas, as the forms split them again. An activity with the id "a" ends up
  // with "a,form-safety", and one for "技能培训" with "a,form-safety,form-every-field".
  for (const kind of types.ENROLL.flatMap(type => type.childs!))
    kind.templateId = [
      kind.templateId,
      safetyForm,
      ...(kind.serveTypeName === '技能培训' ? [everyFieldForm] : []),
    ].join()
}
