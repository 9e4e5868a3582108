/*
 * Checks which dates a slot shows, those of the slot or of its post, and who may move a post. The
 * slots are bare records with just the fields these functions read.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { PublicationSlot, SlotStatus } from '@/services/slots/records'
import { canChangeDate, getSlotDate } from './slotDate'

beforeEach(async () => {
  setUpPlatform()
  answerRequests({})
  // The expected texts are French, so the translations must be complete before a test starts.
  await Translate.use('fr')
  await Translate.complete()
  // A new record each time: the administrator of the last test doesn't carry over.
  User.user = { id: 5 } as UserRecord
})

const slot = (status: SlotStatus, post?: object, endsAt = '2026-12-28 18:30:00') =>
  ({ id: 1, status, startsAt: '2026-12-28 09:00:00', endsAt, post }) as PublicationSlot
const write = (shown: PublicationSlot) => {
  const { label, text } = getSlotDate(shown)
  // Dates are joined by no-break spaces; plain ones keep the expectations readable.
  return [label, text.replaceAll('\u00a0', ' ')]
}

test('tells the slot until its post is handed in, then the post', () => {
  const post = { postdated_at: '2026-12-28 10:00:00', created_at: '2026-12-24 08:00:00' }
  expect(write(slot('free'))).toEqual(['SLOT_DATE', 'lundi 28 déc. 09:00 à 18:30'])
  expect(write(slot('expired', undefined, '2027-01-03 23:30:00'))).toEqual([
    'SLOT_DATE_EXPIRED',
    'lundi 28 déc. 09:00 au dimanche 03 janv. 23:30',
  ])
  // A draft isn't handed in: its post is there, but the slot is told.
  expect(write(slot('post_is_draft', post))[0]).toBe('SLOT_DATE')
  expect(write(slot('ready_to_post', post))).toEqual(['SLOT_DATE_READY_TO_POST', 'lundi 28 déc. 10:00'])
  // Once posted, `created_at` counts, the 24th, and no longer the wished date, the 28th.
  expect(write(slot('posted', post))).toEqual(['SLOT_DATE_POSTED', 'jeudi 24 déc. 08:00'])
})

test('a post that would miss its slot can be moved; one in its place by administrators, once approved', () => {
  // The slot runs from 09:00 to 18:30 on the 28th: 10:00 that day is inside, the 29th is too late.
  const [inside, outside] = ['2026-12-28 10:00:00', '2026-12-29 10:00:00'].map((postdated_at) => ({ postdated_at }))
  expect(canChangeDate(slot('waiting_for_review', outside))).toBe(true)
  expect(canChangeDate(slot('ready_to_post', inside))).toBe(false)
  User.user!.isTrackAdmin = true
  expect(canChangeDate(slot('ready_to_post', inside))).toBe(true)
  expect(canChangeDate(slot('waiting_for_review', inside))).toBe(false)
})
