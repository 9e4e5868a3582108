import { compareTexts } from '@/core/compareTexts'
import type { Tag } from '@/services/posts/tags/records'

const kinds: { title: string; holds: (tag: Tag) => boolean }[] = [
  { title: 'TAG_TITLE_ESSENTIALS', holds: ({ isEssential }) => Boolean(isEssential) },
  { title: 'TAG_TITLE_SHARED', holds: ({ admin, isEssential }) => admin && !isEssential },
  { title: 'TAG_TITLE_MINE', holds: ({ admin, isEssential }) => !admin && !isEssential },
]

/** The tags as the dialog offers them: by kind, then by name as the language sorts it. */
export const sortByKind = (tags: Tag[]) =>
  kinds
    .map(({ title, holds }) => ({
      title,
      tags: tags.filter(holds).sort((one, other) => compareTexts(one.name, other.name)),
    }))
    .filter((section) => section.tags.length)
