/*
 * Renders three fields whose stored answer is missing from the values on offer, and reads back
 * what each one shows as chosen.
 */
import { expect, test } from 'vitest'
import { createApp, h } from 'vue'
import { provideEditor } from '@/components/composer/editor/editor'
import ProfileContentField from '@/components/people/profile/edit/ProfileContentField.vue'
import { setUpPlatform } from '@/core/config/setup'
import type { ProfileContent } from '@/services/people/profile/records'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import ChoiceInput from './ChoiceInput.vue'
import SelectInput from './SelectInput.vue'

test('an answer that the form no longer offers still shows as the one that the post or profile has', () => {
  setUpPlatform()
  const input = { id: 1, type: 'select', values: ['Oui'] } as WorkspaceFormInput
  const props = { modelValue: 'Non', input, field: { label: 'Accord' } }
  const content: ProfileContent = { id: 1, field_name: 'Site', type: 'select', values: ['Lyon'], value: 'Nice' }
  const fields = () => [h(SelectInput, props), h(ChoiceInput, props), h(ProfileContentField, { content })]
  const setup = () => (provideEditor({}), fields)
  const box = document.createElement('div')
  createApp({ setup }).mount(box)
  // A select reports the value of its chosen option, and a radio button is found only if checked.
  // Were "Non" not added beside "Oui", the select would give another value and the choice would be
  // missing from the list.
  const shown = [...box.querySelectorAll<HTMLInputElement>('select, input:checked')].map(({ value }) => value)
  expect(shown).toEqual(['Non', 'Non', 'Nice'])
})
