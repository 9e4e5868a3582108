/*
 * Describes the back office list of home page tips, which consist of one text. That text is what
 * the list shows and searches, and the only field of the form.
 */
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { longText } from '@/components/ui/form/fields'
import { Homepage, type HomepageTip } from '@/services/homepage'
import { createOptions } from './common'

/** The "did you know" texts of the home page. */
export default defineList<HomepageTip>({
  title: 'TIPS',
  load: () => Homepage.getTips(),
  search: ({ description }) => [description],
  // Without a key or sortable, unlike the name columns of brands and events.
  columns: () => [
    {
      name: 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL',
      selector: ({ description }) => description,
      style: { fontWeight: 400 },
    },
  ],
  edit: {
    panel: new EditPanel(createOptions('add_edit_tip', Homepage.getTips, Homepage.saveTip)),
    title: 'CREATE_OR_EDIT_TIP',
    label: 'ADMIN_MENU_BRANDS_EDIT_BRAND_LABEL',
    addLabel: 'CREATE_TIP',
    incomplete: 'ADMIN_MENU_BRANDS_FORM_ERROR',
    // Starts as null, which the required field below doesn't accept, so an untouched tip can't be
    // saved.
    blank: () => ({ description: null }),
    fields: () => [longText('description', 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL', { required: true })],
  },
  remove: { send: Homepage.deleteTip, label: 'ADMIN_MENU_BRANDS_DELETE_BRAND_LEVEL' },
})
