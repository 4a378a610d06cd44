/** What a page tells of the fields of its edit form. */
import type { SelectOption } from '../../types/options'
import type { CheckboxSettings } from '../choose/checkbox-selector.vue'
import type { RadioSettings } from '../choose/radio-selector.vue'
import type { PickerMode } from '../choose/h-picker.vue'
import type { PathSettings } from '../choose/path-tags.vue'
import type { PictureGuide } from '../files/picture-guide.vue'

/** What a value has to fulfil, and what the user reads when it does not. The first that fails is shown. */
export type Rule<Form> = [holds: (value: any, record: Form) => unknown, message: string]

/** Something has been entered or chosen; 0 is something. */
export const filled = (value: unknown) => value !== null && value !== undefined && String(value).trim() !== ''

/** What is known of a record or place that was chosen, beside the value of its field. */
export interface Chosen {
  name?: string
  picture?: string
  /** Latitude and longitude, joined by a comma. */
  lal?: string | null
}

type Control =
  | { type?: 'text' | 'email' | 'tel' | 'digit' | 'number' | 'textarea'; maxlength?: number }
  /** Money, which stands out at the end of its line. */
  | { type: 'amount'; maxlength?: number }
  /** An address, typed or chosen on the map; its point stands in the record as `lal`. */
  | { type: 'place'; maxlength?: number }
  | { type: 'switch' }
  | { type: 'options'; options: (SelectOption & { disabled?: boolean })[] }
  /** The same for a choice on which much of the form hangs: a card for each, side by side. */
  | { type: 'cards'; options: (SelectOption & { note?: string })[] }
  | {
      type: 'picker'
      mode: PickerMode
      /** Rows that the server offers come from `useWheelRows`. */
      list?: object[]
      valKey?: string
      labelKey?: string
      defaultText?: string
      /** Where the wheel of a date stands before one is chosen; today unless set. */
      start?: string
    }
  /** One record of a list, by its id; `name` is what the form knows it by. */
  | { type: 'record'; choose: Omit<RadioSettings, 'defaultSelect'>; name?: string }
  /** Any number of them, by their ids with commas between. */
  | {
      type: 'records'
      choose: CheckboxSettings
      names?: string
      pictures?: string[]
      checkTypeId?: number
      serviceId?: number
      shopIds?: string
    }
  /** Any number of leaves of a tree, as `PathTag` records. */
  | ({ type: 'paths' } & PathSettings)
  /** Formatted text. */
  | { type: 'html' }
  /** Addresses with commas between. */
  | {
      type: 'pictures'
      count: number
      /** The first new picture takes the place of all that were stored. */
      replace?: boolean
      /** Stands in the place of a picture that is still to come, and says what it must show. */
      guide?: PictureGuide
    }
  /** A list of records of its own, each in a card that folds to one line; its `rules` judge the list. The slot of its name stands below their fields. */
  | {
      type: 'entries'
      fields: EditField[] | ((entry: any) => EditField[])
      blank: () => object
      /** What the button says that adds one; without it there is none. */
      add?: string
      /** What tells a folded entry from the others. */
      summary?: (entry: any) => string
      picture?: (entry: any) => string
      /** Quickly typed again: an entry is deleted by a swipe, without a question. */
      light?: boolean
      /** How many of them cannot be deleted. */
      atLeast?: number
      atMost?: number
    }

export type EditField<Form = any> = Control & {
  /** The record's field. A page that draws it itself does so in the slot of this name. */
  key: keyof Form & string
  label: string
  /** Begins a new card with this title; entries, which have cards of their own, only get the look of a title. */
  section?: string
  /** Small print below that title; what stands between two pairs of ** is bold. */
  intro?: string
  /** The label stands above the field instead of beside it; a long one does so by itself. */
  above?: boolean
  /** Stands beside its neighbours, three to a line; in entries only. */
  third?: boolean
  placeholder?: string
  /** Small print below the control, with bold parts like the `intro`. */
  note?: string
  /** Marked as required; without saying so, when it has to be `filled`. */
  required?: boolean
  rules?: Rule<Form>[]
  /** The value follows from another field, and can't be changed here. */
  locked?: boolean
  /** What the value belongs to. With another one the control begins anew; an upload still on its way is dropped. */
  of?: unknown
  /** What else changes in the record together with this value. */
  also?: (value: any, chosen?: Chosen) => object
}
