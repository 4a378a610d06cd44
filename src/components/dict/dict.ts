/** What all dictionaries (return reasons, promises) have in common: their list, and the form of one entry. */
import { addDict, myDict } from '../../api/audit'
import type { DictEntry, DictForm, DictType } from '../../types/onboarding'
import type { RoleName } from '../../types/user'
import type { Desk } from '../desk/desk'
import { useEditForm } from '../edit-form/editForm'
import { filled, type FormField } from '../edit-form/fields'

const ask = (type: DictType, role: RoleName | undefined, pageNum: number, id?: number, keywords = '', paramUrl = '') =>
  myDict(type, pageNum, id, undefined, undefined, keywords, paramUrl, undefined, undefined, undefined, role)

/** `edit` opens the form: of an entry, or without an id of a new one. */
export const dictDesk = (
  type: DictType,
  role: RoleName | undefined,
  edit: (query: { id?: number; role?: RoleName }) => unknown,
): Desk<DictEntry> => ({
  id: 'id',
  load: ({ pageNum, keywords, paramUrl }) => ask(type, role, pageNum, undefined, keywords, paramUrl),
  open: ({ id }) => edit({ id, ...(role && { role }) }),
  add: { text: '添加', open: () => edit({ ...(role && { role }) }) },
})

export const useDictForm = (type: DictType, { id, role }: { id?: number; role?: RoleName }) =>
  useEditForm<DictForm>({
    id,
    blank: { id: 0, type, name: '', describe: '' },
    load: id => ask(type, role, 1, id),
    save: addDict,
  })

export const dictFields = (name: string, describeHint: string): FormField<DictForm>[] => [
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
