import { quietly } from '@/core/http'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { clipText } from '@/presentation/html/clipText'
import { striptags } from '@/presentation/text'
import { Attachment } from '@/services/files/attachment/attachment'
import { Links } from '@/services/files/links/links'
import { getAnswerFiles } from '@/services/posts/answers'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import type { WorkspaceFormInputType } from '@/services/workspaces/records'

/** What a link to one of the platform's own posts tells of it. */
export interface LinkedPost {
  title: string
  picture_url?: string
  description?: string
}

const isWithImage = (answer: Post['workspace_form_input_values'][number]) =>
  !answer.workspace_form_input.hidden && getAnswerFiles(answer).some((file) => Attachment.isImageAttachment(file))

/** Sentences that stood in paragraphs of their own follow each other with one blank; "3.5" stays as it is. */
const joinSentences = (text: string) => text.replace(/\s{0,9}([.!?]{1,9})(?:\s+|(?=\p{Lu}))/gu, '$1 ').trim()

const untold: WorkspaceFormInputType[] = ['file', 'files', 'recipients', 'position']

function describeAnswers(answers: Post['workspace_form_input_values']) {
  return answers
    .filter(({ text, workspace_form_input: { hidden, type } }) => text && !hidden && !untold.includes(type))
    .slice(0, 2)
    .map(({ workspace_form_input: { label_render }, text }) =>
      label_render ? `${label_render}: ${striptags(text)}` : striptags(text),
    )
    .join('\n')
}

/** Null for a form's post without any answer: there is nothing to tell. */
export function describePost(post: Post): LinkedPost | null {
  const { workspace, workspace_form_input_values: answers, attachments, content } = post
  const isOfForm = Boolean(workspace.workspace_form)
  if (isOfForm && !answers?.length) return null
  const withImage = isOfForm && answers.find(isWithImage)
  const pictures = withImage ? getAnswerFiles(withImage) : (attachments ?? [])
  const description = isOfForm
    ? describeAnswers(answers)
    : clipText(joinSentences(striptags(content)), { characters: 140 })
  return {
    title: t('POST_PUBLISHED_IN', { workspaceName: workspace.name }),
    picture_url: Attachment.forgeAttachmentUrl(pictures.find((file) => Attachment.isImageAttachment(file))),
    description: description || undefined,
  }
}

/** Null when the address leads elsewhere, or the post can't be fetched. */
export async function loadLinkedPost(address: string): Promise<LinkedPost | null> {
  const target = Links.findPost(address)
  if (!target) return null
  const { workspaceId, postId } = target
  if (!workspaceId || !postId || !User.isAllowToRead(workspaceId)) return { title: t('NO_READ_ACCESS_TO_POST') }
  try {
    const [post] = await quietly(Posts.getPostById(postId))
    return describePost(post)
  } catch {
    return null
  }
}
