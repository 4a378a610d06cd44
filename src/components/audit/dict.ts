/** What all dictionaries (return reasons, promises) have in common: how they are asked for, listed and filled in. */
import { myDict } from '../../api/audit'
import type { DictEntry, DictForm, DictType } from '../../types/onboarding'
import type { RoleName } from '../../types/user'
import { encodeSearchParams } from '../../utils/text'
import type { Desk } from '../../kit/desk/desk'
import { filled, type EditField } from '../../kit/form/fields'

interface Asked {
  pageNum?: number
  id?: number
  memberId?: number
  keywords?: string
  paramUrl?: string
  role?: RoleName
}
export const dictPage = (type: DictType, { pageNum = 1, id, memberId, keywords, paramUrl, role }: Asked) =>
  myDict(type, pageNum, id, memberId, undefined, keywords, paramUrl, undefined, undefined, undefined, role)

/** A filter named `type` chooses another dictionary. `edit` opens the form, for a new entry without one. */
export const dictDesk = (
  dictionary: DictType,
  role: RoleName | undefined,
  edit: (entry?: DictEntry) => unknown,
): Desk<DictEntry> => ({
  id: 'id',
  load: ({ pageNum, keywords, chosen: { type = dictionary, ...filters } }) =>
    dictPage(type as DictType, { pageNum, keywords, paramUrl: encodeSearchParams(filters), role }),
  open: edit,
  add: { text: '添加', open: () => edit() },
})

export const dictFields = (name: string, describeHint: string): EditField<DictForm>[] => [
  { key: 'name', label: name, maxlength: 10, placeholder: `请填写${name}`, rules: [[filled, `请填写${name}`]] },
  {
    key: 'describe',
    label: '描述',
    type: 'textarea',
    maxlength: 200,
    placeholder: describeHint,
    rules: [[filled, describeHint]],
  },
]
