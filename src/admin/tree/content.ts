import { shallowReactive } from 'vue'
import { sendRequest, type Request } from '@/core/request'
import { isWithin, Route, setParams } from '@/core/router/router'
import { onPersonChange } from '@/core/user/person'
import { Tree } from '@/services/workspaces/tree/tree'
import { getOpenIds, openBranch, toBranches, type Branch } from './branches'

/** What the page shows. While it loads again after a change, the former tree keeps its place. */
class Content {
  branches: Branch[] = []
  request: Request<boolean> | null = null

  /** The request is sent while the code of the page still loads. */
  load(tree: ReturnType<typeof Tree.loadFullTree>) {
    const openId = Route.params.cId as number | null
    const openFirst = () => {
      for (const branch of this.branches) branch.isOpen = false
      if (openId) openBranch(this.branches, openId)
    }
    openFirst()
    let first: typeof tree | null = tree
    let isOpening = true
    this.request = sendRequest(async () => {
      const answer = first ?? Tree.loadFullTree()
      first = null
      const nodes = await answer
      this.branches = toBranches(nodes, isOpening ? [] : getOpenIds(this.branches))
      if (isOpening) openFirst()
      isOpening = false
      return true
    })
  }
}

export const ContentTree = shallowReactive(new Content())

onPersonChange(() => void (ContentTree.branches = []))

/** Loads everything afresh. What is open stays so, and what has changed comes into view: the content of `openId`. */
export async function refresh(openId?: number) {
  await ContentTree.request?.send()
  if (!openId) return
  openBranch(ContentTree.branches, Number(openId))
  if (isWithin('auth.admin.tree')) setParams({ cId: Number(openId) }) // a reload finds it open, too
}
