/*
 * Opens a panel for a card's post and writes the answer back, to the card's tags or to the post's
 * summary and its image. A closed panel changes nothing.
 */
import { isCancelled } from '@/core/alert/alert'
import { TagResume } from '@/services/tags/tagResume'
import { Tags } from '@/services/tags/tags'
import type { Card } from './card'

/** What a dialog answers, or nothing when the reader closes it. */
async function ask<Answer>(answer: Promise<Answer>) {
  try {
    return await answer
  } catch (error) {
    // Real failures still reach the caller; a cancellation ends as undefined, which both callers
    // test for.
    if (!isCancelled(error)) throw error
  }
}

export async function addPostTags(card: Card) {
  const tags = await ask(Tags.createPanel({ post: card.post, postTags: card.shownTags.value }))
  if (tags) card.setTags(tags)
}

export async function addResume({ post }: Card) {
  const summary = await ask(TagResume.createPanel({ post }))
  if (summary) Object.assign(post, { resume: summary.resume, image_resume: summary.image_resume })
}
