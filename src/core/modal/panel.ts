/**
 * To open a dialog, call its service, which extends `Panel` and is made with the dialog's name. Its component holds one
 * `Modal`, and its area's `dialogs.ts` names it, so that the root mounts it on its first opening.
 *
 * - `mayClose` asks before something is thrown away; `mayGo` (`components/ui/editing/closing`) says what becomes
 *   of a dialog that is being sent.
 * - A backdrop of its own has the attribute `data-backdrop`, so that a second press doesn't close what the first has
 *   opened.
 * - Of several steps: `step` on its `Modal`, and `beginStep` (`core/shell/focus`) on a page, lead to each one's
 *   heading, or to what has `data-start`. What has the focus and goes, as a deleted row, leaves it to its neighbour by
 *   itself.
 * - Its first field gets the focus, and what is typed while the dialog's code loads; `holdTyping` (`./typingAhead`)
 *   does so for any other field.
 */
import { reactive } from 'vue'
import { later } from '@/core/later'
import { Modal } from './modal'

interface Question<Result> {
  resolve: (result: Result) => void
  reject: (reason: { message: 'closed' }) => void
}

/** One question of a dialog. Its answer may come late, when the dialog is gone or open for something else. */
export interface Held<Result> {
  isOpen: () => boolean
  /** These two end that question, and no other. */
  send: (result: Result) => void
  cancel: () => void
}

/**
 * A dialog that always answers: `createPanel` opens it, `send` resolves the answer, and `cancel` rejects it as "closed",
 * as does every other way in which the dialog closes.
 */
export class Panel<Result = void> {
  private question: Question<Result> | null = null

  constructor(readonly modalName: string) {
    return reactive(this) as this
  }

  send(result: Result) {
    this.end((question) => question.resolve(result))
  }

  cancel() {
    this.end((question) => question.reject({ message: 'closed' }))
  }

  /** The question that is open now, for whoever answers it late. */
  hold(): Held<Result> {
    const { question } = this
    const isOpen = () => question !== null && this.question === question
    return {
      isOpen,
      send: (result) => void (isOpen() && this.send(result)),
      cancel: () => void (isOpen() && this.cancel()),
    }
  }

  /** Drops what belongs to a question, once that is over. */
  protected forget() {}

  private end(answer: (question: Question<Result>) => void) {
    const { question } = this
    this.question = null
    Modal.close(this.modalName)
    this.forget()
    if (question) answer(question)
  }

  /** Rejects a question that is still open. With `opensNow` false, the caller opens the dialog later with `open`. */
  protected ask(opensNow = true) {
    this.question?.reject({ message: 'closed' })
    return new Promise<Result>((resolve, reject) => {
      this.question = { resolve, reject }
      if (opensNow) this.open()
    })
  }

  protected open() {
    const { cancel } = this.hold()
    const open = () => {
      Modal.open(this.modalName)
      Modal.onceClosed(this.modalName, cancel)
    }
    // A dialog that is just closing opens again after that.
    if (Modal.isOpen(this.modalName)) later(open)
    else open()
  }
}
