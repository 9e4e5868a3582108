/*
 * Mounts each control under a parent that ignores changes until `isTaken` is set, then presses it
 * twice. The first press must leave the control as stored, and the second must reach the model.
 * What is drawn is read from the elements' own `checked` and `selected`, because a browser changes
 * these on a press whatever the props say.
 */
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref, type Component } from 'vue'
import Checkbox from './Checkbox.vue'
import Choices from './Choices.vue'
import SelectField from './SelectField.vue'

const options = ['daily', 'weekly', 'never'].map((value) => ({ name: value, value }))
const getChosen = (page: Element) =>
  [...page.querySelectorAll<HTMLInputElement & HTMLOptionElement>('input, option')].map((each) =>
    Boolean(each.matches('option') ? each.selected : each.checked),
  )

test.each<[string, Component, unknown, unknown, boolean[], boolean[]]>([
  ['a switch', Checkbox, false, true, [false], [true]],
  ['one of several', Choices, 'daily', 'never', [true, false, false], [false, false, true]],
  ['a list', SelectField, 'daily', 'never', [true, false, false], [false, false, true]],
])('%s shows what is stored once its change was refused', async (_, control, stored, wanted, before, after) => {
  const [model, isTaken] = [ref(stored), ref(false)]
  const take = (value: unknown) => isTaken.value && (model.value = value)
  const page = document.body.appendChild(document.createElement('div')) // only there a click changes anything
  const props = () => ({ label: 'Mails', options, modelValue: model.value, 'onUpdate:modelValue': take })
  createApp({ render: () => h(control, props()) }).mount(page)
  async function press() {
    // Setting `selectedIndex` from a script fires no event, so the change is sent by hand.
    const list = page.querySelector('select')
    if (list) {
      list.selectedIndex = 2
      list.dispatchEvent(new Event('change', { bubbles: true }))
    } else page.querySelector<HTMLInputElement>('label:last-of-type input')!.click()
    // One tick may not be enough: a handler such as that of `vStored` puts the stored state back
    // in a tick of its own.
    await nextTick()
    await nextTick()
    return getChosen(page)
  }
  expect(getChosen(page)).toEqual(before)
  expect(await press()).toEqual(before)
  isTaken.value = true
  expect(await press()).toEqual(after)
  expect(model.value).toBe(wanted)
})
