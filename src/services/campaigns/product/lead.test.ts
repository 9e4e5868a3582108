/*
 * Checks that startFriend carries typed texts over to a changed form by field and not just by
 * position.
 */
import { expect, it } from 'vitest'
import { startFriend } from './lead'
import type { Campaign, CampaignFormInput } from '@/services/campaigns/records'

const input = (label: string, type: CampaignFormInput['type']['type'] = 'text', options?: string[]) => ({
  id: label,
  label,
  type: { type },
  ...(options && { options }),
})
const ask = (...form: CampaignFormInput[]) => ({ form }) as Campaign

it('keeps what was typed of somebody in its field, whatever becomes of the form', () => {
  const before = startFriend({}, ask(input('Prénom'), input('Nom'), input('Jardin', 'select', ['Petit', 'Grand'])))
  const typed = { ...before, values: ['Odile', 'Fabre', 'Grand'] }
  // 'Grand' is no longer offered, Prénom has turned from text into email and Ville is new, so
  // these three become null and only Nom keeps its text.
  const now = ask(input('Jardin', 'select', ['Petit']), input('Nom'), input('Prénom', 'email'), input('Ville'))
  expect(startFriend(typed, now).values).toEqual([null, 'Fabre', null, null])
})
