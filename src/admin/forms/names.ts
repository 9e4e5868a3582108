import { t } from '@/core/translations/translate'
import { striptags } from '@/presentation/text'
import { findSource, getAccepted } from '@/services/workspaces/forms/fields'
import type { EditedField } from '@/services/workspaces/forms/records'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'

/** What a field is called in the list: its label without markup, or its type where that says nothing. */
export function getFieldName({ type, label }: EditedField) {
  const hasName = type !== 'image' && label
  return (hasName && striptags(label)) || t(WorkspaceForms.getFieldNameByType(type) ?? '')
}

export const joinAnswers = (answers: string[]) => answers.join(` ${t('UI_OR')} `)

export function describeCondition(fields: EditedField[], field: EditedField) {
  const source = findSource(fields, field)
  const accepted = getAccepted(fields, field)
  if (!source || !accepted.length) return
  return t('UI_SHOWN_IF_X_X', {
    label: getFieldName(source),
    values: joinAnswers(accepted),
  })
}
