/** The buttons above the text editor, in their order. */
import type { Component } from 'vue'
import ArrowUUpLeft from '~icons/ph/arrow-u-up-left'
import ArrowUUpRight from '~icons/ph/arrow-u-up-right'
import CalendarBlank from '~icons/ph/calendar-blank'
import Eraser from '~icons/ph/eraser'
import Highlighter from '~icons/ph/highlighter'
import Image from '~icons/ph/image'
import ListBullets from '~icons/ph/list-bullets'
import ListChecks from '~icons/ph/list-checks'
import ListNumbers from '~icons/ph/list-numbers'
import Minus from '~icons/ph/minus'
import Palette from '~icons/ph/palette'
import Paragraph from '~icons/ph/paragraph'
import TextAlignCenter from '~icons/ph/text-align-center'
import TextAlignJustify from '~icons/ph/text-align-justify'
import TextAlignLeft from '~icons/ph/text-align-left'
import TextAlignRight from '~icons/ph/text-align-right'
import TextB from '~icons/ph/text-b'
import TextHOne from '~icons/ph/text-h-one'
import TextIndent from '~icons/ph/text-indent'
import TextItalic from '~icons/ph/text-italic'
import TextOutdent from '~icons/ph/text-outdent'
import TextStrikethrough from '~icons/ph/text-strikethrough'
import TextSubscript from '~icons/ph/text-subscript'
import TextSuperscript from '~icons/ph/text-superscript'
import TextUnderline from '~icons/ph/text-underline'
import Trash from '~icons/ph/trash'

/**
 * Buttons whose work is more than setting one format to one value. In a `Tool` such a word stands
 * where the others have a pair, so a check for a string tells the two kinds apart. `plain` and
 * `clear` are easily confused: the first belongs to the button that strips formatting, the second
 * to the one that empties the text.
 */
export type Action = 'date' | 'divider' | 'picture' | 'undo' | 'redo' | 'plain' | 'clear'
/** A button sets a format to a value, or does something of its own. */
type Tool = [name: string, icon: Component, does: Action | [format: string, value: unknown]]

/**
 * The values have to be ones the editor knows: `align` and `direction` are registered in editor.ts
 * with whitelists, and a value outside them is not applied. The indents are strings because they
 * are steps from the present level, not levels: '+1' takes a line from level 2 to 3, which
 * `written` turns into 6em of padding outside lists. Of the list kinds, `nest` makes an `ol` of
 * 'ordered' and a `ul` of the other two, and keeps the mark on 'unchecked' items, as that word
 * contains 'checked'.
 */
export const tools: Tool[] = [
  ['加粗', TextB, ['bold', true]],
  ['斜体', TextItalic, ['italic', true]],
  ['下划线', TextUnderline, ['underline', true]],
  ['删除线', TextStrikethrough, ['strike', true]],
  ['居中', TextAlignCenter, ['align', 'center']],
  ['左对齐', TextAlignLeft, ['align', 'left']],
  ['右对齐', TextAlignRight, ['align', 'right']],
  ['两端对齐', TextAlignJustify, ['align', 'justify']],
  ['文字颜色', Palette, ['color', '#0000ff']],
  ['背景颜色', Highlighter, ['background', '#00ff00']],
  ['日期', CalendarBlank, 'date'],
  ['清单', ListChecks, ['list', 'unchecked']],
  ['编号列表', ListNumbers, ['list', 'ordered']],
  ['项目列表', ListBullets, ['list', 'bullet']],
  ['减少缩进', TextOutdent, ['indent', '-1']],
  ['增加缩进', TextIndent, ['indent', '+1']],
  ['分割线', Minus, 'divider'],
  ['图片', Image, 'picture'],
  ['标题', TextHOne, ['header', 1]],
  ['下标', TextSubscript, ['script', 'sub']],
  ['上标', TextSuperscript, ['script', 'super']],
  ['从右到左', Paragraph, ['direction', 'rtl']],
  ['撤销', ArrowUUpLeft, 'undo'],
  ['重做', ArrowUUpRight, 'redo'],
  ['清除格式', Eraser, 'plain'],
  ['清空', Trash, 'clear'],
]
