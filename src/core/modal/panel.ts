import { later } from '@/core/later'
import { Modal } from './modal'

interface Question<Result> {
  resolve: (result: Result) => void
  reject: (reason: { message: 'closed' }) => void
}

/**
 * A dialog that always answers: `createPanel` opens it, `send` resolves the answer, and `cancel` rejects it as "closed",
 * as does every other way in which the dialog closes.
 */
export class Panel<Result = void> {
  private question: Question<Result> | null = null

  constructor(readonly modalName: string) {}

  send(result: Result) {
    this.end((question) => question.resolve(result))
  }

  cancel() {
    this.end((question) => question.reject({ message: 'closed' }))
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
    const { question } = this
    const open = () => {
      Modal.open(this.modalName)
      // By then it may belong to the next question.
      Modal.onceClosed(this.modalName, () => this.question === question && this.cancel())
    }
    // A dialog that is just closing opens again after that.
    if (Modal.isOpen(this.modalName)) later(open)
    else open()
  }
}
