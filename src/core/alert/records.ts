import type { Values } from '@/core/translations/expressions'

export interface AlertButton {
  label: string
  /** "red" warns, "bold" stresses. */
  classes?: string[]
  /** Enter presses it at once: what it does can be taken back. */
  autofocus?: boolean
}

export interface ActionSheetButton extends AlertButton {
  icon?: { type: 'circle'; color: string }
  /** Below the label, where it alone doesn't tell. */
  hint?: string
  callback?: () => void
}

/** The typed text is written into this record. */
export interface TextField {
  label?: string
  placeholder?: string
  value?: string
  /** The dialog can't be confirmed while this field is empty, and says so. */
  required?: boolean
}

/** The key of a text, alone or with its values, or a sentence as it is. */
export type Words = string | [key: string, values: Values]

interface Texts {
  title?: string | null
  /** HTML. */
  text?: string | null
}

interface Question extends Texts {
  /** The name of the record that the question is about. */
  subject?: string | null
}

interface TextQuestion extends Question {
  /** Why it is asked anew. A toast could wait for another one until the question is over. */
  error?: string | null
}

export interface ToastOptions extends Texts {
  /** The action that it answers, such as [record, 'save']: a newer answer to it takes its place. */
  about?: unknown[] | null
  /** In ms; -1 keeps it until `hideToast`. Without one, it stays as long as reading it takes. */
  duration?: number
}

interface Keepable {
  /** Whether a press beside it, or Escape, leaves it there: `whileUnread` (`core/page/glance`). */
  isKept?: () => boolean
}

export interface ConfirmOptions extends Question, Keepable {
  /** The text was typed by a person: its addresses become links and its line breaks show. */
  isTyped?: boolean
  classes?: string[]
  /** Without it, the box only informs. */
  button?: AlertButton | null
  cancelButtonLabel?: string
  cancelButtonClasses?: string[]
  /** A way out where both buttons lead on. */
  hasCross?: boolean
}

export interface PromptOptions extends TextQuestion {
  button?: Partial<AlertButton>
  placeholder?: string | null
  defaultValue?: string | null
  isSecret?: boolean
  /** Takes nothing else, with or without a sign. */
  isWholeNumber?: boolean
  /** What a phone's keyboard offers. */
  inputmode?: 'text' | 'email'
  clickOutsideToDismiss?: boolean
}

export interface PromptDateOptions extends Question {
  button?: Partial<AlertButton>
  placeholder?: string | null
  defaultValue?: Date | string | number | null
  /** Also asks for the hour. */
  fullDate?: boolean
  minDate?: Date | string | null
  maxDate?: Date | string | null
}

export interface PromptPeriodOptions extends Question {
  button?: Partial<AlertButton>
  placeholder?: string | null
  placeholder_end?: string | null
  defaultValue?: Date | string | number | null
}

export interface TextAreaOptions extends TextQuestion {
  inputs?: TextField[]
  textAreas?: TextField[]
  button?: Partial<AlertButton>
  cancelButtonLabel?: string
}

export interface ActionSheetOptions extends Texts, Keepable {
  buttons?: ActionSheetButton[]
  cancel?: () => void
}

interface Answers<Result> {
  confirm: (result: Result) => void
  cancel: () => void
}

type Entry<Type extends string, Options, Result> = { type: Type } & Options & Answers<Result>

export interface Period {
  start: number
  end: number
}

export type TextAreaAnswer = TextField[] | { inputs: TextField[]; textAreas: TextField[] }

export type AlertEntry =
  | ({ type: 'toast' } & Required<ToastOptions>)
  | (Entry<'confirm', Required<ConfirmOptions>, void> & { cancelBackdrop: () => void })
  | Entry<'prompt', Required<PromptOptions>, string>
  | Entry<'prompt_date', Required<PromptDateOptions>, number>
  | Entry<'prompt_period', Required<PromptPeriodOptions>, Period>
  | (Entry<'textarea', Required<TextAreaOptions>, TextAreaAnswer> & {
      cancelBackdrop: () => void
      /** Whether it holds typed text, which a click beside the dialog would lose. */
      isKept: () => boolean
    })
  | ({ type: 'actionsheet'; cancelButton: AlertButton } & Required<ActionSheetOptions>)
  | (Entry<'reaction', object, string> & { cancelButton: AlertButton })

export type AlertEntryOf<Type extends AlertEntry['type']> = Extract<AlertEntry, { type: Type }>
