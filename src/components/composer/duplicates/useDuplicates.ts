import { usePostEditor } from '@/components/composer/editor/editor'
import { quietly } from '@/core/http'
import { later, wait } from '@/core/later'
import { toFormFilter } from '@/services/posts/filters'
import type { ChosenOption } from '@/services/posts/form'
import { Posts } from '@/services/posts/posts'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { DuplicatesPosts } from './duplicatesPosts'

const pause = 2000
/** Keys pass over other choices on the way to the one that is meant. */
const restingTime = 600

/** Looks for recent posts with the same answer, for the fields that ask for it. */
export function useDuplicates(getInput: () => WorkspaceFormInput) {
  const { editor, isOpen } = usePostEditor()
  let isUpdating = false

  /** Runs while the person goes on writing; a warning opens only when something is found. */
  async function checkDuplicatePosts(option: string, isMeant: () => boolean | Promise<boolean>) {
    const { id, duplicate, duplicate_days: daysLimit } = getInput()
    if (!duplicate || !editor.workspace || editor.isPreview) return
    const filter = { page: 1, query: [toFormFilter(id, option)], type: 'stacked' as const, daysLimit }
    const posts = await quietly(Posts.getPostsByWorkspace(editor.workspace.id, filter)).catch(() => [])
    const others = posts.filter((post) => post.id !== editor.form.id)
    if (others.length && (await isMeant()) && isOpen()) DuplicatesPosts.show(others)
  }

  return {
    selectChange() {
      const { value } = getInput()
      const rests = wait(restingTime)
      if (value) checkDuplicatePosts(String(value), () => rests.then(() => getInput().value === value))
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
