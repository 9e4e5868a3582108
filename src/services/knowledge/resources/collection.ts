import { shallowRef } from 'vue'
import { Config } from '@/core/config/config'
import { quietly } from '@/core/http'
import { AppSettings } from '@/core/settings/settings'
import { ofPerson } from '@/core/user/person'
import type { ResourceCategory, SharedResource } from './records'
import { SharedDocuments } from './sharedDocuments'

/** The folder from which people choose files for what they write, once it has been read. */
export const collection = ofPerson(shallowRef<Partial<ResourceCategory> | null>(null))

/** The platform names it; without one, there is nothing to choose from. As a rule it came with the other settings. */
export async function findCollection() {
  const setting =
    Config.visual_collection_root_category ??
    (await quietly(AppSettings.getTextConfig('VISUAL_COLLECTION_ROOT_CATEGORY')).catch(() => null))?.value
  return Number(setting) || null
}

export async function loadCollection() {
  if (collection.value) return
  const id = await findCollection()
  const found = id && (await quietly(SharedDocuments.getCategory(id)).catch(() => null))
  collection.value ??= found || {}
}

/** The user groups for which a file is kept. What all may see who have the collection is kept for nobody. */
export function getKeptFor({ organizational_units: own = [], organizational_units_names: names }: SharedResource) {
  if (!collection.value) return ''
  const { organizational_units: around = [] } = collection.value
  const isForAll = around.length > 0 && around.every(({ id }) => own.some((group) => Number(group.id) === Number(id)))
  return isForAll ? '' : names
}
