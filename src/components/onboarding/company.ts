/** The company behind a shop or an account, as every form asks for it. */
import type { Company } from '../../types/onboarding'
import { filled, type EditField } from '../../kit/form/fields'
import type { PictureGuide } from '../../kit/files/picture-guide.vue'

/** Where somebody adds one who has none to choose. */
export const newCompany = { text: '添加公司', url: '/packages/me/addCompany/addCompany' } as const

export type CompanyPapers = Pick<
  Company,
  'qualiName' | 'qualificationPic' | 'bankPic' | 'qualificationNo' | 'qualiAddress' | 'artificialPerson'
>
export const noPapers: CompanyPapers = {
  qualiName: '',
  qualificationPic: '',
  bankPic: '',
  qualificationNo: '',
  qualiAddress: '',
  artificialPerson: '',
}

const licenceGuide: PictureGuide = {
  title: '请上传个体工商营业执照',
  picture: '/static/me/licence.webp',
  notes: [
    '1.请参考图示提供营业执照，确保证件内容文字 清晰可见，证件本身无残缺。',
    '2.仅支持中国大陆工商局或市场监督管理局登记的 个体工商户，须确保有效期至今不少于6个月。',
  ],
}
const permitGuide: PictureGuide = {
  title: '请上传银行开户许可证',
  picture: '/static/me/bankPermit.webp',
  notes: [
    '1.请参考图示提供银行开户证照，确保证件内容文字 清晰可见，证件本身无残缺。',
    '2.仅支持中国大陆银行开户许可证，须确保银行 开户许可证在有效期内。',
  ],
}

interface Differences {
  section?: string
  /** Who runs the company; somebody else has other papers. */
  of?: unknown
  /** How many pictures the licence may have. */
  licences?: number
  /** Samples show what the papers must look like. */
  guided?: boolean
  /** The registered address may be left out. */
  withoutAddress?: boolean
  /** What the licence has to cover. */
  covers?: string
  name?: string
  address?: string
  person?: string
}

export const companyFields = ({
  section,
  of,
  licences = 6,
  guided,
  withoutAddress,
  covers = '含经营商品分类的资质证照',
  name = '企业名称',
  address = '注册地址',
  person = '法人代表',
}: Differences = {}): EditField<CompanyPapers>[] => [
  { key: 'qualiName', section, label: name, placeholder: `请填写${name}`, rules: [[filled, '请填写企业名称']] },
  {
    key: 'qualificationPic',
    label: `营业执照(${covers})`,
    type: 'pictures',
    of,
    count: licences,
    replace: licences > 1,
    guide: guided ? licenceGuide : undefined,
    rules: [[filled, '请上传营业执照']],
  },
  {
    key: 'bankPic',
    label: '银行开户证照',
    type: 'pictures',
    of,
    count: 1,
    replace: !guided,
    guide: guided ? permitGuide : undefined,
    above: guided,
    rules: [[filled, '请上传银行开户证照']],
  },
  {
    key: 'qualificationNo',
    label: '社会信用代码',
    maxlength: 18,
    placeholder: '请填写18位社会信用代码',
    rules: [
      [filled, '请填写社会信用代码'],
      [code => String(code).length === 18, '请正确填写18位社会信用代码'],
    ],
  },
  {
    key: 'qualiAddress',
    label: address,
    placeholder: `请填写${address}`,
    rules: withoutAddress ? [] : [[filled, '请填写企业注册地址']],
  },
  { key: 'artificialPerson', label: person, placeholder: `请填写${person}`, rules: [[filled, '请填写法人代表']] },
]
