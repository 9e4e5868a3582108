/*
 * Runs the form's checks on a blank program and expects faults for exactly these required fields,
 * in the order of the form.
 */
import { expect, it } from 'vitest'
import { findFaults } from '@/components/ui/form/faults'
import { createProgram, getFields } from './programPanel'

it('asks for what invites people, and leaves the texts of the public page to its own', () => {
  const needed = ['label', 'label_public', 'icon.name', 'sms_content', 'email_content', 'program_file']
  expect(Object.keys(findFaults(getFields({}), createProgram()))).toEqual(needed)
})
