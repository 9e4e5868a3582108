/*
 * Checks how values begun for a form about an acquaintance move to a changed form, and which of
 * them land in `CampaignForm.lost`.
 */
import { expect, test } from 'vitest'
import type { Campaign, CampaignFormInput } from '@/services/campaigns/records'
import { CampaignForm } from './campaignForm'
import { takeUpFriend } from './followQuestions'

test('a choice that the form about an acquaintance no longer offers is told like the text of a deleted field', () => {
  const toInput = (id: number, label: string, type: string, options?: string[]) =>
    ({ id, label, type: { type }, options }) as CampaignFormInput
  const name = toInput(1, 'Nom', 'text')
  const begun = {
    inputs: [name, toInput(2, 'Ville', 'select'), toInput(3, 'Taille', 'select'), toInput(4, 'Note', 'text')],
    values: ['Alix', 'Nantes', 'M', 'À rappeler'],
  }
  // Nantes is still offered, M isn't among S and L, and field 4 is gone: two texts are lost.
  const form = [name, toInput(2, 'Ville', 'select', ['Nantes', 'Lyon']), toInput(3, 'Taille', 'select', ['S', 'L'])]
  // The list is shared and only added to, so it has to start empty.
  CampaignForm.lost = []
  expect(takeUpFriend({ form } as Campaign, begun).values).toEqual(['Alix', 'Nantes', null])
  expect(CampaignForm.lost).toEqual([
    { title: 'Taille', text: 'M' },
    { title: 'Note', text: 'À rappeler' },
  ])
})
