/**
 * Most forms are data: a function for each kind of field and group. `<EditDialog :fields>` draws and checks them;
 * elsewhere `<FormFields>` with `useFaults`. `components/files/fields` and the areas bring fields of their own.
 *
 * - What the server says of single fields stands beside them in an `EditDialog`; for other forms there are
 *   `sendForm` and `getRefused` (`./refused`).
 * - A web address: `link`. What an address is, for e-mail too: `core/addresses`. After a save, `tellUnknown`
 *   (`./addresses`) names e-mail addresses that nobody has.
 */
import { markRaw, type Component } from 'vue'
import Checkbox from '@/components/ui/controls/Checkbox.vue'
import Choices from '@/components/ui/controls/Choices.vue'
import ColorField from '@/components/ui/controls/ColorField.vue'
import DateField from '@/components/ui/controls/DateField.vue'
import DateTimeField from '@/components/ui/controls/DateTimeField.vue'
import LinkField from '@/components/ui/controls/LinkField.vue'
import NumberField from '@/components/ui/controls/NumberField.vue'
import PasswordField from '@/components/ui/controls/PasswordField.vue'
import Picker from '@/components/ui/controls/Picker.vue'
import RichText from '@/components/ui/controls/richText/RichText.vue'
import SelectField from '@/components/ui/controls/SelectField.vue'
import TextField from '@/components/ui/controls/TextField.vue'
import { isEmail } from '@/core/addresses'
import { t } from '@/core/translations/translate'
import FieldGroup from './FieldGroup.vue'
import FieldList from './FieldList.vue'
import FoldedFields from './FoldedFields.vue'
import LanguageFields from './LanguageFields.vue'
import LinesField from './LinesField.vue'
import TabbedFields from './TabbedFields.vue'
import TextList from './TextList.vue'

type Need = boolean | string

/** One field of a form: the member of the record that it changes, and how. */
// Fields of a form differ in their values, and a list of them is typed by its record alone.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export interface FormField<Model extends object = any> {
  /** The member, or one that lies deeper: "period.start". A group without a name changes the record itself. */
  name: string
  /** A key of the catalogue, or the text itself. */
  label: string
  hint?: string
  control: Component
  /** What the control takes besides; what depends on the record is worked out from it. */
  props?: object | ((model: Model) => object)
  /**
   * It may not stay empty, and its label has an asterisk: true, or the words that say so. Nothing else can ask for a
   * value, since `check` never sees a field that is empty.
   */
  required?: Need | ((model: Model) => Need)
  /** A field that isn't shown is not checked either, and keeps its value. */
  isShown?: (model: Model) => boolean
  /** What is wrong with what somebody has filled in, as a key or a text; nothing when it is fine. */
  check?: (value: unknown, model: Model) => string | false | null | undefined
  /** What else changes in the record when somebody changes this from what it was before. */
  onChange?: (value: unknown, model: Model, before: unknown) => void
  /** Fields within this one. */
  fields?: FormField[]
  /** The value holds a list of records, or a record for each language. */
  holds?: 'one' | 'many' | 'languages'
  /** Stands beside the next one where there is room. */
  isHalf?: boolean
}

type More<Model extends object> = Partial<
  Pick<FormField<Model>, 'hint' | 'required' | 'isShown' | 'check' | 'isHalf' | 'props' | 'onChange'>
>
export interface Option {
  name: string
  value: unknown
  /** Shown, but not to be chosen. */
  isDisabled?: boolean
}

/** A field with a control of one's own; it takes `v-model`, `label`, `hint`, `error` and `required`. */
export const field = <Model extends object>(
  name: string,
  label: string,
  control: Component,
  more: Partial<FormField<Model>> = {},
): FormField<Model> => ({ name, label, control: markRaw(control), ...more })

const createKind =
  (control: Component, props: object = {}) =>
  <Model extends object>(name: string, label: string, more: More<Model> = {}) =>
    field<Model>(name, label, control, {
      ...more,
      props: typeof more.props === 'function' ? more.props : { ...props, ...more.props },
    })

export const text = createKind(TextField)
export const longText = createKind(TextField, { rows: 4 })
export const password = createKind(PasswordField, { autocomplete: 'new-password' })
export const number = createKind(NumberField)
export const color = createKind(ColorField)
export const day = createKind(DateField)
export const dateTime = createKind(DateTimeField)
export const richText = createKind(RichText)
/** A list of short texts. */
export const texts = createKind(TextList)
/** E-mail addresses, typed or pasted one a line. */
export const lines = createKind(LinesField)
/** A box to tick. */
export const tick = createKind(Checkbox)
export const toggle = createKind(Checkbox, { isSwitch: true })

export const email = <Model extends object>(name: string, label: string, more: More<Model> = {}) =>
  text<Model>(name, label, {
    check: (value) => !isEmail(String(value)) && 'UI_NOT_AN_EMAIL',
    ...more,
    props: { type: 'email', ...more.props },
  })
export const link = createKind(LinkField)

/** Options that the client names itself, by keys or French texts. */
export const translated = <Named extends { name: string }>(options: Named[]) =>
  options.map((option) => ({ ...option, name: t(option.name) }))

type Options<Model> = Option[] | ((model: Model) => Option[])
const withOptions =
  (control: Component) =>
  <Model extends object>(name: string, label: string, options: Options<Model>, more: More<Model> = {}) =>
    field<Model>(name, label, control, {
      ...more,
      props: (model: Model) => ({
        ...(typeof more.props === 'function' ? more.props(model) : more.props),
        options: typeof options === 'function' ? options(model) : options,
      }),
    })
/** One value of a short list. */
export const select = withOptions(SelectField)
/** The same with all choices in sight; several with `props: { multiple: true }`. */
export const choices = withOptions(Choices)
/** Records out of a list; for those that the server finds, give `search` in `props`. */
export const picker = createKind(Picker)

/** Fields of one subject under a heading. With a name they belong to that member, else to the record itself. */
export const group = <Model extends object>(
  label: string,
  fields: FormField[],
  more: Partial<FormField<Model>> = {},
): FormField<Model> => field<Model>('', label, FieldGroup, { fields, holds: 'one', ...more })

/** Fields that people seldom need, behind a line that opens them. */
export const folded = (label: string, fields: FormField[]): FormField =>
  field('', label, FoldedFields, { fields, holds: 'one' })

/** Groups of a long form, each behind its tab. */
export const tabbed = <Model extends object>(
  label: string,
  groups: FormField[],
  more: Partial<FormField<Model>> = {},
): FormField<Model> => field<Model>('', label, TabbedFields, { fields: groups, holds: 'one', ...more })

/** A list within the record: each entry has the same fields. `props.blank` makes a new one. */
export const list = <Model extends object>(
  name: string,
  label: string,
  fields: FormField[],
  more: Partial<FormField<Model>> & {
    props: { blank: () => unknown; addLabel?: string; isSortable?: boolean; cantAdd?: boolean }
  },
): FormField<Model> => field<Model>(name, label, FieldList, { fields, holds: 'many', ...more })

/** The same fields once for each language, behind tabs: the member holds a record by language code. */
export const languages = <Model extends object>(
  name: string,
  fields: FormField[],
  more: Partial<FormField<Model>> & { props: { codes: string[] } | ((model: Model) => { codes: string[] }) },
): FormField<Model> => field<Model>(name, '', LanguageFields, { fields, holds: 'languages', ...more })
