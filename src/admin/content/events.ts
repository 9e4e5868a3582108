/*
 * Describes the back office list of home page events, with their place, date and audience. Stored
 * events pass through toForm on their way into the edit panel, where the date becomes a Date and
 * the audience takes the shape that its field works with. New events start from the blank record,
 * which has to carry the same audience members.
 */
import { audience } from '@/admin/fields/fields'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { dateTime, longText, text } from '@/components/ui/form/fields'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { dateFormat } from '@/presentation/dates'
import { Homepage, homepageEventShape, type HomepageEvent } from '@/services/homepage'
import { createAudience, toAudience } from '@/services/workspaces/audience'
import { createOptions } from './common'

/**
 * The order of the spreads matters: the audience members and the date replace those of the stored
 * event. An event without a date keeps its empty value instead of being turned into a moment.
 */
const toForm = (event: HomepageEvent): HomepageEvent => ({
  ...event,
  ...toAudience(event),
  date: event.date && toMoment(event.date).toDate(),
})

/** The dated events of the home page. */
export default defineList<HomepageEvent>({
  title: 'EVENTS',
  load: () => Homepage.getEvents(),
  search: ({ name, description, geolocation }) => [name, description, geolocation],
  columns: () => [
    { key: 'name', name: 'ADMIN_MENU_BRANDS_NAME_LABEL', selector: ({ name }) => name, sortable: true },
    { name: 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL', selector: ({ description }) => description },
    { key: 'place', name: 'PLACE', selector: ({ geolocation }) => geolocation, sortable: true },
    {
      key: 'date',
      name: 'FOLDER_HEAD_DATE',
      // Moment's bare format() writes ISO 8601, year first, so comparing these texts follows the
      // calendar, which the human wording of the cell wouldn't.
      selector: ({ date }) => date && toMoment(date).format(),
      cell: ({ date }) => date && dateFormat(date, 'human'),
      sortable: true,
    },
  ],
  edit: {
    panel: new EditPanel(
      createOptions('add_edit_event', Homepage.getEvents, Homepage.saveEvent, {
        reads: homepageEventShape,
        toForm,
      }),
    ),
    title: 'CREATE_OR_EDIT_EVENT',
    label: 'ADMIN_MENU_BRANDS_EDIT_BRAND_LABEL',
    addLabel: 'CREATE_EVENT',
    incomplete: 'ADMIN_MENU_BRANDS_FORM_ERROR',
    isFullscreen: true,
    // The audience is spread into the record itself, since its field has no single member to write
    // to but changes several.
    blank: () => ({ name: null, description: null, geolocation: null, date: null, ...createAudience() }),
    fields: () => [
      text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', { required: true }),
      longText('description', 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL', { required: true }),
      text('geolocation', 'PLACE', { required: true, isHalf: true }),
      dateTime('date', 'FOLDER_HEAD_DATE', {
        required: true,
        isHalf: true,
        props: { placeholder: t('QV_CREATE_CAMPAIGN_DATE_START_PLACEHOLDER') },
      }),
      audience(),
    ],
  },
  remove: { send: Homepage.deleteEvent, label: 'ADMIN_MENU_BRANDS_DELETE_BRAND_LEVEL' },
})
