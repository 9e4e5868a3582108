import { inject, provide, watch, type InjectionKey } from 'vue'
import { toId } from '@/core/router/params'
import { Route } from '@/core/router/router'
import type { Category } from '@/services/workspaces/categories/records'
import { copyRecord } from '@/services/copyRecord'
import type { Folder } from '@/services/workspaces/folders/records'
import { isCategoryNode, valuesOf } from '@/services/workspaces/tree/content'
import { orderByPosition, removeEmptyTopLevelCategories } from '@/services/workspaces/tree/order'
import { Tree } from '@/services/workspaces/tree/tree'
import type { Collection, FolderEntry, TreeNode, WorkspaceNode } from '@/services/workspaces/tree/records'
import type { Workspace } from '@/services/workspaces/records'

/** Unfolded, with what lies in it. */
export type OpenCategory = Omit<Category, 'workspaces'> & { workspaces?: TreeNode[] }
type OpenFolder = Folder & { children?: FolderEntry[] }

const findAt = (path: { id: number }[], { id }: { id: number }) => path.findIndex((each) => each.id === id)

export const isWithinPath = (path: { id: number }[], record: { id: number }) => findAt(path, record) >= 0

/** A folder's record, and the entries within it. */
export const readFolder = (entry: FolderEntry) => {
  const [folder, ...entries] = Object.values(entry) as [Folder, ...FolderEntry[]]
  return { folder, entries }
}

/** The way down to a category: itself last. Empty when the tree doesn't hold it. */
function findCategories(nodes: TreeNode[], id: number): OpenCategory[] {
  for (const node of nodes.filter(isCategoryNode)) {
    const category = { ...node.category, workspaces: valuesOf(node.workspaces) }
    const deeper = category.id === id ? [] : findCategories(category.workspaces, id)
    if (category.id === id || deeper.length) return [category, ...deeper]
  }
  return []
}

function findFolders(entries: FolderEntry[], id: number): OpenFolder[] {
  for (const { folder, entries: inner } of entries.map(readFolder)) {
    const deeper = folder.id === id ? [] : findFolders(inner, id)
    if (folder.id === id || deeper.length) return [{ ...folder, children: inner }, ...deeper]
  }
  return []
}

/** The tree of everything that holds posts, and what of it is unfolded. */
export class TreePath {
  /** Workspaces show their pictures, where the platform has some. */
  hasPictures = false
  tree: TreeNode[] = []
  categoryId: number | null = null
  workspaceId: number | null = null
  folderId: number | null = null
  /** What is unfolded, from the top down. */
  selectedCategories: OpenCategory[] = []
  selectedWorkspace: Workspace | null = null
  selectedFolders: OpenFolder[] = []

  reset() {
    const { category, workspace, folder } = Route.params
    Object.assign(this, {
      categoryId: toId(category),
      workspaceId: toId(workspace),
      folderId: toId(folder),
      selectedCategories: [],
      selectedWorkspace: null,
      selectedFolders: [],
    })
  }

  /** Unfolds the tree down to the place that the page shows. */
  fill(tree: Collection<TreeNode>) {
    this.tree = orderByPosition(removeEmptyTopLevelCategories(copyRecord(tree)))
    this.selectTreeItemsFromStateParameters()
  }

  /** Takes the tree as it is by now. What is unfolded stays so, as far as it is still there. */
  renew(tree: Collection<TreeNode>) {
    this.tree = orderByPosition(removeEmptyTopLevelCategories(copyRecord(tree)))
    const [category, folder] = [this.selectedCategories.at(-1), this.selectedFolders.at(-1)]
    const { selectedWorkspace: workspace } = this
    Object.assign(this, { selectedCategories: [], selectedWorkspace: null, selectedFolders: [] })
    this.unfold(category?.id, workspace?.id, folder?.id)
  }

  selectTreeItemsFromStateParameters() {
    this.unfold(this.categoryId, this.workspaceId, this.folderId)
  }

  private unfold(categoryId?: number | null, workspaceId?: number | null, folderId?: number | null) {
    if (!categoryId) return
    this.selectedCategories = findCategories(this.tree, categoryId)
    const isHere = (node: TreeNode): node is WorkspaceNode =>
      !isCategoryNode(node) && node.workspace_data?.workspace.id === workspaceId
    const data = this.selectedCategories.at(-1)?.workspaces?.find(isHere)?.workspace_data
    if (!data) return
    this.selectedWorkspace = data.workspace
    if (folderId) this.selectedFolders = findFolders(valuesOf(data.folders), folderId)
  }

  /** Folds a category with all within it, or unfolds it. Of the topmost, one is open at a time. */
  selectCategory(category: OpenCategory) {
    const path = this.selectedCategories
    const index = findAt(path, category)
    const above = category.hasHiddenParent ? path.findIndex((each) => each.categories_id?.includes(category.id)) : -1
    if (index >= 0) this.selectedCategories = path.slice(0, index)
    else if (category.parent && !category.hasHiddenParent) this.selectedCategories = [...path, category]
    else this.selectedCategories = [...path.slice(0, above + 1), category]
    this.selectedWorkspace = null
    this.selectedFolders = []
  }

  selectWorkspace(workspace: Workspace) {
    this.selectedFolders = []
    if (this.selectedWorkspace?.id === workspace.id) {
      this.selectedWorkspace = null
      return
    }
    this.selectedWorkspace = workspace
    const index = findAt(this.selectedCategories, workspace.category)
    if (index >= 0) this.selectedCategories = this.selectedCategories.slice(0, index + 1)
  }

  selectFolder(folder: Folder) {
    const index = findAt(this.selectedFolders, folder)
    this.selectedFolders = index >= 0 ? this.selectedFolders.slice(0, index) : [...this.selectedFolders, folder]
  }
}

const key: InjectionKey<TreePath> = Symbol('tree')
export function provideTree(path: TreePath) {
  provide(key, path)
  // A colleague may rename, move or archive what it shows.
  watch(
    () => Tree.tree,
    (tree) => tree && path.tree.length && path.renew(tree),
  )
}
export const useTree = () => inject(key)!
