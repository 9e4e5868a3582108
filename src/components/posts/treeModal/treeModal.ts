import { quietly } from '@/core/http'
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { Route } from '@/core/router/router'
import type { Category } from '@/services/workspaces/categories/records'
import { copyRecord } from '@/services/copy'
import type { Folder } from '@/services/workspaces/folders/records'
import { isCategoryNode, valuesOf } from '@/services/workspaces/tree/content'
import { orderByPosition, removeEmptyTopLevelCategories } from '@/services/workspaces/tree/order'
import type { Collection, FolderEntry, TreeNode, WorkspaceNode } from '@/services/workspaces/tree/records'
import { Tree } from '@/services/workspaces/tree/tree'
import type { Workspace } from '@/services/workspaces/records'

const toId = (value: unknown) => (value && Number.isFinite(Number(value)) ? Number(value) : null)
const findAt = (path: { id: number }[], { id }: { id: number }) => path.findIndex((each) => each.id === id)

export const isWithinPath = (path: { id: number }[], record: { id: number }) => findAt(path, record) >= 0

/** A folder's record, and the entries within it. */
export const readFolder = (entry: FolderEntry) => {
  const [folder, ...entries] = Object.values(entry) as [Folder, ...FolderEntry[]]
  return { folder, entries }
}

/** The way down to a category: itself last. Empty when the tree doesn't hold it. */
function findCategories(nodes: TreeNode[], id: number): { category: Category; entries: TreeNode[] }[] {
  for (const node of nodes.filter(isCategoryNode)) {
    const step = { category: node.category, entries: valuesOf(node.workspaces) }
    const deeper = node.category.id === id ? [] : findCategories(step.entries, id)
    if (node.category.id === id || deeper.length) return [step, ...deeper]
  }
  return []
}

function findFolders(entries: FolderEntry[], id: number): Folder[] {
  for (const { folder, entries: inner } of entries.map(readFolder)) {
    const deeper = folder.id === id ? [] : findFolders(inner, id)
    if (folder.id === id || deeper.length) return [folder, ...deeper]
  }
  return []
}

/** The tree of everything that holds posts, unfolded down to the place that the page shows. */
class TreeModalService {
  tree: TreeNode[] = []
  categoryId: number | null = null
  workspaceId: number | null = null
  folderId: number | null = null
  /** What is unfolded, from the top down. */
  selectedCategories: Category[] = []
  selectedWorkspace: Workspace | null = null
  selectedFolders: Folder[] = []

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

  async init() {
    this.reset()
    const tree = await quietly(Tree.getTreeFromServer()).catch(() => Tree.getTree())
    this.tree = orderByPosition(removeEmptyTopLevelCategories(copyRecord<Collection<TreeNode>>(tree)))
    this.selectTreeItemsFromStateParameters()
    return this.tree
  }

  async show() {
    await this.init()
    Modal.open('tree-modal')
  }

  cancel() {
    Modal.close('tree-modal')
  }

  selectTreeItemsFromStateParameters() {
    const { categoryId, workspaceId, folderId } = this
    if (!categoryId) return
    const path = findCategories(this.tree, categoryId)
    this.selectedCategories = path.map(({ category }) => category)
    const isHere = (node: TreeNode): node is WorkspaceNode =>
      !isCategoryNode(node) && node.workspace_data?.workspace.id === workspaceId
    const data = path.at(-1)?.entries.find(isHere)?.workspace_data
    if (!data) return
    this.selectedWorkspace = data.workspace
    if (folderId) this.selectedFolders = findFolders(valuesOf(data.folders), folderId)
  }

  /** Folds a category with all within it, or unfolds it. Of the topmost, one is open at a time. */
  selectCategory(category: Category) {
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

export const TreeModal = reactive(new TreeModalService() as object) as TreeModalService
