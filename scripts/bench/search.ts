import { measureWork, median, pause } from './measures'
import type { MeasuredPage } from './pages'

/** Script, style and layout for each key in the quick search, and how long after an answer the people in it show. */
export async function measureSearch(measured: MeasuredPage) {
  const { page } = measured
  await page.keyboard.press('Control+f')
  const field = page.getByRole('dialog').getByRole('combobox')
  await field.waitFor()
  await pause(1000)
  const text = 'une serre chaude pour les plantes'
  const work = await measureWork(measured, () => field.pressSequentially(text, { delay: 60 }), 600)
  const key = work / text.length

  const answers = []
  for (const query of ['ma', 'je', 'an', 'li', 'ca']) {
    await field.fill('')
    await page.waitForFunction(() => !document.querySelector('[role="rowgroup"]'))
    await page.evaluate(() => performance.clearResourceTimings())
    await field.fill(query)
    answers.push(
      await page.evaluate(async () => {
        while (!document.querySelector('[data-row^="users"]')) await new Promise(requestAnimationFrame)
        const shownAt = performance.now()
        await new Promise((resolve) => setTimeout(resolve, 300)) // the browser lists its requests a little later
        const [answer] = performance.getEntriesByType('resource').filter(({ name }) => name.includes('autocomplete'))
        return shownAt - (answer as PerformanceResourceTiming).responseEnd
      }),
    )
  }
  await page.close()
  return { key, answer: median(answers) }
}
