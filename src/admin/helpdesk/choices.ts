import { shallowReactive } from 'vue'
import { quietly } from '@/core/http'
import { Languages } from '@/core/settings/languages'
import { ofPerson } from '@/core/user/person'
import type { HelpdeskCategory } from '@/services/knowledge/helpdesk/records'
import { HelpdeskAdministration } from '@/services/knowledge/helpdesk/administration'

/** What the forms offer, as it was loaded last. */
export const choices = ofPerson(shallowReactive({ codes: [] as string[], categories: [] as HelpdeskCategory[] }))

export async function loadChoices() {
  const [languages, categories] = await Promise.all([
    Languages.getAllEnabled(),
    HelpdeskAdministration.getCategories(),
    // Their names stand on the form's tabs: it would move when they came later.
    quietly(Languages.getAll()).catch(() => {}),
  ])
  return Object.assign(choices, { codes: languages.map(({ code }) => code), categories })
}

export async function loadWithChoices<Row>(load: () => Promise<Row[]>) {
  const [rows] = await Promise.all([load(), loadChoices()])
  return rows
}

export const toOptions = (categories: HelpdeskCategory[]) =>
  categories.map((category) => ({ value: String(category.id), name: HelpdeskAdministration.nameOf(category) }))
