import type { FormInput } from '../../server/records/workspaces'
import type { RunningServer } from '../../server/app'
import { demoWorkspaces } from '../../server/demo/workspaces'
import { measureKeys, median, pause, turns } from './measures'
import type { MeasuredPage } from './pages'

export const writingPath = `/posts/category/3/workspace/${demoWorkspaces.garden}`

/** A form of many questions, every third of which depends on the answer to the one before. */
export function addLongForm({ workspaces }: RunningServer, length = 60) {
  const workspace_form_inputs = Array.from({ length }, (_, index) => {
    const isConditional = index % 3 === 2
    return {
      id: 9000 + index,
      order: index + 1,
      type: index % 3 === 1 ? 'select' : 'text',
      label: `Question ${index + 1}`,
      label_render: '',
      values: ['Oui', 'Non'],
      require: index % 2 === 0,
      ...(isConditional && { input_condition: { id: 8999 + index, type: 'select' }, value_condition: 'Oui|Non' }),
    } as FormInput
  })
  const { id } = workspaces.forms.insert({ name: 'Long', workspace_form_inputs })
  workspaces.all.update(demoWorkspaces.garden, { formId: id })
  return id
}

export const writeButton = 'button:has(.invitation)'

/** From the press to the first field on the screen, once the pointer is over the button. */
export async function measureOpening({ page }: MeasuredPage) {
  const times = []
  for (let round = 0; round < turns(7); round++) {
    await page.hover(writeButton)
    await pause(1000)
    const time = await page.evaluate(async (selector) => {
      const start = performance.now()
      document.querySelector<HTMLElement>(selector)!.click()
      while (!document.querySelector('[role="dialog"] .editor')) await new Promise(requestAnimationFrame)
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - start
    }, writeButton)
    times.push(time)
    await page.getByRole('button', { name: 'Fermer' }).click()
    await pause(500)
  }
  return median(times)
}

/** Script, style and layout for each key, including the saving of drafts. */
export async function measureTyping(measured: MeasuredPage) {
  const { page } = measured
  await page.click(writeButton)
  for (const select of await page.locator('[role="dialog"] select').all()) await select.selectOption('Oui')
  await page.getByRole('textbox', { name: 'Question 1', exact: true }).focus()
  return measureKeys(measured)
}
