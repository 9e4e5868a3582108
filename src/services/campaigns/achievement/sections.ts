/*
 * Divides badges into titled sections. Each section filters the whole list by its own test, so a
 * badge can stand in two sections or in none, and the sort works on the filtered copy, not on the
 * caller's list.
 */
import { byPosition } from '@/services/byPosition'
import type { UserBadge } from './records'

const kinds: { slug: string; title: string; holds: (badge: UserBadge) => unknown }[] = [
  { slug: 'unlocked', title: 'PROFILE_BADGES_UNLOCKED_TITLE', holds: ({ unlocked }) => unlocked },
  {
    slug: 'inProgress',
    title: 'PROFILE_BADGES_IN_PROGRESS_TITLE',
    // Progress of 0 percent still counts, since the object is tested and not its `result`.
    holds: ({ progress_result, unlockable }) => progress_result && unlockable,
  },
  {
    slug: 'others',
    title: 'PROFILE_BADGES_OTHERS_TITLE',
    holds: ({ unlocked, progress_result, unlockable }) => !unlocked && !progress_result && unlockable,
  },
]

/**
 * The badge's own position decides only when the categories compare as 0.
 */
const byPlace = (one: UserBadge, other: UserBadge) =>
  byPosition(one.category ?? {}, other.category ?? {}) || byPosition(one, other)

export interface BadgeSection {
  slug: string
  title: string
  badges: UserBadge[]
}

/** A badge stands wherever it belongs, by category and position. Empty sections are left out. */
export const getSections = (badges: UserBadge[]): BadgeSection[] =>
  kinds
    .map(({ holds, ...section }) => ({ ...section, badges: badges.filter(holds).sort(byPlace) }))
    .filter((section) => section.badges.length > 0)
