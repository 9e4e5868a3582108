/*
 * Checks what somebody can do with a file in the list of documents: whether opening it shows or
 * downloads it, and which actions the menu offers. The rights come from the person's roles, the
 * settings of the workspace and the post, so each case of the table sets these three and names the
 * labels that are left.
 */
import { expect, it, vi } from 'vitest'
import { SecureDocument } from '@/components/files/secureDocument/secureDocument'
import { createPost, takeAlert } from '@/components/posts/post/testing'
import { setUpPlatform } from '@/core/config/setup'
import { registerActions } from '@/core/navbar/actions'
import { RoleStore } from '@/core/roles'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Attachment } from '@/services/files/attachment/attachment'
import type { DocumentItem } from '@/services/posts/records'
import { openAttachment, showDocumentActions } from './documents'

it('shows a document that may only be looked at page by page, and fetches any other', () => {
  setUpPlatform()
  // The download is replaced, so that nothing is fetched; both spies count their calls.
  const [show, download] = [vi.spyOn(SecureDocument, 'show'), vi.spyOn(Attachment, 'download').mockResolvedValue()]
  const attachment = { id: 5, name: 'tarifs.pdf', type: 'application/pdf' }
  const open = (security_level: number) => openAttachment({ attachment, post: { security_level } } as DocumentItem)
  open(2)
  expect([show.mock.calls.length, download.mock.calls.length]).toEqual([0, 1])
  open(3)
  // Level 3 goes to the viewer, while the count of downloads stays at the 1 that level 2 has
  // caused.
  expect([show.mock.lastCall, download.mock.calls.length]).toEqual([[{ document: attachment }], 1])
})

/**
 * In the order of the menu, which the comparison checks too; `without` keeps that order.
 */
const every = ['ACTION_RENAME', 'VIEW_RELATED_POST', 'POST_EDIT', 'ACTION_MOVE', 'POST_DELETE']
const without = (...labels: string[]) => every.filter((label) => !labels.includes(label))
/**
 * Cases without this setting show what it adds: a manager loses only POST_EDIT, while deleting and
 * moving stay.
 */
const isOpen = { allow_workspace_admin_to_edit_all_posts: true }

it.each<[string, roles: string[], workspace: object, post: object, labels: string[]]>([
  ['a colleague', [], isOpen, {}, ['VIEW_RELATED_POST']],
  ['a manager', ['4_ADMIN'], isOpen, {}, every],
  ['an owner who is no manager', [], { ...isOpen, owner: { id: 1 } }, {}, every],
  ['a manager who may only correct their own', ['4_ADMIN'], {}, {}, without('POST_EDIT')],
  ['a manager, while posts are frozen', ['4_ADMIN'], { not_editable: true }, {}, without('POST_EDIT', 'POST_DELETE')],
  ['the author', [], {}, { user: { id: 1 } }, every],
  ['the author of a closed post', [], {}, { user: { id: 1 }, post_status: { final: true } }, without('POST_EDIT')],
])('offers %s what the data feed lets them do with a file', (_name, roles, workspace, post, labels) => {
  setUpPlatform()
  registerActions({ openComposer() {} })
  // The id 1 is what makes this person the owner or the author in the cases that name a user with
  // the same id.
  User.user = { id: 1 } as UserRecord
  RoleStore.replace(roles)
  const whole = createPost(post)
  // Adds the settings to the workspace that `createPost` has made, and keeps its other fields.
  // Passing a workspace among the changes of the post could lose them.
  Object.assign(whole.workspace, workspace)
  showDocumentActions({ type: 'attachment', attachment: { id: 5 }, post: whole } as DocumentItem, () => {})
  const offered = takeAlert('actionsheet').buttons.map(({ label }) => label)
  // Downloading comes first in each case, whatever the person may do with the post.
  expect(offered).toEqual(['DOWNLOAD_ATTACHMENT', ...labels])
})
