import type { Post } from './records'

const idsOf = (entries?: { id?: number }[] | null) => (entries ?? []).map(({ id }) => id)

/**
 * Everything that the author has written, as one text. If it hasn't changed, a moderator who has read the post knows it
 * already.
 */
export const getWritten = (
  post: Pick<Partial<Post>, 'content' | 'link' | 'attachments' | 'shared_resources' | 'workspace_form_input_values'> & {
    event?: { title?: string } | null
  },
) =>
  JSON.stringify([
    post.content || '',
    post.link?.url,
    idsOf(post.attachments),
    idsOf(post.shared_resources),
    post.event?.title,
    post.workspace_form_input_values?.map((answer) => [
      answer.workspace_form_input.id,
      ...[answer.text, answer.number, answer.date, answer.address].map((value) => value ?? ''),
      ...idsOf([...(answer.attachments ?? []), ...(answer.attachment ? [answer.attachment] : [])]),
    ]),
  ])
