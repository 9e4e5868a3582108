/*
 * Checks that the type of a PDF export may stay empty while its sources, target and user may not.
 */
import { expect, it } from 'vitest'
import { findFaults } from '@/components/ui/form/faults'
import { getFields } from './pdfExports'

it('saves an export without a type', () => {
  const config = { workspaces_target: [], workspace: null, user: null }
  expect(Object.keys(findFaults(getFields(config), config))).toEqual(['workspaces_target', 'workspace', 'user'])
})
