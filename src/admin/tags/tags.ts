/*
 * Configures the administration list of shared tags: columns, a filter, an editing form and
 * removal. `panel` loads one tag, `toForm` gives it its lines of manager addresses, and `save`
 * sends it. When the server refuses unknown addresses, `save` keeps them in `unknown`, from which
 * `getRefusal` builds the error for the address field. `unfolded` is state of the list rather than
 * of a row: it holds the one tag whose managers are open.
 */
import { h, ref } from 'vue'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { addressHint } from '@/components/ui/form/addresses'
import { color, group, lines, number, picker, richText, text, tick } from '@/components/ui/form/fields'
import { quietly, type ErrorBody } from '@/core/http'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { byPosition } from '@/services/byPosition'
import { tagColors } from '@/services/colors'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import type { AdminTag } from '@/services/posts/tags/records'
import { Tags } from '@/services/posts/tags/tags'
import { drawLines, toNames } from './cells'
import ManagersCell from './ManagersCell.vue'

type TagForm = Partial<AdminTag>

/** Some servers don't tell the managers that were named from those who belong to a user group. */
const toForm = ({ tagUsers, ...tag }: TagForm): TagForm => ({
  ...tag,
  tagUserEmails: tag.tagUserEmails ?? (tagUsers ?? []).map(({ email }) => email),
})

/** Addresses that nobody has, from the last refusal. */
const unknown = ofPerson(ref<string[]>([]))
/**
 * Gives the `content` object around the addresses, not the addresses themselves, and undefined
 * when the body has no data. The cast only informs the type checker, hence the optional chaining.
 */
const getUnknown = ({ data }: ErrorBody) => (data as { content?: { remaining_users?: string[] } })?.content

/**
 * Serves new and existing tags alike, as Tags.add gets both. The addresses of the previous attempt
 * are dropped before sending, so that they don't outlast a save that succeeds or fails for another
 * reason.
 */
async function save(tag: TagForm) {
  unknown.value = []
  try {
    return await quietly(Tags.add({ ...tag, admin: true }), (failure) => Boolean(getUnknown(failure)))
  } catch (failure) {
    unknown.value = getUnknown(failure as ErrorBody)?.remaining_users ?? []
    // Thrown on, as the caller would otherwise take the refusal for a successful save.
    throw failure
  }
}
/** For those that are still in the form. */
function getRefusal({ tagUserEmails = [] }: TagForm) {
  // A line counts when it contains the address, so a name written around it doesn't matter. With
  // two refused addresses and one of their lines deleted, only the other is still named; with both
  // gone the text is empty.
  const addresses = unknown.value.filter((address) => tagUserEmails.some((line) => line.includes(address)))
  return addresses.length ? t('UI_NOBODY_ADDRESS_X', { addresses: addresses.join(', ') }) : ''
}

const panel = new EditPanel<TagForm>({
  name: 'add_tag',
  // Found in the whole list, with both ids made numbers, so that '12' and 12 match. An id that no
  // tag has gives undefined.
  load: async ({ id }) => (await Tags.getAllAdminTags()).find((each) => Number(each.id) === Number(id)),
  save,
  toForm,
})

const yesOrNo = (flag?: boolean) => t(flag ? 'DIALOG_YES' : 'DIALOG_NO')
const flagColumn = (key: 'isEssential' | 'isWeeklyListing' | 'isPostsStacked', name: string) => ({
  key,
  name,
  selector: (tag: TagForm) => yesOrNo(tag[key]),
  sortable: true,
  center: true,
})

/** The tag whose managers are unfolded. */
const unfolded = ofPerson(ref<number>())

