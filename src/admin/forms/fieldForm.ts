/*
 * Builds the settings form for one field of a workspace form as a list of input descriptions.
 * getFieldForm joins three groups: the labels, what the type needs, and the general options. The
 * descriptions hold no state: their callbacks receive the edited field, and some onChange handlers
 * also write a second member that has to stay in step. The context brings the form's whole list of
 * fields, which conditions and the duplicate option need. FormEditor passes the same list to
 * findFaults, so a check or a required mark here also decides whether a form can be saved.
 */
import { field, number, richText, text, texts, tick, choices, type FormField } from '@/components/ui/form/fields'
import { getConditionalFields, isDuplicateField, lacksValue } from '@/services/workspaces/forms/fields'
import type { EditedField } from '@/services/workspaces/forms/records'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'
import type { FieldContext } from './context'
import ConditionFields from './ConditionFields.vue'
import ImageSource from './ImageSource.vue'
import ValuesField from './ValuesField.vue'

type Field = FormField<EditedField>
const prefix = 'WORKSPACE_CUSTOM_FORM_FIELD'

/** A count from 0 to 9999; what lies outside becomes the nearest. */
const count = (name: 'limited_character_count' | 'limited_values_count', label: string, flag: keyof EditedField) =>
  number<EditedField>(name, label, {
    required: true,
    props: { min: 0, max: 9999 },
    isShown: (model) => Boolean(model[flag]),
    // An emptied input arrives as null and is left alone, because Number(null) is 0 and would be
    // stored as a real limit. Otherwise 12000 is stored as 9999 and -5 as 0.
    onChange: (value, model) => value !== null && (model[name] = Math.min(9999, Math.max(0, Number(value)))),
  })

const getLabels = ({ type }: EditedField): Field[] => {
  // For these two types getOwnFields edits `label` itself, as rich text or as the source of a
  // picture, so a plain input here would be a second one for the same member.
  if (type === 'title' || type === 'image') return []
  return [
    // Readers see the second name, which follows the first one until somebody edits it.
    text<EditedField>('label', `${prefix}_LABEL`, {
      // `before` is the label ahead of this change. With both names "Name", typing "Names" changes
      // both; once the second is "Your name", the two differ and it stays.
      onChange: (label, model, before) => model.label_render === before && (model.label_render = label as string),
    }),
    text('label_render', `${prefix}_LABEL_RENDER`),
    ...(type === 'page' ? [] : [text<EditedField>('explanation', `${prefix}_EXPLANATION`)]),
  ]
}

/**
 * One entry with more than blanks is enough. Null, a missing list, an empty list and [' ', null]
 * all give false.
 */
const hasText = (texts?: (string | null)[] | null) => Boolean(texts?.some((text) => text?.trim()))

/** A required question without a choice would keep people from sending anything. */
const needsValues = ({ level_config, require, has_dynamic_values }: EditedField) =>
  Boolean(require && !has_dynamic_values && !level_config?.id)

/**
 * Returns the key of the first fault, or undefined if there is none. Values that come from a level
 * are not checked at all. The bar is refused even where the list may stay empty: ['a|b'] fails for
 * an optional field too, while [' '] fails only if needsValues holds.
 */
function checkValues(model: EditedField) {
  const { values, level_config } = model
  if (level_config?.id) return
  if (values?.some((value) => value?.includes('|'))) return 'UI_NO_BAR_IN_VALUES'
  if (needsValues(model) && !hasText(values)) return 'UI_FILL_IN'
}

const getValues = (context: FieldContext): Field =>
  field('', 'UI_LIST_VALUES', ValuesField, {
    props: { context },
    required: needsValues,
    // This input is bound to no single member, its name being empty, so the check ignores the
    // value and reads the whole field.
    check: (_value, model) => checkValues(model),
  })

/** Some servers also keep a tick for each of them; others take only the list. */
function setExtensions(model: EditedField, extensions: string[]) {
  model.extensions = extensions
  // Only a record that already has this member gets it rewritten: ['pdf', 'png'] becomes { pdf:
  // true, png: true }. An empty list leaves {}, which still counts as present, so later choices
  // are kept in both places.
  if (model.selected_extensions)
    model.selected_extensions = Object.fromEntries(extensions.map((extension) => [extension, true]))
}

const getFileFields = (): Field[] => {
  const extensions = WorkspaceForms.getAllowedExtensions().map((value) => ({ name: value, value }))
  return [
    // The list goes with its switch: else it would limit the files on, and nobody would see why.
    tick<EditedField>('limit_extensions', 'ENABLE_LIMIT_EXTENSIONS', {
      // Switching the limit on changes nothing else; only switching it off empties the list.
      onChange: (isLimited, model) => isLimited || setExtensions(model, []),
    }),
    choices('extensions', 'QV_CREATE_CAMPAIGN_SURVEY_QUESTION_FILE', extensions, {
      props: { multiple: true, isInline: true },
      isShown: ({ limit_extensions }) => Boolean(limit_extensions),
      // Goes through setExtensions so that the ticks, where a record has them, follow the list.
      onChange: (chosen, model) => setExtensions(model, chosen as string[]),
    }),
  ]
}

