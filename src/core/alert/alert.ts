import { shallowReactive } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { t } from '@/core/translations/translate'
import { AlertQueue } from './queue'
import type {
  ActionSheetOptions,
  AlertEntry,
  ConfirmOptions,
  Period,
  PromptDateOptions,
  PromptOptions,
  PromptPeriodOptions,
  TextAreaAnswer,
  TextAreaOptions,
  TextField,
  ToastOptions,
} from './records'

const untold = { title: null, subject: null, text: null }

/** Long enough to notice a message and to read it, in ms. */
const getReadingTime = (...texts: (string | null)[]) => Math.max(3000, 1000 + 60 * texts.join(' ').length)

/** Toasts and small dialogs, shown in the order in which they were asked for. */
class AlertService extends AlertQueue {
  showToast({ title = null, text = null, duration = getReadingTime(title, text), about = null }: ToastOptions) {
    if (about) this.dropToast(about)
    this.add({ type: 'toast', title, text, duration, about })
  }

  /** Resolves on the confirm button; rejects with "cancel", or "cancelBackdrop" for a click beside the box. */
  showConfirm(options: ConfirmOptions) {
    return this.ask<void>((confirm, reject) => ({
      type: 'confirm',
      ...untold,
      isTyped: false,
      classes: [],
      button: null,
      cancelButtonLabel: t('POST_DIALOG_CLOSE'),
      cancelButtonClasses: [],
      hasCross: false,
      isKept: () => false,
      ...options,
      confirm,
      cancel: () => reject('cancel'),
      cancelBackdrop: () => reject('cancelBackdrop'),
    }))
  }

  showPrompt(options: PromptOptions) {
    return this.ask<string>((confirm, reject) => ({
      type: 'prompt',
      ...untold,
      error: null,
      button: {},
      placeholder: null,
      defaultValue: null,
      isSecret: false,
      isWholeNumber: false,
      inputmode: 'text',
      clickOutsideToDismiss: true,
      ...options,
      confirm,
      cancel: () => reject('cancel'),
    }))
  }

  /** Resolves with Unix seconds. */
  showPromptDate(options: PromptDateOptions) {
    return this.ask<number>((confirm, reject) => ({
      type: 'prompt_date',
      ...untold,
      button: {},
      placeholder: null,
      defaultValue: null,
      fullDate: false,
      minDate: null,
      maxDate: null,
      ...options,
      confirm,
      cancel: () => reject('cancel'),
    }))
  }

  showPromptPeriod(options: PromptPeriodOptions) {
    return this.ask<Period>((confirm, reject) => ({
      type: 'prompt_period',
      ...untold,
      button: {},
      placeholder: null,
      placeholder_end: null,
      defaultValue: null,
      ...options,
      confirm,
      cancel: () => reject('cancel'),
    }))
  }

  /** Resolves with the text areas, or with both lists when there are single-line inputs too. */
  showTextArea(options: TextAreaOptions & { inputs: TextField[] }): Promise<Exclude<TextAreaAnswer, TextField[]>>
  showTextArea(options: TextAreaOptions & { inputs?: undefined }): Promise<TextField[]>
  showTextArea(options: TextAreaOptions) {
    const fields = [...(options.inputs ?? []), ...(options.textAreas ?? [])]
    const getTexts = () => fields.map(({ value }) => value || '').join('\0')
    const before = getTexts()
    return this.ask<TextAreaAnswer>((confirm, reject) => ({
      type: 'textarea',
      ...untold,
      error: null,
      inputs: [],
      textAreas: [],
      button: {},
      cancelButtonLabel: t('TAG_DELETE_CONFIRM_CANCEL'),
      ...options,
      confirm,
      cancel: () => reject('cancel'),
      cancelBackdrop: () => reject('cancelBackdrop'),
      isKept: () => getTexts() !== before,
    }))
  }

  showActionSheet({
    title = null,
    text = null,
    buttons = [],
    cancel = () => {},
    isKept = () => false,
  }: ActionSheetOptions) {
    const cancelButton = { label: t('TAG_DELETE_CONFIRM_CANCEL') }
    this.add({ type: 'actionsheet', title, text, buttons, cancel, isKept, cancelButton })
  }

  /** Resolves with the chosen emoji. */
  showReactions() {
    return this.ask<string>((confirm, reject) => ({
      type: 'reaction',
      cancelButton: { label: t('TAG_DELETE_CONFIRM_CANCEL') },
      confirm,
      cancel: () => reject('cancel'),
    }))
  }

  /** Removes the toast that was shown with a duration of -1. */
  hideToast() {
    Broadcast.dispatch('alert:toast:hide')
  }

  private ask<Result>(describe: (confirm: (result: Result) => void, reject: (message: string) => void) => AlertEntry) {
    return new Promise<Result>((resolve, reject) => {
      this.add(describe(resolve, (message) => reject(new Error(message))))
    })
  }

  private add(entry: AlertEntry) {
    this.enqueue(entry)
    Broadcast.dispatch('alert:added')
  }
}

export const Alert = shallowReactive(new AlertService()) as AlertService

/** Whether a promise was rejected by somebody who changed their mind, not by a failure. */
export const isCancelled = (error: unknown) =>
  ['cancel', 'cancelBackdrop', 'closed'].includes((error as { message?: string } | undefined)?.message ?? '')
