/*
 * Builds the list of organizational units, with the panel that adds and edits them and the way to
 * remove them. Loading fetches the units together with the workspaces and levels that they refer
 * to, then swaps the ids in each unit for records that the form can show. The workspaces are kept
 * in `workspaces` and the levels in `structure`; both are shared by the functions here and must be
 * filled before toForm or getFields runs. Opening one unit reads it again, and saving posts it
 * with its target lists filled in.
 */
import { h, shallowRef } from 'vue'
import WorkspacesField from '@/components/people/WorkspacesField.vue'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { addressHint, tellUnknown } from '@/components/ui/form/addresses'
import { field, lines, number, picker, text, tick, type FormField } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { getLevelName } from '@/services/people/organisation/names'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import type { Level, OrganizationalUnit, OrganizationalUnitForm } from '@/services/people/organisation/records'
import { findChosen } from '@/services/workspaces/audience'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { loadStructure, nameOfLevel, structure } from './structure'

/**
 * Filled by loadTargets, read by toForm and workspacesField. The ref is shallow: assign a new
 * array, as changing the present one in place updates nothing on the page.
 */
const workspaces = ofPerson(shallowRef<Workspace[]>([]))

/**
 * Members of a unit that hold its chosen targets. Loading, saving and the form all go through this
 * list, and `as const` makes Target the union of exactly these names.
 */
const targets = ['readable_workspaces_target', 'writable_workspaces_target', 'levels_target'] as const
type Target = (typeof targets)[number]

/** The records behind the ids. */
const toForm = (unit: OrganizationalUnit): OrganizationalUnitForm => ({
  ...unit,
  readable_workspaces_target: findChosen(unit.readable_workspaces_target, workspaces.value),
  writable_workspaces_target: findChosen(unit.writable_workspaces_target, workspaces.value),
  levels_target: findChosen(unit.levels_target, structure.levels),
  // The server compares them with what comes back.
  ...Object.fromEntries(targets.map((target) => [`${target}_selected`, unit[target] ?? []])),
})

/** What they are made of. */
async function loadTargets() {
  // Only the workspaces are taken from the answers, because loadStructure puts the levels and
  // their configs into `structure` itself.
  const [all] = await Promise.all([WorkspaceAdministration.getAllWorkspaces([]), loadStructure()])
  workspaces.value = all
}
async function loadUnits() {
  // Units are converted after both requests have ended. toForm looks the ids up in the loaded
  // workspaces and levels, so converting earlier would miss records.
  const [units] = await Promise.all([OrganizationalUnits.getAll(), loadTargets()])
  return units.map(toForm)
}
/** As it is by now. A colleague may have chosen a data feed that is new: then all are asked for again. */
async function loadUnit({ id }: OrganizationalUnitForm) {
  // Ids are compared as numbers, so '7' and 7 are the same unit. One that is gone gives undefined,
  // which is also the result of loadUnit.
  const unit = (await OrganizationalUnits.getAll()).find((each) => Number(each.id) === Number(id))
  // A target is known when as many records were found as the unit has ids. If it holds the ids 3
  // and 8 and only 3 is found, 1 differs from 2 and everything is loaded again. It may only be
  // called with a unit, which the check below sees to.
  const isKnown = (target: Target) => toForm(unit!)[target]?.length === (unit![target] ?? []).length
  if (unit && !targets.every(isKnown)) await loadTargets()
  return unit && toForm(unit)
}

const panel = new EditPanel<OrganizationalUnitForm>({
  name: 'add_organizational_unit',
  load: loadUnit,
  // The lists come after the spread, so a target that is missing or null is sent as an empty
  // array. The `_selected` members made by toForm travel along in the spread.
  save: (unit) =>
    OrganizationalUnits.postOrganizationalUnit({
      ...unit,
      ...Object.fromEntries(targets.map((target) => [target, unit[target] ?? []])),
    }).then(tellUnknown),
  done: 'ADMIN_LEVEL_DIALOG_LEVEL_CONFIG_CREATED_CONFIRM',
  failed: 'ADMIN_LEVEL_DIALOG_LEVEL_CONFIG_CREATED_ERROR',
})

/** A unit is made of one kind of target: once there is one, the other kinds are out of the way. */
const hasTarget = (unit: OrganizationalUnitForm) => targets.some((target) => unit[target]?.length)
/**
 * With nothing chosen, each kind is offered. After one readable workspace is picked, the writers
 * and levels disappear, and they return when it is taken out again. A unit that already has two
 * kinds keeps both on the page.
 */
const isOffered = (target: Target) => (unit: OrganizationalUnitForm) =>
  !hasTarget(unit) || Boolean(unit[target]?.length)
