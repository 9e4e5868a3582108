import { Each, Fields, Figure, Flag, Id, List, LongText, OneOf, Text } from './bodies'

// Parts that several forms have

/** A new upload, or a stored file. `files.take` decides whether the person may use it. */
const file = {
  id: Figure,
  ...Each(Text, 'hard_name', 'name', 'custom_name'),
  poster: LongText,
  ...Each(Flag, 'thumbnail', 'full_width', 'read_only'),
}
export const File = Fields(file)

/** Pictures are stored as people have turned them. */
export const TurnedFile = Fields({ ...file, rotate: Figure })

/** A link with its preview. `links.take` decides likewise. */
export const Link = Fields({ id: Figure, picture_url: LongText })

export const CampaignKind = OneOf('mission', 'product', 'recruiting', 'social', 'survey')

export const audience = {
  target: OneOf(0, 1, 2, 3, 4, 5),
  workspaces_target: List(Id('know workspace')),
  levels_target: List(Id('know level')),
  user_organizational_units_target: List(Id('know unit')),
  // For the form itself
  ...Each(Figure, 'workspaces_total_readers', 'levels_total_users', 'levels_target_index'),
}
