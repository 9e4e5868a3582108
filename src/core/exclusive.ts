import { reactive } from 'vue'

/** Runs one action at a time and ignores calls meanwhile, so that a double press doesn't send twice. */
class Exclusive {
  isBusy = false

  async run(action: () => Promise<unknown>) {
    if (this.isBusy) return
    this.isBusy = true
    try {
      await action()
    } finally {
      this.isBusy = false
    }
  }
}

export const createExclusive = () => reactive(new Exclusive()) as Exclusive
