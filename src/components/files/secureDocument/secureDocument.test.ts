/*
 * Mounts the dialog and checks which view each type of file gets, and that of the three only the
 * PDF asks the server for its pages.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import { SecureDocument } from './secureDocument'
import SecureDocumentDialog from './SecureDocumentDialog.vue'

test.each([
  ['application/pdf', '[role=status]', 1],
  ['video/mp4', '.video-player', 0],
  ['audio/mpeg', '.video-player', 0],
])('%s that may only be looked at shows as %s, with %i requests for its pages', async (type, shown, asked) => {
  setUpPlatform()
  // This answer never comes, which holds the PDF in its waiting state, where the status shows.
  const requests = answerRequests({ 'GET /download/attachments/5/internal.json': new Promise(() => {}) })
  const app = createApp(SecureDocumentDialog)
  // This element is outside the document, yet the dialog is looked for in the document.
  app.mount(document.createElement('div'))
  SecureDocument.show({ document: { id: 5, name: 'Accueil', type } })
  await vi.waitFor(() => expect(document.querySelector(shown)).not.toBeNull())
  expect(requests).toHaveLength(asked)
  app.unmount()
  await new Promise((resolve) => setTimeout(resolve)) // whoever keeps the focus still looks where it has gone
})
