/*
 * Builds the admin list of directories and the form for one of them. `load` fetches the
 * directories along with everything that the form's pickers offer, and leaves the latter in
 * `offered`, which `fields` reads when the form is built. On saving, `toWire` turns the form's
 * record into what the service is sent.
 */
import { shallowReactive } from 'vue'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { field, picker, text, tick } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { DirectoryConfigs } from '@/services/people/organisation/directoryConfigs'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import type { DirectoryConfig, DisplayConfig, Level, OrganizationalUnit } from '@/services/people/organisation/records'
import { Profile } from '@/services/people/profile/profile'
import { getDisplayFields, keyOfField, nameOfField } from './displayFields'
import PinnedLevels from './PinnedLevels.vue'

/**
 * Empty until `load` has run. `load` replaces the three arrays as a whole, which a shallow
 * reactive object notices; a change inside one of them would not be noticed.
 */
const offered = ofPerson(
  shallowReactive({
    units: [] as OrganizationalUnit[],
    levels: [] as Level[],
    fields: [] as DisplayConfig[],
  }),
)

async function load() {
  // The requests run side by side, and if one fails the whole load fails, with `offered` left as
  // it was.
  const [directories, units, levels, configs, contents] = await Promise.all([
    DirectoryConfigs.getDirectoryConfigs(),
    OrganizationalUnits.getOnlyEntities(),
    Levels.getLevels(),
    Levels.getLevelConfigsForDirectory(),
    Profile.getProfileContents(),
  ])
  Object.assign(offered, { units, levels, fields: getDisplayFields(contents, configs) })
  return directories
}

/** The pinned levels tell their places themselves. */
const toWire = ({ directoryLevelConfigs, ...directory }: Partial<DirectoryConfig>) => ({
  ...directory,
  directoryLevelConfigs: (directoryLevelConfigs ?? []).map(({ edit: _edit, ...pinned }, directoryPosition) => ({
    ...pinned,
    directoryPosition,
  })),
})

const panel = new EditPanel<Partial<DirectoryConfig>>({
  name: 'add_directory_config',
  // Asks for all directories again, so the form starts from the stored state and not from the row
  // in the list; undefined if the directory is gone.
  load: async ({ id }) =>
    (await DirectoryConfigs.getDirectoryConfigs()).find((directory) => Number(directory.id) === Number(id)),
  // An id decides between changing and adding. Either way `toWire` drops `edit` from the pinned
  // levels and numbers them by their order in the form: three of them get `directoryPosition` 0, 1
  // and 2, whatever they had before.
  save: (directory) =>
    directory.id
      ? DirectoryConfigs.putDirectoryConfig(toWire(directory) as DirectoryConfig)
      : DirectoryConfigs.postDirectoryConfig(toWire(directory)),
  parts: ['directoryLevelConfigs'],
})

/** The directories, each for some of the people or for all. */
export default defineList<Partial<DirectoryConfig>>({
  title: 'DIRECTORY_MANAGEMENT',
  load,
  columns: () => [{ name: 'UI_NAME_DIRECTORY', selector: ({ name }) => name }],
  edit: {
    panel,
    title: 'ADD_DIRECTORY_CONFIG',
    label: 'ADMIN_MENU_HELPDESK_COMMON_EDIT_BUTTON_LABEL',
    addLabel: 'ADD_DIRECTORY_CONFIG',
    isFullscreen: true,
    blank: () => ({ name: '', directoryLevelConfigs: [] }),
    fields: () => [
      text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', {
        isHalf: true,
        required: 'DIRECTORY_CONFIG_NO_TITLE',
      }),
      tick('enabled', 'ENABLE', { isHalf: true }),
      picker('restrictedOrganizationalUnits', 'BLOG_ADMIN_SETTING_OU_LABEL', {
        props: { multiple: true, placeholder: t('WRITE_OU_NAMES'), options: offered.units },
      }),
      field('directoryLevelConfigs', 'DIRECTORY_CONFIG_PINNED_LEVELS', PinnedLevels, {
        props: { levels: offered.levels },
      }),
      picker('displayConfigs', 'DIRECTORY_CONFIG_DISPLAY_CONFIG', {
        props: {
          multiple: true,
          sortable: true,
          closesAfterChoice: true,
          placeholder: t('WRITE_USER_INFO'),
          options: offered.fields,
          keyOf: keyOfField,
          textOf: nameOfField,
          // Joins the shown name and the field's own name, so `firstName` counts among the words
          // beside its translated label.
          wordsOf: (field: DisplayConfig) => `${nameOfField(field)} ${field.name}`,
        },
      }),
    ],
    reloads: true,
  },
})
