import type { Locator } from '@playwright/test'
import { expect } from './fixtures'

/** A photo of the device becomes a part of the text, and makes it long. */
async function pastePhoto(text: Locator) {
  await text.evaluate(async (element) => {
    const surface = new OffscreenCanvas(640, 480)
    const context = surface.getContext('2d')!
    const photo = context.createImageData(640, 480)
    for (let index = 0; index < photo.data.length; index++) photo.data[index] = ((index * index) % 251) | 128
    context.putImageData(photo, 0, 0)
    const clipboardData = new DataTransfer()
    clipboardData.items.add(new File([await surface.convertToBlob()], 'photo.png', { type: 'image/png' }))
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await expect(text.locator('img').last()).toBeVisible()
}

/** Becomes the editor as soon as that is there. */
async function begin(field: Locator) {
  await field.focus()
  await expect(field.page().locator('textarea:focus')).toHaveCount(0)
}

async function choose(picker: Locator) {
  await picker.click()
  await picker.page().getByRole('option').first().click()
  await picker.page().keyboard.press('Tab')
}

async function write(text: Locator) {
  await text.click()
  await text.press('Control+End')
  await text.pressSequentially('Un texte')
  if (await text.evaluate((element) => element.closest('.box')!.querySelector('.icon-picture'))) await pastePhoto(text)
}

/** Each date comes after the one before it, as an end does. Nobody is born in the future. */
async function fillDate(field: Locator) {
  const place = await field.evaluate((element) =>
    [...element.closest('form')!.querySelectorAll('input[aria-haspopup=dialog]')].indexOf(element),
  )
  const year = /naissance/.test((await field.getAttribute('placeholder')) ?? '') ? 1980 : 2027
  await field.fill(`${10 + place}/12/${year}`)
}

/** How each kind of field is filled in, by what tells it from the others. */
const kinds: Record<string, (field: Locator) => Promise<unknown>> = {
  'input[type=checkbox]:not(:checked)': (box) => box.dispatchEvent('click'),
  select: async (select) => select.selectOption({ index: (await select.locator('option').count()) - 1 }),
  'input[role=spinbutton]': (field) => field.fill('5'),
  'input[type=email]': (field) => field.fill('lise@exemple.test'),
  '.swatch + input': (field) => field.fill('#30ccd6'),
  'input[aria-haspopup=dialog]': fillDate,
  'input.input:is([type=text], :not([type])):not([role])': (field) => field.fill('Un nom assez long '.repeat(40)),
  // Some take an address on each line.
  'textarea:not(.writing)': (field) => field.fill('employee@demo.test\n'.repeat(400)),
  '[role=combobox][aria-required=true]': choose,
  'textarea.writing': begin,
  '[role=textbox][aria-multiline]:not([aria-readonly])': write,
}

/** Fills in whatever a form offers, also what appears on the way. Choices that can be left out stay as they are. */
export async function fillIn(form: Locator) {
  await form.locator('.field, .choice').filter({ visible: true }).first().waitFor()
  for (let isNew = true; isNew;) {
    isNew = false
    for (const [kind, fill] of Object.entries(kinds)) {
      const fields = form.locator(`:is(${kind}):not(:disabled, [readonly], [data-filled])`).filter({ visible: true })
      while (await fields.count()) {
        const field = await fields.first().elementHandle()
        await fill(fields.first())
        await field!.evaluate((element) => (element as HTMLElement).setAttribute('data-filled', ''))
        isNew = true
      }
    }
  }
}
