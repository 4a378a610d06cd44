/*
 * Runs form fields through checking, reading and answering, with plain objects and no server. One
 * builder makes the fields for the tests of complaints and of answers, and two files, one stored
 * and one failed, show that an upload counts by its status. Reading starts from JSON text instead,
 * as the fields travel.
 */
import { expect, test } from 'vitest'
import type { FormField, FormFieldType, FormRules } from '../../../types/template'
import type { UploadItem } from '../../../types/uploads'
import { answersOf, complaint, readFields } from './fields'

/**
 * The name defaults to the type, so answers land under keys such as `file`; `rules` comes after
 * `rest` so that the defaults hold.
 */
const field = (type: FormFieldType, rules: Partial<FormRules> = {}, rest: Partial<FormField> = {}): FormField => ({
  type,
  label: '尺寸',
  ...rest,
  rules: { name: type, verify: true, ...rules },
})
const file = (status: UploadItem['status']) => ({ id: '', name: '', url: '/a.png', type: 'image', progress: 0, status })
const [stored, failed] = [file('success'), file('fail')] as UploadItem[]

// An empty text fails `\d` before it is found empty, so the format message wins over `errMess`.
// The pattern `(` cannot be compiled and blocks nobody, 0 is an answer, and a running upload is
// reported even where `verify` is off.
test.each<[string, FormField]>([
  ['尺寸不能为空', field('text')],
  ['请量一量', field('text', { value: '', errMess: '请量一量' })],
  ['尺寸格式不正确', field('text', { errMess: '请量一量', regexp: '\\d' })],
  ['尺寸格式不正确', field('text', { value: 'ab', regexp: '^\\d+$' })],
  ['', field('text', { value: 'ab', regexp: '(' })],
  ['', field('text', { value: '', verify: false })],
  ['', field('numberBox', { value: 0 })],
  ['手机号不能为空', field('mobile')],
  ['手机格式错误', field('mobile', { value: '1380000000' })],
  ['', field('mobile', { value: '13800000000' })],
  ['请选择尺寸', field('checkbox', { value: [] })],
  ['请选择尺寸', field('file', { fileList: [failed] })],
  ['请上传图片', field('customize', { fileList: [failed] })],
  ['', field('file', { fileList: [failed, stored] })],
  ['尺寸还在上传，请稍候', field('file', { verify: false }, { uploading: true })],
])('%s', (message, given) => expect(complaint(given)).toBe(message))

test('stored answers are read as what the controls hold, whatever they were stored as', () => {
  const read = (type: FormFieldType, value: unknown, list?: string) =>
    readFields(JSON.stringify([{ type, label: '', list, rules: { name: 'a', value } }]))[0].rules.value
  const options = JSON.stringify([{ value: 1 }, { value: 2 }])

  expect(read('numberBox', '3')).toBe(3)
  expect(read('numberBox', null)).toBeUndefined()
  expect(read('numberBox', '三')).toBeUndefined()
  expect(read('radio', '2', options)).toBe(2)
  expect(read('checkbox', '1,2', options)).toEqual([1, 2])
  // A value without a matching option stays as it was stored, while '2' becomes the option's own
  // 2.
  expect(read('checkbox', ['2', 'gone'], options)).toEqual([2, 'gone'])
  expect(read('select', 'a', '[{')).toBe('a')
  expect(readFields('{"type":')).toEqual([])
})

test('answers hold stored files only, and lose neither a place nor a row where a form has two such fields', () => {
  const [shelf, table] = ['书柜', '书桌'].map(title => ({ title, chang: '', kuan: '', gao: '', remark: '' }))
  // `toEqual` skips undefined keys, so `numberBox` and `office` need no mention. The second map
  // has no `lal` and must not wipe out the first one's; the shelf, held by both customize fields,
  // counts once.
  expect(
    answersOf([
      field('file', { fileList: [failed, stored] }),
      field('numberBox'),
      field('map', { name: 'home', value: '家', lal: '28,112' }),
      field('map', { name: 'office' }),
      field('customize', { name: 'one', customize: [shelf] }),
      field('customize', { name: 'two', customize: [shelf, table] }),
    ]),
  ).toEqual({ file: [stored], home: '家', lal: '28,112', one: [], two: [], customize: [shelf, table] })
})
