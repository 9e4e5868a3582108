/*
 * Compares a form's fields before and after an edit to find answers that stop being hidden, and
 * returns who gains sight of them and in which fields. Null means that nothing is opened up.
 */
import { t } from '@/core/translations/translate'
import type { EditedField, EditedForm } from '@/services/workspaces/forms/records'
import { loadFilled } from '@/services/newReaders/feeds'
import type { Shown } from '@/services/newReaders/question'
import { getFieldName } from './names'

const asksNothing = ['title', 'separator', 'line_space', 'image', 'page']

/** The answers in earlier posts that others can read once the form no longer hides them. */
export async function findShownAnswers(before: EditedField[], after: EditedForm): Promise<Shown | null> {
  // A new field has no earlier counterpart and therefore never counts. Ids are compared as
  // numbers, so '12' matches 12.
  const isOpened = (name: 'hidden' | 'hidden_for_admin') => (field: EditedField) => {
    const known = before.find(({ id }) => id != null && Number(id) === Number(field.id))
    return known?.[name] && !field[name] && !asksNothing.includes(field.type)
  }
  const fields = after.workspace_form_inputs
  const toReaders = fields.filter(isOpened('hidden'))
  // Readers come first: once a field opens to them, fields opened only to managers are not listed.
  const opened = toReaders.length ? toReaders : fields.filter(isOpened('hidden_for_admin'))
  if (!opened.length) return null
  const feeds = (await loadFilled()).filter(({ id }) =>
    after.workspaces.some((linked) => Number(linked.id) === Number(id)),
  )
  const readers = t(toReaders.length ? 'UI_FOLLOWERS' : 'UI_MANAGERS')
  return {
    readers: feeds.map(({ name }) => `${readers} ${name}`),
    things: { UI_ANSWERS_LABEL: opened.map(getFieldName) },
  }
}
