import { tell } from '@/core/alert/questions'
import { Panel } from '@/core/modal/panel'
import { t } from '@/core/translations/translate'
import { sendFresh } from '@/core/sending/writes'
import { joinChanges } from '@/components/ui/editing/joinChanges'
import { sendForm } from '@/components/ui/form/refused'
import { act } from '@/services/actions'
import { readFirst } from '@/services/decisions'
import { findChanges } from '@/services/differences'
import { Drafts } from '@/services/drafts/drafts'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { Summaries } from '@/services/posts/summaries'

type Summary = Pick<Post, 'id' | 'resume' | 'image_resume'>
type Summarized = Summary & Partial<Pick<Post, 'workspace_form_input_values'>>

const isSummary = (label?: string) => label?.toLowerCase() === 'résumé'

/** A post of a form may hold its summary as an answer. */
const findAnswer = ({ workspace_form_input_values: answers = [] }: Summarized) =>
  answers.find(({ workspace_form_input: { type, label, label_render } }) => {
    return type === 'long_text' && (isSummary(label) || isSummary(label_render))
  })

const getSummary = (post: Summarized) => findAnswer(post)?.text ?? post.resume

const written = ({ resume }: Summarized) => ({ resume: resume || null })

/** On top of what somebody else may have written since it was opened. */
async function store(post: Summary, before: Summary) {
  const now = await readFirst(() => Posts.readPost(post.id))
  const changes = findChanges(written(before), written(post))
  const labels = () => ({ resume: t('TAG_RESUME_TITLE') })
  const joined = await joinChanges(`summary ${post.id}`, written({ ...now, resume: getSummary(now) }), changes, labels)
  if (!joined) return null
  const summary = { ...post, ...joined }
  await sendFresh(() => Summaries.save(summary))
  return summary
}

/**
 * The dialog in which the summary of a post is written. It works on a copy: the post changes when it is saved. What is
 * unsaved when it closes is there again the next time.
 */
class TagResumeService extends Panel<Summary> {
  post: Summary | null = null
  private stored: Summary | null = null
  private drafts: Drafts<Omit<Summary, 'id'>> | null = null

  createPanel({ post }: { post: Summarized }) {
    const { id, image_resume } = post
    this.stored = { id, resume: getSummary(post), image_resume }
    this.drafts = new Drafts('summary.drafts')
    const draft = this.drafts.get(id)
    this.post = { ...this.stored, ...(draft && { resume: draft.resume, image_resume: draft.image_resume }) }
    if (draft) tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
    return this.ask()
  }

  /** Called whenever something in the dialog has changed. */
  keepDraft() {
    const { id, resume, image_resume } = this.post!
    const { stored, drafts } = this
    const isChanged = (resume || '') !== (stored!.resume || '') || image_resume !== stored!.image_resume
    if (isChanged) drafts!.set(id, { resume, image_resume })
    else drafts!.remove(id)
  }

  uploadImage(file: File) {
    const { post } = this
    return act(post!, 'picture', {
      send: () => Summaries.uploadImage(file, post!),
      settle: ({ hard_name }) => (post!.image_resume = hard_name),
      done: 'UI_PICTURE_UPLOADED',
    })
  }

  save() {
    const { post, stored, drafts } = this
    const dialog = this.hold()
    return act(post!, 'save', {
      send: () => sendForm(post!, () => store(post!, stored!)),
      settle(summary) {
        if (!summary) return
        drafts!.remove(summary.id)
        dialog.send(summary)
      },
    })
  }
}

export const TagResume = new TagResumeService('tag_resume')
