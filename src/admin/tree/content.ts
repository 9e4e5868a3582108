import { shallowReactive } from 'vue'
import { sendRequest, type Request } from '@/core/request'
import { go, Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'
import { toBranches, type Branch } from './branches'
import { forgetTree } from './order'

/** What the page shows. While it loads again after a change, the former tree keeps its place. */
class Content {
  branches: Branch[] = []
  request: Request<boolean> | null = null

  /** The request is sent while the code of the page still loads. */
  load(tree: ReturnType<typeof Tree.loadFullTree>) {
    const openId = Route.params.cId as number | null
    let first: typeof tree | null = tree
    this.request = sendRequest(async () => {
      const answer = first ?? Tree.loadFullTree()
      first = null
      this.branches = toBranches(await answer, openId)
      return true
    })
  }
}

export const ContentTree = shallowReactive(new Content())

User.onPersonChange(() => void (ContentTree.branches = []))

/** Loads everything afresh, with one category open. */
export function reopen(openId: number | null = Route.params.cId) {
  User.resetCache() // who may read and write has changed as well
  Workspaces.resetCache()
  forgetTree()
  return go('auth.admin.tree', { cId: openId })
}
