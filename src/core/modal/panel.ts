import { later } from '@/core/later'
import { Modal } from './modal'

/** A dialog that answers: `createPanel` opens it, `send` resolves the answer, `cancel` rejects it. */
export class Panel<Result = void> {
  private answer: { resolve: (result: Result) => void; reject: (reason: { message: 'closed' }) => void } | null = null

  constructor(readonly modalName: string) {}

  send(result: Result) {
    Modal.close(this.modalName)
    this.answer?.resolve(result)
    this.answer = null
  }

  cancel() {
    Modal.close(this.modalName)
    this.answer?.reject({ message: 'closed' })
    this.answer = null
  }

  /** Rejects a question that is still open. With `opensNow` false, the caller opens the dialog later with `open`. */
  protected ask(opensNow = true) {
    this.answer?.reject({ message: 'closed' })
    return new Promise<Result>((resolve, reject) => {
      this.answer = { resolve, reject }
      if (opensNow) this.open()
    })
  }

  protected open() {
    const open = () => Modal.open(this.modalName)
    // A dialog that is just closing opens again after that.
    if (Modal.isOpen(this.modalName)) later(open)
    else open()
  }
}
