/*
 * Follows a draft through startCandidate and toApplication while the campaign or its questions
 * change.
 */
import { expect, it } from 'vitest'
import { startCandidate, toApplication } from './candidate'
import type { Campaign } from '@/services/campaigns/records'

const nantes = {
  id: 1,
  zones_list: ['Nantes', 'Toute la France'],
  custom_inputs: [{ label: 'Permis', type: 'text' }],
} as Campaign

it('takes a candidate on to another campaign, without the answers that only the first one asks for', () => {
  const begun = startCandidate({ first_name: ' Lise ', zone: 'Nantes' }, nantes)
  // The spaces show that answers are trimmed as well as the candidate's own texts.
  begun.custom_inputs![0].value = ' B '
  expect(toApplication(begun, nantes)).toMatchObject({
    first_name: 'Lise',
    zone: 'Nantes',
    recruitmentCampaignId: 1,
    custom_inputs: { 0: { label: 'Permis', value: 'B' } },
  })

  // No zones, a single zone, which offers no choice, and two zones without Nantes: each resets the
  // zone to '-1'.
  for (const zones_list of [undefined, ['Nantes'], ['Lyon', 'Paris']]) {
    const other = { id: 2, zones_list } as Campaign
    const sent = toApplication(startCandidate(begun, other), other)
    expect(sent).toMatchObject({ first_name: 'Lise', zone: '-1' })
    // startCandidate still carries the old answers along in the draft; toApplication is what
    // leaves them out.
    expect(sent).not.toHaveProperty('custom_inputs')
  }
})

it('keeps each answer with what was asked while the manager changes what that is', () => {
  const job = (...custom_inputs: object[]) => ({ id: 1, custom_inputs }) as Campaign
  const begun = startCandidate({}, job({ label: 'Permis', type: 'select', options: ['A', 'B'] }, { label: 'Ville' }))
  Object.assign(begun.custom_inputs![0], { value: 'B' })
  Object.assign(begun.custom_inputs![1], { value: 'Rezé' })
  const licence = (...options: string[]) => ({ label: 'Permis', type: 'select', options })
  const read = (campaign: Campaign) =>
    Object.values(startCandidate(begun, campaign).custom_inputs ?? {}).map(({ value }) => value)
  // 'Dès le' now stands where Permis was but starts empty, while the other two answers follow
  // their labels to new positions. 'B' stays because it is still offered.
  expect(read(job({ label: 'Dès le' }, { label: 'Ville' }, licence('B', 'C')))).toEqual(['', 'Rezé', 'B'])
  // 'B' is no longer an option, so the select has no choice.
  expect(read(job(licence('Oui', 'Non')))).toEqual([undefined])
  // Two fields may be called the same.
  begun.custom_inputs![0].label = 'Ville'
  // With equal labels, the position decides which answer belongs to which field.
  expect(read(job({ label: 'Ville' }, { label: 'Ville' }))).toEqual(['B', 'Rezé'])
})
