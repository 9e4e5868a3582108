import type { BrowserContext } from '@playwright/test'
import { moveClock, timeUntil } from '../scripts/moment'

/** What time it is in a journey: for its server, and in its windows. */
class Clock {
  private ahead = 0
  private readonly windows = new Set<BrowserContext>()
  private scripts: { dispose: () => Promise<void> }[] = []

  now = () => Date.now() + this.ahead

  begin(moment: string) {
    this.ahead = timeUntil(moment)
  }

  /** A window that a journey opens by itself has another time until it is added. */
  async add(window: BrowserContext, by = this.ahead) {
    this.windows.add(window)
    this.scripts.push(await window.addInitScript(moveClock, by))
  }

  /** Moves it on, by a number of milliseconds. */
  async forward(by: number) {
    this.ahead += by
    for (const window of this.windows) {
      await this.add(window, by)
      for (const page of window.pages()) await page.evaluate(moveClock, by)
    }
  }

  /** Another journey may use these windows at another time. */
  async end() {
    for (const script of this.scripts) await script.dispose().catch(() => {}) // closed by now
    this.scripts = []
    this.windows.clear()
  }
}

/** The one of this worker, which runs one journey at a time. */
export const clock = new Clock()
export type { Clock }
