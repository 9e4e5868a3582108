/*
 * Gathers the lists that forms offer for choice. Both functions send their requests side by side
 * and answer once all have arrived; a single failure rejects the whole, so a form never gets a
 * partial set.
 */
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { ResourceEditing } from '@/services/knowledge/sharedDocuments/editing'
import { Categories } from '@/services/workspaces/categories/categories'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { ResourceCategory } from '@/services/knowledge/sharedDocuments/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import type { Category } from '@/services/workspaces/categories/records'
import type { Workspace } from '@/services/workspaces/records'

/** What the forms offer for choice, asked for at each opening. */
export interface PlaceLists {
  units: OrganizationalUnit[]
  categories: ResourceCategory[]
}
export interface TargetLists {
  units: OrganizationalUnit[]
  workspaces: Workspace[]
  feeds: Category[]
}

/**
 * articleId only goes on to getAllCategories; when it is left out, that call gets undefined.
 */
export async function loadPlaces(articleId?: number): Promise<PlaceLists> {
  // The names on the left must follow the order of the calls.
  const [units, categories] = await Promise.all([
    OrganizationalUnits.getAll(),
    ResourceEditing.getAllCategories(articleId),
  ])
  return { units, categories }
}

export async function loadTargets(): Promise<TargetLists> {
  const [units, workspaces, feeds] = await Promise.all([
    OrganizationalUnits.getAll(),
    Workspaces.getAllPublicWorkspaces([]),
    Categories.getAllCategories(true),
  ])
  return { units, workspaces, feeds }
}
