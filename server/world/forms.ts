/** Forms that the server defines, and what members have answered to them. */
import type {
  AnswerRow,
  FormAnswers,
  FormSubmission,
  FormTemplate,
  SentFormField,
  TemplateAnswers,
} from '../../src/types/template'
import type { UploadItem } from '../../src/types/uploads'
import { now } from '../clock'
import { Refused, found } from '../refused'
import { checkFiles, plain, plainRows } from '../shapes'

/** The form in which workmen and administrators keep notes about a user. */
export const contactArchiveForm = '5f2a9c0d7b3e4816a0c4d2e1f8b76935'
/**
 * The fields are shared by everybody who opens the form; answers are kept apart in the
 * submissions.
 */
interface Form {
  templateId: string
  templateName: string
  fields: SentFormField[]
}
/**
 * There is at most one per member, form and record, since submit() replaces the earlier one.
 */
export interface Submission extends FormSubmission {
  memberId: number
  createTime: Date
}

/** Where the files of an answer are stored. */
export const fileAddresses = (files: unknown) =>
  ((files ?? []) as UploadItem[]).map(file => file.response?.data ?? file.url).filter(Boolean)
/**
 * A list is empty if all its entries are, so [] and [""] count as unanswered, while 0 and false
 * are answers.
 */
const isEmpty = (answer: unknown): boolean =>
  Array.isArray(answer) ? answer.every(isEmpty) : answer === undefined || answer === null || answer === ''

/** Refuses answers that their fields cannot hold. */
function checkAnswers(fields: SentFormField[], answers: FormAnswers) {
  // Files have a check of their own; other answers are wrapped in a list first, so that single
  // values and multiple choices take the same path.
  for (const { type, rules } of fields)
    if (type === 'file' || type === 'customize') checkFiles(answers[rules.name])
    else [answers[rules.name]].flat().forEach(plain)
  // The position on the map and the rows of customized items lie under fixed names beside the
  // fields, so the loop above does not reach them.
  plain(answers.lal)
  plainRows(answers.customize)
}

/** The answers of one form as rows to read. */
function answerRows(fields: SentFormField[], answers: FormAnswers): AnswerRow[] {
  return fields.flatMap(({ type, label, list, rules }): AnswerRow[] => {
    const answer = answers[rules.name]
    // Unanswered fields give no row at all.
    if (isEmpty(answer)) return []
    const chosen = (list ? JSON.parse(list) : []) as { value: string; name: string }[]
    // Answers may be numbers or strings, while option values are strings, so both are compared as
    // strings. The answer ["1", "3"] to "高血压 心脏病 哮喘 过敏体质" is shown as "高血压、哮喘".
    const names = chosen.filter(option => [answer].flat().map(String).includes(option.value)).map(option => option.name)
    // Passwords and codes are never shown to whoever reads the answers.
    if (type === 'password' || type === 'code') return []
    if (type === 'mobile') return [{ key: label, value: String(answer), type: 2 }]
    if (type === 'file') return [{ key: label, value: fileAddresses(answer).join(','), type: 3 }]
    if (type === 'customize')
      return [
        { key: label, value: fileAddresses(answer).join(','), type: 3 },
        { key: '定制项目', value: (answers.customize ?? []) as never, type: 4 },
      ]
    const showAll = type === 'map' || type === 'textarea'
    // Without a matching option the answer itself is shown, which also serves the fields that have
    // no options.
    const text = { key: label, value: names.length ? names.join('、') : String(answer), showAll }
    // A place follows its address also where nobody has marked it on the map.
    return type === 'map' ? [text, { key: '位置', value: String(answers.lal ?? ''), type: 1 }] : [text]
  })
}

export function createForms() {
  const forms = new Map<string, Form>()
  const submissions: Submission[] = []
  // Adding an id again replaces its form.
  const add = (templateId: string, templateName: string, fields: SentFormField[]) =>
    forms.set(templateId, { templateId, templateName, fields })

  // Record ids are compared as strings, so 12 and "12" are the same record. Without a memberId
  // nothing is found, because each submission has one.
  const submitted = (templateId: string, serviceId: string | number, memberId?: number) =>
    submissions.find(
      given =>
        given.templateId === templateId && String(given.serviceId) === String(serviceId) && given.memberId === memberId,
    )

  return {
    add,
    // An empty string splits into one empty id, so it is known only if a form bears that id.
    areKnown: (templateIds: string) => templateIds.split(',').every(id => forms.has(id)),
    /** The forms with what the member answered before; unknown ids are left out. */
    forMember(templateIds: string, serviceId: string, memberId?: number): FormTemplate[] {
      return templateIds.split(',').flatMap(id => {
        const form = forms.get(id)
        if (!form) return []
        // Without a record there is nothing to look up, and the form comes blank.
        const given = serviceId ? submitted(id, serviceId, memberId) : undefined
        // Fields and rules are copied before the answer goes in; otherwise one member's answers
        // would end up in the form that everybody gets.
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
    // All checks come before the earlier submission is removed, so a refused one leaves it in
    // place.
    submit(memberId: number, given: FormSubmission): Submission {
      const form = found(forms.get(String(given.templateId)), '表单')
      // A missing form becomes an empty object, so the required fields are reported instead of the
      // lookup failing.
      const answers = Object(given.form) as FormAnswers
      checkAnswers(form.fields, answers)
      // Only the first required field without an answer is named.
      const missing = form.fields.find(({ rules }) => rules.verify && isEmpty(answers[rules.name]))
      if (missing) throw new Refused(`${missing.label}不能为空`)
      const old = submitted(form.templateId, given.serviceId, memberId)
      // A new submission replaces the old one and moves to the end of the list.
      if (old) submissions.splice(submissions.indexOf(old), 1)
      // The member and the time come last, so that values sent along under these names cannot
      // replace them.
      const submission = { ...given, form: answers, memberId, createTime: now() }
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
          // The form is there because submit() stores nothing for an unknown id, and forms are not
          // removed.
          const { templateName, fields } = forms.get(given.templateId)!
          return { templateName, dataValues: answerRows(fields, given.form) }
        }),
    rows: (submission: Submission) => answerRows(forms.get(submission.templateId)!.fields, submission.form),
  }
}
export type Forms = ReturnType<typeof createForms>

/** The part of a field's rules that holds an answer given before. */
function givenRules({ type, rules }: SentFormField, answers: FormAnswers): Partial<SentFormField['rules']> {
  // File fields read their former answer from fileList, the others from value. A map also needs
  // its position and a customize field its rows, both of which lie beside the answer.
  const answer = answers[rules.name]
  if (type === 'file') return { fileList: answer as UploadItem[] }
  if (type === 'customize') return { fileList: answer as UploadItem[], customize: answers.customize as never }
  if (type === 'map') return { value: answer as string, lal: String(answers.lal ?? '') }
  return { value: answer as string }
}
