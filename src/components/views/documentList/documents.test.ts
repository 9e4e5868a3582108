import { expect, it, vi } from 'vitest'
import { SecureDocument } from '@/components/files/secureDocument/secureDocument'
import { setUpPlatform } from '@/core/config/setup'
import { Attachment } from '@/services/files/attachment/attachment'
import type { DocumentItem } from '@/services/posts/records'
import { openAttachment } from './documents'

it('shows a document that may only be looked at page by page, and fetches any other', () => {
  setUpPlatform()
  const [show, download] = [vi.spyOn(SecureDocument, 'show'), vi.spyOn(Attachment, 'download').mockResolvedValue()]
  const attachment = { id: 5, name: 'tarifs.pdf', type: 'application/pdf' }
  const open = (security_level: number) => openAttachment({ attachment, post: { security_level } } as DocumentItem)
  open(2)
  expect([show.mock.calls.length, download.mock.calls.length]).toEqual([0, 1])
  open(3)
  expect([show.mock.lastCall, download.mock.calls.length]).toEqual([[{ document: attachment }], 1])
})
