/*
 * Loads the lists that the forms for folders and their content offer. Small loaders each fetch one
 * list without a message of their own, and the exported functions combine them side by side. If
 * one request fails, the whole result is rejected, so a form never gets half of its lists.
 */
import { compareTexts } from '@/core/compareTexts'
import { quietly } from '@/core/http'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { ResourceEditing } from '@/services/knowledge/resources/editing'
import { isArchived } from '@/services/workspaces/archived'
import { Categories } from '@/services/workspaces/categories/categories'
import { WorkspaceLists } from '@/services/workspaces/lists'
import type { ResourceCategory } from '@/services/knowledge/resources/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import type { Category } from '@/services/workspaces/categories/records'
import type { Workspace } from '@/services/workspaces/records'

/** What the forms offer for choice, asked for at each opening. */
export interface FolderLists {
  units: OrganizationalUnit[]
  categories: ResourceCategory[]
}
export interface TargetLists {
  units: OrganizationalUnit[]
  workspaces: Workspace[]
  feeds: Category[]
}

/**
 * Sorted by name with `compareTexts`; the order in which the groups arrive doesn't matter.
 */
async function loadUnits() {
  const units = await quietly(OrganizationalUnits.getAll())
  return units.sort((one, other) => compareTexts(one.name, other.name))
}
/**
 * The id goes along only from `loadAll`; `loadFolderLists` asks without one.
 */
const loadCategories = (articleId?: number) => quietly(ResourceEditing.getAllCategories(articleId))
const loadWorkspaces = () => quietly(WorkspaceLists.getAllPublicWorkspaces([]))
/**
 * Archived categories are taken out here, after loading, so they can't be chosen as a target.
 */
const loadFeeds = async () =>
  (await quietly(Categories.getAllCategories(true))).filter((category) => !isArchived(category))

// The form shows a failure, once for all of them.

export async function loadFolderLists(): Promise<FolderLists> {
  const [units, categories] = await Promise.all([loadUnits(), loadCategories()])
  return { units, categories }
}

export async function loadTargets(): Promise<TargetLists> {
  const [units, workspaces, feeds] = await Promise.all([loadUnits(), loadWorkspaces(), loadFeeds()])
  return { units, workspaces, feeds }
}

export async function loadAll(articleId?: number): Promise<FolderLists & TargetLists> {
  // `loadTargets` starts its three requests at once, so together with the folders four run side by
  // side.
  const [targets, categories] = await Promise.all([loadTargets(), loadCategories(articleId)])
  return { ...targets, categories }
}
