import { beforeEach, expect, test, vi, type MockInstance } from 'vitest'
import { declineSlotBooking } from '@/components/slots/decisions'
import { useSlotToken } from '@/components/slots/tokens'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { People } from '@/services/people/people'
import { User } from '@/core/user/user'
import type { PublicationSlot } from '@/services/slots/records'
import { BookSlot } from './bookSlot'
import { PlanSlot } from './planSlot'

let showToast: MockInstance<typeof Alert.showToast>
let showConfirm: MockInstance<typeof Alert.showConfirm>

beforeEach(async () => {
  setUpPlatform()
  answerRequests({})
  await Translate.use('fr')
  await Translate.complete()
  showToast = vi.spyOn(Alert, 'showToast')
  showConfirm = vi.spyOn(Alert, 'showConfirm').mockResolvedValue()
  User.user = { id: 5 } as UserRecord
  for (const name of ['book_slot', 'custom_slot']) Modal.register(toModalRecord(name))
})

const slot = () => ({ id: 9, track: { id: 2, name: 'Lettre', isAutoBooking: true }, status: 'free' }) as PublicationSlot

test('the words for a slot that is taken wait for the next one', async () => {
  const answers: Record<string, unknown> = { 'POST /slots/slot/9/booking': refuse(409, { message: 'UI_SLOT_TAKEN' }) }
  const requests = answerRequests(answers)
  BookSlot.openBookSlotModal(slot())
  BookSlot.model!.title = 'Portrait'
  await BookSlot.save()
  expect(showToast).toHaveBeenCalledTimes(1)
  await vi.waitFor(() => expect(Modal.isOpen('book_slot')).toBe(false))

  // Closed by mistake, it opens with them again.
  BookSlot.openBookSlotModal(slot())
  expect(BookSlot.model!.title).toBe('Portrait')
  BookSlot.openBookSlotModal(slot())
  expect(BookSlot.model!.title).toBe('Portrait')
  answers['POST /slots/slot/9/booking'] = {}
  await BookSlot.save()
  expect(requests.filter(({ name }) => name.startsWith('POST'))).toHaveLength(2)
  await vi.waitFor(() => expect(Modal.isOpen('book_slot')).toBe(false))
  expect(showConfirm.mock.calls[0][0].title).toContain('réservé')
  BookSlot.openBookSlotModal(slot())
  expect(BookSlot.model!.title).toBeNull()
})

const lose = () => Promise.reject(new TypeError('Failed to fetch'))
test.each([
  ['a proxy answers in its place', new Response('<html><h1>Merci</h1></html>')],
  ['the line is cut', lose],
])('a booking whose answer was lost is told as done, not as failed or taken: %s', async (_case, answer) => {
  const answers: Record<string, unknown> = {
    'POST /slots/slot/9/booking': answer,
    'GET /slots/slot/9': () => (Connection.isCut ? lose() : { ...slot(), user: { id: 5 }, title: 'Portrait' }),
    ...(answer === lose && { 'HEAD /sso_configs': lose }),
  }
  answerRequests(answers)
  BookSlot.openBookSlotModal(slot())
  BookSlot.model!.title = 'Portrait'
  const saving = BookSlot.save()
  await vi.waitFor(() => expect(Connection.isCut).toBe(answer === lose))
  delete answers['HEAD /sso_configs']
  dispatchEvent(new Event('online'))
  await saving
  await vi.waitFor(() => expect(showConfirm).toHaveBeenCalled())
  expect(showToast).not.toHaveBeenCalled()
})

test('a booking is declined again after a failure, but not once a colleague has decided', async () => {
  const answers: Record<string, unknown> = { 'GET /slots/slot/9': slot(), 'PUT /slots/slot/9/status': refuse(500) }
  const requests = answerRequests(answers)
  const ask = vi.spyOn(Alert, 'showTextArea').mockImplementation(async () => {
    if (requests.length) answers['PUT /slots/slot/9/status'] = refuse(409, { error: 'REFUSED_ACCEPTED' })
    return []
  })
  await declineSlotBooking(slot())
  const sent = requests.filter(({ name }) => name.startsWith('PUT'))
  expect([ask.mock.calls.length, sent.length]).toEqual([2, 2])
  expect(showToast.mock.calls.map(([{ text }]) => text)).toEqual([Translate.texts.REFUSED_ACCEPTED])
})

test.each([
  [403, 'Slot is expired', 'Le créneau cible est expiré'],
  [403, 'Whatever', "Impossible d'utiliser ce jeton"],
  [500, 'No slot', "Une erreur s'est produite"],
])('a token refused with %s "%s"', async (status, body, text) => {
  answerRequests({ 'PUT /slots/slot/token': new Response(body, { status }) })
  const prompt = vi.spyOn(Alert, 'showPrompt').mockResolvedValue('ABC234')
  await useSlotToken()
  expect(showToast).toHaveBeenCalledWith(expect.objectContaining({ text }))
  await useSlotToken()
  expect(prompt.mock.lastCall![0].defaultValue).toBe('ABC234')
})

test('a slow search for people ends with those that were typed last', async () => {
  const find = vi
    .spyOn(People, 'findUsersByCriteria')
    .mockImplementation(async (text) => [{ id: text.length } as UserRecord])
  const answers = await Promise.all(['lo', 'lou', 'louise'].map((text) => PlanSlot.querySearchUser(text)))
  expect(answers[2]).toEqual([{ id: 6 }])
  expect(find.mock.calls.map(([text]) => text)).toEqual(['lo', 'louise'])
})
