import { shallowReactive } from 'vue'
import { Languages } from '@/core/settings/languages'
import type { HelpdeskCategory } from '@/services/knowledge/helpdesk/records'
import { HelpdeskAdministration } from '@/services/knowledge/helpdesk/administration'

/** What the forms offer, as it came with the list that was loaded last. */
export const choices = shallowReactive({ codes: [] as string[], categories: [] as HelpdeskCategory[] })

export async function loadWithChoices<Row>(load: () => Promise<Row[]>) {
  const [rows, languages, categories] = await Promise.all([
    load(),
    Languages.getAllEnabled(),
    HelpdeskAdministration.getCategories(),
  ])
  Object.assign(choices, { codes: languages.map(({ code }) => code), categories })
  return rows
}

export const toOptions = (categories: HelpdeskCategory[]) =>
  categories.map((category) => ({ value: String(category.id), name: HelpdeskAdministration.nameOf(category) }))