/** The tags that the platform offers to everyone. */
export default defineList<TagForm, OrganizationalUnit[]>({
  title: 'SHARED_TAGS',
  load: () => Tags.getAllAdminTags(),
  search: ({ name }) => [name],
  searchLabel: 'ADMIN_SEARCH_TAGS',
  // The filter bears the name that the state 'auth.admin.tags' hands to listAddress; rename both
  // together.
  filters: () => [
    { name: 'essential', label: 'ADMIN_SEARCH_ESSENTIAL_TAGS', matches: ({ isEssential }) => Boolean(isEssential) },
  ],
  sort: byPosition,
  columns: () => [
    {
      key: 'position',
      name: 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL',
      selector: ({ position }) => position,
      sortable: true,
      center: true,
    },
    { key: 'id', name: 'Id', selector: ({ id }) => id, sortable: true },
    {
      key: 'name',
      name: 'ADMIN_MENU_BRANDS_NAME_LABEL',
      selector: ({ name }) => name,
      // `color` is renamed because the field builder of that name is imported above. The
      // non-breaking space keeps the icon on the line of the name.
      cell: ({ name, color: background }) => [
        h('i', { class: 'icon-tag', style: { color: background }, 'aria-hidden': true }),
        `\u00a0${name}`,
      ],
      sortable: true,
      isTitle: true,
      minWidth: '120px',
    },
    flagColumn('isEssential', 'ADMIN_TAGS_IS_ESSENTIAL'),
    flagColumn('isWeeklyListing', 'ADMIN_TAGS_IS_WEEKLY_LISTING_SHORT'),
    flagColumn('isPostsStacked', 'ADMIN_TAGS_IS_POST_STACKED_SHORT'),
    {
      key: 'groups',
      name: 'TAG_ORGANIZATIONAL_UNIT_LABEL',
      selector: ({ organizationalUnits }) => toNames(organizationalUnits).join(' '),
      sortable: true,
      cell: ({ organizationalUnits }) => drawLines(toNames(organizationalUnits), t('TAG_ORGANIZATIONAL_UNIT_EMPTY')),
    },
    {
      key: 'managers',
      name: 'TAG_USERS_LABEL',
      selector: ({ tagUsers }) => (tagUsers ?? []).map(({ email }) => email).join(' '),
      sortable: true,
      minWidth: '140px',
      style: { overflowWrap: 'anywhere' },
      cell: (tag) =>
        h(ManagersCell, {
          tag: tag as AdminTag,
          isUnfolded: unfolded.value === tag.id,
          // One id is held, so opening tag 8 closes tag 7, and toggling 8 again leaves undefined:
          // none is open.
          onToggle: () => (unfolded.value = unfolded.value === tag.id ? undefined : tag.id),
        }),
    },
  ],
  edit: {
    panel,
    title: 'ADD_ADMIN_TAGS',
    addLabel: 'ADD_ADMIN_TAGS',
    isFullscreen: true,
    blank: () => ({ name: '', color: '' }),
    reloads: true,
    load: () => OrganizationalUnits.getAll(),
    // `units` is what `load` above has fetched, and it serves both pickers of organizational
    // units.
    fields: (_tag, _list, units) => [
      text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', {
        required: 'TAG_NO_TITLE',
      }),
      richText('description', 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL', {
        props: {
          toolbar: [
            ['bold', 'italic', 'underline'],
            ['ordered', 'bullet'],
            ['link', 'image'],
          ],
        },
      }),
      color('color', 'ADD_TAGS_COLOR', { required: 'TAG_NO_COLOR', props: { palette: tagColors } }),
      number('position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL'),
      tick('isEssential', 'ADMIN_TAGS_IS_ESSENTIAL'),
      tick('isWeeklyListing', 'ADMIN_TAGS_IS_WEEKLY_LISTING'),
      tick('isPostsStacked', 'ADMIN_TAGS_IS_POST_STACKED'),
      picker('organizationalUnits', 'TAG_ORGANIZATIONAL_UNITS', {
        props: { multiple: true, placeholder: t('WRITE_OU_NAMES'), options: units },
      }),
      group('TAG_USERS_LABEL', [
        lines('tagUserEmails', 'ADMIN_TAG_USERS', {
          hint: addressHint,
          // A function, because the error depends on the lines as they stand in the form:
          // correcting a refused address takes it out of the text.
          props: (tag: TagForm) => ({ error: getRefusal(tag) }),
        }),
        picker('adminOrganizationalUnits', 'TAG_ORGANIZATIONAL_UNITS_ADMIN', {
          props: { multiple: true, placeholder: t('WRITE_OU_NAMES'), options: units },
        }),
      ]),
    ],
  },
  remove: {
    send: (tag, seen) => Tags.delete(tag as AdminTag, seen),
    title: 'TAG_DELETE_CONFIRM_TITLE',
    text: 'TAG_DELETE_CONFIRM_TEXT',
    button: 'TAG_DELETE_CONFIRM_YES',
    done: 'TAG_DELETE_DONE',
    failed: 'TAG_DELETE_FAIL',
  },
})
