import { flag, id, listIfSent, maybe, number, person, shape, text } from '@/core/answerShapes'
import type { OrganizationalUnit } from '@/services/people/organisation/records'

/** A label for posts. It belongs to one person, or is shared by administrators. */
export interface Tag {
  id: number
  name: string
  color: string
  /** Whether it is a shared tag. */
  admin: boolean
  isEssential?: boolean
  /** Its feed opens in the stacked view. */
  isPostsStacked?: boolean
  /** Its feed lists posts week by week. */
  isWeeklyListing?: boolean
  /** The owner of a personal tag. */
  user?: { id: number } | null
  /** Who manages a shared tag. */
  tagUsers?: { id: number; email: string }[]
}

export const tagShape = shape<Tag>({
  id,
  name: text,
  admin: flag,
  user: maybe(person),
  tagUsers: listIfSent(shape({ id, email: text })),
})

/** A shared tag as administrators read and write it. */
export interface AdminTag extends Tag {
  /** HTML. */
  description?: string
  position?: number
  organizationalUnits?: OrganizationalUnit[]
  adminOrganizationalUnits?: OrganizationalUnit[]
  /** The managers named one by one. `tagUsers` holds the members of the user groups as well. */
  tagUserEmails?: string[]
}

export const adminTagShape = shape<AdminTag>(
  {
    position: number,
    organizationalUnits: listIfSent(shape({ id })),
    adminOrganizationalUnits: listIfSent(shape({ id })),
    tagUserEmails: listIfSent(text),
  },
  tagShape,
)
