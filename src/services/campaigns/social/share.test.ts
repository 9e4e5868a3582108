/*
 * Checks that a title stored with HTML entities is shared as plain characters. The record passes
 * through campaignShape first, which decodes it, since getShare only picks fields.
 */
import { expect, it } from 'vitest'
import { campaignShape } from '@/services/campaigns/records'
import { getShare } from './share'

it('shares the title of a page as people read it, however the server keeps it', () => {
  const link = { id: 2, url: 'https://orival.test/ete', title: 'L&#039;&eacute;t&eacute; &amp; nous' }
  const campaign = campaignShape.read({ id: 1, type: 'social', link, user_link: 'https://orival.test/s/4' })!
  expect(getShare(campaign)).toEqual({ link: 'https://orival.test/s/4', text: "L'été & nous" })
})
