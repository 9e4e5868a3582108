/*
 * Builds the list of profile fields and the form that adds, changes and removes them through
 * ProfileSettings. Whether a record has an id decides between adding and editing: it changes the
 * titles, and the type can be chosen only for a new field.
 */
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { number, select, text, texts } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { ProfileSettings, type ProfileField } from '@/services/people/profileSettings'

/**
 * Translates on each call instead of once on import, so the names follow the language in use at
 * that time.
 */
const getTypes = () => ProfileSettings.types.map(({ name, value }) => ({ name: t(name), value }))
/**
 * A type that isn't among the known ones gives undefined, so its column has no name to show.
 */
const nameOfType = ({ type }: ProfileField) => getTypes().find(({ value }) => value === type)?.name

const panel = new EditPanel<ProfileField>({
  name: 'profile_setting_form',
  // Picks the field out of a fresh list, with ids compared as numbers. It gives undefined if the
  // field has been deleted meanwhile.
  load: async ({ id }) => (await ProfileSettings.getAllSettings()).find((field) => Number(field.id) === Number(id)),
  save: (field) => ProfileSettings.save(field),
  done: 'ADMIN_PROFILE_SAVED',
  failed: 'ADMIN_PROFILE_FAIL',
  duration: 3500,
})

/** The fields that the platform adds to everybody's profile. */
export default defineList<ProfileField>({
  title: 'UI_MANAGE_PROFILE_FIELDS',
  load: () => ProfileSettings.getAllSettings(),
  search: ({ field_name }) => [field_name],
  columns: () => [
    { key: 'name', name: 'ADMIN_PROFILE_FIELD_NAME_LABEL', selector: ({ field_name }) => field_name, sortable: true },
    { key: 'type', name: 'ADMIN_PROFILE_TYPE_LABEL', selector: nameOfType, sortable: true },
    { key: 'order', name: 'ADMIN_PROFILE_ORDER_LABEL', selector: ({ order }) => order, sortable: true },
  ],
  edit: {
    panel,
    title: ({ id }) => (id ? 'PROFILE_SETTING_EDIT_DIALOG_TITLE' : 'WORKSPACE_ADD_CUSTOM_FIELD'),
    saveLabel: 'ADMIN_PROFILE_SAVE_BUTTON',
    // Without an id, this record selects the wording for adding and shows the choice of type.
    blank: () => ({ field_name: null, type: 'text', values: [''], order: 1 }),
    fields: ({ id }) => [
      text('field_name', id ? 'PROFILE_SETTING_EDIT_INPUT_NAME' : 'ADMIN_PROFILE_FIELD_NAME_LABEL', { required: true }),
      number('order', 'ADMIN_PROFILE_ORDER_LABEL'),
      select('type', 'ADMIN_PROFILE_TYPE_LABEL', getTypes, { isShown: () => !id }),
      texts('values', 'ADMIN_PROFILE_VALUES_LABEL', {
        required: true,
        // Judged by the record that is passed in, so the values depend on its present type and not
        // on the one it was loaded with.
        isShown: (field: ProfileField) => ProfileSettings.needsValues(field),
        props: { placeholder: 'ADMIN_PROFILE_ADD_VALUE_PLACEHOLDER', addLabel: 'ADMIN_PROFILE_ADD_VALUE_LABEL' },
      }),
    ],
  },
  remove: {
    send: (field, seen) => ProfileSettings.delete(field, seen),
    title: 'ADMIN_PROFILE_DELETE_TITLE',
    text: 'ADMIN_PROFILE_DELETE_TEXT',
    button: 'ADMIN_PROFILE_DELETE_TITLE',
    done: 'ADMIN_PROFILE_DELETE_SUCCEEDED_TEXT',
  },
})
