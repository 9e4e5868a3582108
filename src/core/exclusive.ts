import { reactive } from 'vue'

/** Does one thing at a time: what is asked for meanwhile is left out, so that no press sends twice. */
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
