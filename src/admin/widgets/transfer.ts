import { copyText } from '@/services/clipboard'
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import type { BaseWidgets } from '@/services/widgets/settings/baseWidgets'
import type { KeyValue, WidgetConfig } from '@/services/widgets/settings/records'
import { toEdited, type EditedWidget } from './editedWidget'

export const toExport = (widgets: EditedWidget[]) =>
  JSON.stringify(widgets.map(({ type, fields, styling }) => ({ type, fields, styling })))

export const copy = (text: string) => copyText(text, 'UI_COPIED')

/** Entries that people paste can hold anything. */
const toEntries = (list: unknown) =>
  Array.isArray(list) ? list.filter((entry): entry is KeyValue => typeof entry?.key === 'string') : null

function readList(text: string): unknown[] {
  const list: unknown = JSON.parse(text)
  if (!Array.isArray(list)) throw new Error('This is no list')
  return list
}

/** New widgets out of an export. Throws when there is anything in it that can't become one. */
export function readWidgets(text: string, service: BaseWidgets): EditedWidget[] {
  const list = readList(text) as (WidgetConfig | null)[]
  if (!list.length) throw new Error('There is nothing in the list')
  return list.map((pasted) => {
    const fields = toEntries(pasted?.fields)
    if (!pasted || !fields || !service.getWidgetFieldsConfigsByType(pasted.type)) throw new Error('This is no widget')
    const { id: _id, position: _position, order: _order, ...rest } = pasted
    return toEdited(service, { ...rest, fields, styling: toEntries(pasted.styling) ?? undefined }, true)
  })
}

/** The look that a widget gets out of an export: what its kind doesn't know is left out. */
export const readStyle = (text: string, service: BaseWidgets, { type }: EditedWidget) =>
  toEdited(service, { type, styling: toEntries(readList(text))! }).styling

/** Asks for an export until it can be read, and says so above what was pasted. Nothing when somebody gives up. */
export async function paste<Result>(
  title: string,
  label: string,
  read: (text: string) => Result,
): Promise<Result | undefined> {
  const field = { label: t(label), value: '' }
  const button = { label: t('UI_IMPORT'), classes: ['bold'] }
  let text: string | undefined
  for (;;) {
    const answer = await ask(Alert.showTextArea({ title: t(title), text, textAreas: [field], button }))
    if (!answer) return
    field.value = answer[0].value ?? ''
    try {
      return read(field.value)
    } catch {
      text = t('UI_SOMETHING_WENT_WRONG_PLEASE_TRY_AGAIN')
    }
  }
}
