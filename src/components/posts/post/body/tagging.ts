/*
 * Leads from a card to the feed of a tag, to the panel that tags a post, and to the one for its
 * summary, whose code loads on demand.
 */
import { Alert } from '@/core/alert/alert'
import { go } from '@/core/router/router'
import { withPart } from '@/core/page/release'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { Tag } from '@/services/posts/tags/records'
import { Tags } from '@/services/posts/tags/tags'
import type { Card } from '@/components/posts/post/card'
import { ask } from '@/core/alert/questions'

/** The feed of a tag, for those who may read it: their own tags and the shared ones. */
export function openTag(tag: Tag) {
  // Compares ids, not objects. Entries of `Tags.tags` marked `admin` don't count, unless the tag
  // is shared too.
  const isOpen = [...Tags.tags.filter(({ admin }) => !admin), ...Tags.sharedTags].some(({ id }) => id === tag.id)
  if (!isOpen) return Alert.showToast({ title: t('TAG_NO_ACCESS'), duration: 2000 })
  if (tag.isEssential && User.hasRole('HAS_ESSENTIAL_VIEW'))
    return go('auth.essentials.feed', { selectedTags: [tag.id] })
  return Tags.goToTag(tag)
}

export const addPostTags = ({ post }: Card) => ask(Tags.createPanel({ post }))

export const addResume = ({ post }: Card) =>
  withPart(
    () => import('@/components/posts/tags/tagResume'),
    async ({ TagResume }) => {
      const summary = await ask(TagResume.createPanel({ post }))
      // Writes into the post the card holds; a panel that answers nothing leaves it unchanged.
      if (summary) Object.assign(post, { resume: summary.resume, image_resume: summary.image_resume })
    },
  )