const or = (name: string): FormField =>
  field('', name, () => h('p', { class: 'quiet' }, `- ${t('QV_CREATE_CAMPAIGN_REWARD_OR_LABEL').toUpperCase()} -`), {
    // The divider only makes sense while there is still a choice between kinds, so it goes as soon
    // as one target is there.
    isShown: (unit) => !hasTarget(unit),
  })
const access = field('', 'access', () => h('p', { class: 'quiet' }, t('UI_ACCESS_TO_OLDER')))
const workspacesField = (target: Target, right: string) =>
  field<OrganizationalUnitForm>(target, `${t('ORGANIZATIONAL_UNIT_DATAFEED')} (${t(right)})`, WorkspacesField, {
    isShown: isOffered(target),
    props: { options: workspaces.value, placeholder: 'QV_CREATE_CAMPAIGN_CHOOSE_WORKSPACE' },
  })

/**
 * Builds the fields anew on each call, because the options are read from `workspaces` and
 * `structure` at that moment. A constant list would keep the empty arrays from before loading.
 */
function getFields(): FormField[] {
  const isNamed = ({ index }: Level) => structure.configs.some((config) => Number(config.index) === Number(index))
  return [
    text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', { required: true }),
    tick('entity', 'ADMIN_MENU_HELPDESK_COMMON_ENTITY_LABEL', { hint: 'UI_GROUP_OWN_SETTINGS' }),
    tick('for_externals', 'FOR_EXTERNALS'),
    tick('targetable', 'ADMIN_MENU_HELPDESK_COMMON_CAMPAIGN_TARGET_LABEL'),
    access,
    workspacesField('readable_workspaces_target', 'WORKSPACE_READERS'),
    or('or writers'),
    workspacesField('writable_workspaces_target', 'WORKSPACE_WRITERS'),
    or('or levels'),
    picker('levels_target', `${t('ORGANIZATIONAL_UNIT_LEVEL')} ${t('UI_ONLY_CONFIGURED_LEVELS_LISTED')}`, {
      isShown: isOffered('levels_target'),
      props: {
        multiple: true,
        placeholder: t('QV_CREATE_CAMPAIGN_CHOOSE_LEVEL'),
        options: structure.levels.filter((level) => level.name && isNamed(level)),
        // Groups the levels under the name of their dimension. The options above leave out levels
        // without a name and those whose index has no config.
        groupOf: ({ index }: Level) => getLevelName(structure.configs, index),
        textOf: nameOfLevel,
      },
    }),
    lines('excluded_emails', 'EXCLUDE_USERS_FOR_OU', { hint: addressHint, props: { rows: 4 } }),
    lines('manualUserEmails', 'ADD_USERS_FOR_OU', { hint: addressHint, props: { rows: 4 } }),
    text('staff_count', 'STAFF_COUNT', { isHalf: true }),
    number('position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL', { isHalf: true, props: { min: 0 } }),
  ]
}

/**
 * A position that is missing or not a number counts as 0, so the subtraction in `sort` can't
 * become NaN.
 */
const positionOf = ({ position }: OrganizationalUnitForm) => Number(position) || 0

/** Named parts of the staff that contents, campaigns and settings are meant for. */
export default defineList<OrganizationalUnitForm>({
  title: 'ORGANIZATIONAL_UNITS',
  load: loadUnits,
  search: ({ name }) => [name],
  // Equal positions give 0, and then the id decides: at position 2 both, ids 9 and 12 give -3, so
  // 9 comes first.
  sort: (one, other) => positionOf(one) - positionOf(other) || Number(one.id) - Number(other.id),
  columns: () => [
    { key: 'position', name: 'UI_POSITION', selector: ({ position }) => position, sortable: true },
    { key: 'id', name: 'Id', selector: ({ id }) => id, sortable: true },
    { key: 'name', name: 'ADMIN_MENU_BRANDS_NAME_LABEL', selector: ({ name }) => name, sortable: true, isTitle: true },
  ],
  edit: {
    panel,
    title: 'ADD_ORGANIZATIONAL_UNIT',
    label: 'ADMIN_MENU_BRANDS_EDIT_BRAND_LABEL',
    addLabel: 'ADD_ORGANIZATIONAL_UNIT',
    isFullscreen: true,
    // A new unit has no id yet. Target lists that are left out here are added as empty ones when
    // it is saved.
    blank: () =>
      ({
        name: '',
        entity: false,
        targetable: false,
        workspaces_target: [],
        levels_target: [],
        total_users: 0,
      }) as OrganizationalUnitForm,
    fields: getFields,
    reloads: true,
  },
  remove: {
    send: (unit, seen) => OrganizationalUnits.deleteOrganizationalUnit({ id: unit.id! }, seen),
    label: 'ADMIN_MENU_BRANDS_DELETE_BRAND_LEVEL',
    text: 'UI_DELETE_MAY_OPEN',
  },
})
