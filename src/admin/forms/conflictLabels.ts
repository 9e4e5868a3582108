/*
 * Words the conflicts between two people who edit the same form. For every field, getLabels takes
 * the settings that its form offers, adds the conditions, and puts the name of the field before
 * each; getConflictLabels then files them under paths such as workspace_form_inputs/2/label, next
 * to the name of the form itself.
 */
import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import { toReadable } from '@/components/ui/editing/values'
import { t } from '@/core/translations/translate'
import type { EditedField } from '@/services/workspaces/forms/records'
import type { FieldContext } from './context'
import { getFieldForm } from './fieldForm'
import { getFieldName, joinAnswers } from './names'

function getLabels(context: FieldContext, field: EditedField): FieldLabels {
  // Two fields can have the same setting in conflict, so the label of the setting alone wouldn't
  // tell which is meant.
  const write = (label: string) => `${getFieldName(field)} – ${t(label)}`
  // Entries without a name have no single member that could be in conflict.
  const settings = getFieldForm(context, field).filter(({ name }) => name)
  const showSource = (stored: unknown) => {
    // A condition stores the field it depends on, of which only the id is used here. Fields not
    // saved yet have no id and are passed over, and an empty condition matches none, so it reads
    // as an empty value.
    const source = context.fields.find(({ id }) => id && Number(id) === Number((stored as EditedField | null)?.id))
    return source ? getFieldName(source) : toReadable(null)
  }
  return {
    ...Object.fromEntries(settings.map(({ name, label }) => [name, write(label)])),
    selected_extensions: { follows: `workspace_form_inputs/${field.id}/extensions` },
    has_condition: write('WORKSPACE_CUSTOM_FORM_FIELD_HAS_CONDITION'),
    input_condition: { text: write('WORKSPACE_CUSTOM_FORM_FIELD_CONDITION'), show: showSource },
    value_condition: {
      text: write('WORKSPACE_CUSTOM_FORM_FIELD_CONDITION_VALUE'),
      // Several values are stored in one text: 'Haute|Basse' is split into two answers before they
      // are joined for reading. An empty condition skips the split.
      show: (values) => toReadable(values && joinAnswers(String(values).split('|'))),
    },
  }
}

/** What two people may have changed at once: each setting with the name of its field. */
export const getConflictLabels = (context: FieldContext): FieldLabels => ({
  name: t('WORKSPACE_CUSTOM_FORM_NAME'),
  ...Object.fromEntries(
    context.fields.flatMap((field) =>
      Object.entries(getLabels(context, field)).map(([name, label]) => [
        `workspace_form_inputs/${field.id}/${name}`,
        label,
      ]),
    ),
  ),
})
