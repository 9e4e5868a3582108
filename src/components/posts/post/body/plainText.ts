import { striptags } from '@/presentation/text'
import { getOwnFiles } from '@/services/posts/answers'
import { getVisibleAnswers } from '@/services/posts/permissions'
import type { Card } from '@/components/posts/post/card'

/** Between the answers: they hold an address, or the name of their kind. */
const decorations = ['image', 'separator', 'line_space']

/** What somebody may search the page for while the card isn't drawn: no more than it would show. */
export function getPlainText({ post, state, context, may }: Card) {
  const { user, workspace, content, event, comments, workspace_form_input_values } = post
  if (!may('isAllowToRead')) return ''
  if (state.hideAll || may('isReported') || may('isUserReported')) return workspace.name
  const answers = getVisibleAnswers(workspace_form_input_values, post, context).filter(
    ({ workspace_form_input: { type } }) => !decorations.includes(type),
  )
  const names = [user.full_name, workspace.name, event?.title, ...getOwnFiles(post).map(({ name }) => name)]
  const texts = [content, ...answers.map(({ text }) => text), ...comments.map((comment) => comment.content)]
  return [...names, ...texts.map(striptags)].filter(Boolean).join('\n')
}
