import { quietly, type ErrorBody } from '@/core/http'
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'
import { striptags } from '@/filters/text'
import { isEditing } from '@/services/composer/options'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { getInputs, type Editor } from './editor'

/** How far the server's clock may be from this one. */
const tolerance = 600_000
const written = ['text', 'long_text', 'select', 'radio']

const toWords = (texts: unknown[]) => striptags(texts.filter(Boolean).join(' ')).replace(/\s+/g, ' ').trim()
const getPostWords = ({ content, workspace_form_input_values: answers }: Post) =>
  toWords([content, ...answers.map(({ text, workspace_form_input: { type } }) => written.includes(type) && text)])
const getWords = (editor: Editor) =>
  toWords([editor.form.content, ...getInputs(editor).map(({ type, value }) => written.includes(type) && value)])

/** Finds the post on the server when it was sent, but no answer has come. */
async function findArrived(editor: Editor) {
  const { form, workspace } = editor
  Posts.resetCache()
  const lists = [Posts.getPostsByUser(), Posts.getScheduledPosts()].map((list) => quietly(list).catch(() => []))
  const words = getWords(editor)
  return (await Promise.all(lists))
    .flat()
    .find(
      (post) =>
        words &&
        post.workspace.id === workspace?.id &&
        User.isMe(post.user.id) &&
        toMoment(post.edited_at ?? post.created_at).valueOf() > form.sent_at! - tolerance &&
        getPostWords(post) === words,
    )
}

/** A cut line may lose only the answer: looks for the post first, so that it isn't stored twice. */
export async function sendOnce(editor: Editor, send: () => Promise<unknown>) {
  const { form } = editor
  if (isEditing(editor) || editor.suggest) return send()
  if (form.sent_at && (await findArrived(editor))) return
  const sentAt = Date.now()
  try {
    await send()
  } catch (failure) {
    const { status } = failure as ErrorBody
    if (!status || status >= 500) form.sent_at ??= sentAt
    throw failure
  }
}
