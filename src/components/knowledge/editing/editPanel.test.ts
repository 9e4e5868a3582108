/*
 * Checks what becomes of a half-written category when its panel is left and then opened again on a
 * record that has gained a description.
 */
import { expect, it, vi } from 'vitest'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { User } from '@/core/user/user'
import type { ResourceCategory } from '@/services/knowledge/sharedDocuments/records'
import { SharedDocumentCategory as Panel } from '@/components/knowledge/resourcePanels/categoryPanel'

it('keeps what is written when the session ends, and lays it over what others have changed since', () => {
  Object.assign(User, { user: { id: 1 } })
  const isLoggedIn = vi.spyOn(User, 'isLoggedIn')
  Modal.register(toModalRecord(Panel.modalName))
  const open = (more: Partial<ResourceCategory> = {}) => {
    Panel.createPanel({ categoryModel: { id: 5, name: 'Marque', ...more } }).catch(() => {})
    return Panel.model!
  }

  // Signed out, 'La marque' survives leave() and comes back beside the new description; signed in,
  // leave() drops it and the stored 'Marque' returns.
  for (const [isIn, name] of [
    [false, 'La marque'],
    [true, 'Marque'],
  ] as const) {
    open().name = 'La marque'
    isLoggedIn.mockReturnValue(isIn)
    Panel.leave()
    expect(open({ description: 'Nouveau' })).toMatchObject({ name, description: 'Nouveau' })
  }
})
