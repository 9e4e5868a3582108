import { usePostEditor } from '@/components/composer/editor/editor'
import { quietly } from '@/core/http'
import { later, wait } from '@/core/later'
import { isTaken } from '@/services/actions'
import { toFormFilter } from '@/services/posts/filters'
import type { ChosenOption } from '@/services/posts/form'
import { Posts } from '@/services/posts/posts'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { DuplicatesPosts } from './duplicatesPosts'

const pause = 2000
const restingTime = 1000

/** Of the page: when somebody last typed or chose something. */
let lastInput = -Infinity
addEventListener('input', () => (lastInput = performance.now()), true)
/** Keys pass over other choices on the way to the one that is meant, and whoever writes on would lose what they type. */
async function untilHandsRest() {
  for (let left; (left = lastInput + restingTime - performance.now()) > 0;) await wait(left)
}

/** Looks for recent posts with the same answer, for the fields that ask for it. */
export function useDuplicates(getInput: () => WorkspaceFormInput) {
  const { editor, isOpen } = usePostEditor()
  let isUpdating = false

  /** Runs while the person goes on writing; a warning opens only when something is found. */
  async function checkDuplicatePosts(option: string, isMeant: () => boolean) {
    const { id, duplicate, duplicate_days: daysLimit } = getInput()
    if (!duplicate || !editor.workspace || editor.isPreview) return
    const filter = { page: 1, query: [toFormFilter(id, option)], type: 'stacked' as const, daysLimit }
    const posts = await quietly(Posts.getPostsByWorkspace(editor.workspace.id, filter)).catch(() => [])
    const others = posts.filter((post) => post.id !== editor.form.id)
    if (!others.length) return
    await untilHandsRest()
    // A post that is being sent comes out, whatever its writer would answer.
    if (isMeant() && isOpen() && !isTaken(editor, 'send')) DuplicatesPosts.show(others)
  }

  return {
    selectChange() {
      const { value } = getInput()
      if (value) checkDuplicatePosts(String(value), () => getInput().value === value)
    },
    collectionChange(option: string) {
      const getChosen = () => getInput().value as ChosenOption[] | null
      checkDuplicatePosts(option, () => getChosen()?.some(({ value }) => value === option) ?? false)
    },
    /** Checks once for several quick changes, with the latest number. */
    numericChange() {
      if (isUpdating || !getInput().duplicate) return
      isUpdating = true
      later(() => {
        isUpdating = false
        const { value } = getInput()
        if (isOpen() && value !== null && value !== undefined)
          checkDuplicatePosts(`number___${value}`, () => getInput().value === value)
      }, pause)
    },
  }
}
