import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'

type Summary = Pick<Post, 'id' | 'resume' | 'image_resume'>
type Summarized = Summary & Partial<Pick<Post, 'workspace_form_input_values'>>

const isSummary = (label?: string) => label?.toLowerCase() === 'résumé'

/** A post of a form may hold its summary as an answer. */
const findAnswer = ({ workspace_form_input_values: answers = [] }: Summarized) =>
  answers.find(({ workspace_form_input: { type, label, label_render } }) => {
    return type === 'long_text' && (isSummary(label) || isSummary(label_render))
  })

/** The dialog in which the summary of a post is written. It works on a copy: the post changes when it is saved. */
class TagResumeService extends Panel<Summary> {
  post: Summary | null = null

  constructor() {
    super('tag_resume')
  }

  createPanel({ post }: { post: Summarized }) {
    const { id, resume, image_resume } = post
    this.post = { id, resume: findAnswer(post)?.text ?? resume, image_resume }
    return this.ask()
  }

  async uploadImage(file: File) {
    const { post } = this
    const data = await Posts.uploadImageResume(file, post!)
    post!.image_resume = data.hard_name
  }

  async save() {
    const { post } = this
    await Posts.saveResume(post!)
    Posts.resetCache()
    if (this.post === post) this.send({ ...post! })
  }
}

export const TagResume = reactive(new TagResumeService()) as TagResumeService