/**
 * Types without a case, such as 'page', add nothing here and get by with the labels and general
 * options.
 */
const getOwnFields = (context: FieldContext, { type }: EditedField): Field[] => {
  switch (type) {
    case 'long_text':
      return [
        tick('has_limited_character_count', `${prefix}_LIMIT_LONG_TEXT_CHARACTERS`),
        count('limited_character_count', `${prefix}_LIMIT_LONG_TEXT_CHARACTERS_LABEL`, 'has_limited_character_count'),
        tick('has_read_more', 'ENABLE_READ_MORE_LONG_TEXT'),
      ]
    case 'select':
    case 'radio':
      return [getValues(context)]
    case 'collection':
      return [
        getValues(context),
        tick('has_dynamic_values', `${prefix}_DYNAMIC_VALUES`),
        tick('has_limited_values_count', `${prefix}_LIMIT_VALUES_COUNT`),
        count('limited_values_count', `${prefix}_LIMIT_VALUES_COUNT_LABEL`, 'has_limited_values_count'),
        tick('has_qualified_values', `${prefix}_QUALIFY_VALUES`),
        texts('qualifications', 'UI_LIST_QUALIFICATIONS', {
          isShown: ({ has_qualified_values }: EditedField) => Boolean(has_qualified_values),
          required: true,
          props: {
            entryLabel: `${prefix}_MULTIPLE_NEW_QUALIFICATION`,
            addLabel: `${prefix}_QUALIFY_VALUES_ADD_QUALIFICATION`,
            removeLabel: `${prefix}_MULTIPLE_DELETE_QUALIFICATION`,
          },
        }),
      ]
    case 'file':
      return getFileFields()
    case 'files':
      return [...getFileFields(), tick('photo_grid', 'DISPLAY_WITH_PHOTOGRID')]
    case 'title':
      return [
        richText('label', `${prefix}_TITLE`, {
          props: {
            toolbar: [['bold', 'italic', 'underline'], ['titleSize'], ['ordered', 'bullet'], ['link']],
          },
        }),
      ]
    case 'image':
      return [field('label', 'UI_ENTER_THE_LINK_TO_THE', ImageSource)]
    case 'email':
      return [tick('opportunity_mode', 'ENABLE_OPPORTUNITY_MODE'), tick('recruiting_mode', 'ENABLE_RECRUITING_MODE')]
    default:
      return []
  }
}

function getOptions(context: FieldContext, edited: EditedField): Field[] {
  const { type } = edited
  if (type === 'page') return []
  const { fields } = context
  // A field that already has a condition keeps this section even when no other field qualifies as
  // its source, so the condition can still be seen and changed. `edited` must be the element of
  // the context's list and not a copy, for which indexOf would give -1.
  const offersCondition = Boolean(edited.input_condition) || getConditionalFields(fields, fields.indexOf(edited)).length
  // Titles and images take no answer, so they cannot be required, but they can still be hidden or
  // shown on a condition.
  const isDecoration = type === 'title' || type === 'image'
  return [
    ...(offersCondition
      ? [
          field<EditedField>('', `${prefix}_CONDITION`, ConditionFields, {
            props: { context },
            // Gives false when nothing is missing, which counts as no fault.
            check: (_value, model) => lacksValue(fields, model) && 'UI_CHOOSE_CONDITION_VALUE',
          }),
        ]
      : []),
    ...(isDecoration ? [] : [tick<EditedField>('require', `${prefix}_REQUIRED`)]),
    // Hidden from administrators too: that goes with it, else nobody would see the answers, nor why.
    tick<EditedField>('hidden', `${prefix}_HIDDEN`, {
      hint: 'UI_ALSO_FOR_EARLIER_ANSWERS',
      onChange: (isHidden, model) => isHidden || (model.hidden_for_admin = false),
    }),
    tick('hidden_for_admin', `${prefix}_HIDDEN_FOR_ADMIN`, { isShown: ({ hidden }) => Boolean(hidden) }),
    ...(isDuplicateField(fields, edited)
      ? [
          tick<EditedField>('duplicate', 'DUPLICATE_ON_THIS_FIELD'),
          number<EditedField>('duplicate_days', 'DUPLICATE_DAYS', {
            props: { min: 0 },
            isShown: ({ duplicate }) => Boolean(duplicate),
          }),
        ]
      : []),
  ]
}

/** The settings of a field: its labels, what its type asks for, and the options that all have. */
export const getFieldForm = (context: FieldContext, edited: EditedField): Field[] => [
  ...getLabels(edited),
  ...getOwnFields(context, edited),
  ...getOptions(context, edited),
]

/**
 * getFieldForm doesn't make this distinction: for a separator it would still return label inputs,
 * so this has to be asked separately.
 */
export const hasSettings = ({ type }: EditedField) => type !== 'separator' && type !== 'line_space'
