import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { User } from '@/core/user/user'
import type { PublicationSlot, SlotStatus } from '@/services/slots/records'
import { getSlotActions } from './actions'

const me = { id: 1, first_name: 'Ana', last_name: 'Roy' }
const other = { ...me, id: 2 }

function getLabels(status: SlotStatus, who: string) {
  User.user = me as never
  const track = { id: 1, name: '', trackWorkspaceAdmins: [who.includes('admin') ? me : other] }
  const slot = { id: 1, status, track, user: who.includes('holder') ? me : other } as PublicationSlot
  return getSlotActions(slot)
    .map(({ label }) => label)
    .join(' ')
}

const free = 'UPDATE_DEADLINE SLOT_BOOK SLOT_USER_ASSIGN DELETE_SLOT FREE_SLOT'
const manage = 'UPDATE_DEADLINE DELETE_SLOT CLONE_SLOT FREE_SLOT'

test.each<[string, SlotStatus, string]>([
  ['admin', 'free', free],
  ['admin', 'waiting_for_validation', `ACCEPT DECLINE ${manage}`],
  ['admin', 'ready_to_post', manage],
  ['admin', 'posted', 'UPDATE_DEADLINE DELETE_SLOT FREE_SLOT'],
  ['admin', 'expired', ''],
  ['admin and holder', 'waiting_for_post', `${manage} SLOT_MODIFY_DESCRIPTION`],
  ['holder', 'free', 'SLOT_BOOK SLOT_MODIFY_DESCRIPTION'],
  ['holder', 'waiting_for_validation', 'FREE_SLOT SLOT_MODIFY_DESCRIPTION'],
  ['holder', 'waiting_for_review', 'FREE_SLOT SLOT_MODIFY_DESCRIPTION'],
  ['holder', 'posted', ''],
  ['holder', 'expired', ''],
  ['anybody', 'free', 'SLOT_BOOK'],
  ['anybody', 'waiting_for_post', ''],
])('%s may, while a slot is %s: %s', (who, status, labels) => {
  expect(getLabels(status, who)).toBe(labels)
})

test('no deadline that has passed ends a slot by mistake', async () => {
  vi.useFakeTimers({ now: new Date(2027, 5, 16, 10, 20), toFake: ['Date'] })
  const ask = vi.spyOn(Alert, 'showPromptDate').mockRejectedValue(new Error('cancel'))
  User.user = me as never
  const slot = {
    id: 1,
    status: 'waiting_for_post',
    track: { id: 1, name: '', trackWorkspaceAdmins: [me] },
    user: other,
  }
  const actions = getSlotActions(slot as unknown as PublicationSlot)
  await actions.find(({ label }) => label === 'UPDATE_DEADLINE')!.run(slot as unknown as PublicationSlot)
  expect(ask.mock.calls[0][0].minDate).toEqual(new Date(2027, 5, 16, 11))
  vi.useRealTimers()
})
