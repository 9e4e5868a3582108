/*
 * Defines the administration's list of forms, which are gathered from the workspaces that use them
 * rather than loaded by themselves. Adding and editing only navigate to the editor's routes, while
 * exporting copies a row to the clipboard as JSON. The workspaces are left out of that copy, so an
 * imported form brings no links along.
 */
import { copyText } from '@/services/clipboard'
import { h } from 'vue'
import { defineList } from '@/components/shell/list/defineList'
import { go } from '@/core/router/router'
import type { GatheredForm } from '@/services/workspaces/forms/records'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import LinkedFeeds from './LinkedFeeds.vue'

/** Gives the text that the editor imports. */
const copyForm = ({ workspaces: _, ...form }: GatheredForm) => copyText(JSON.stringify(form), 'UI_COPIED')

/** The forms in which people write posts. */
export default defineList<GatheredForm>({
  title: 'ADMIN_WORKSPACE_FORMS_TITLE_LIST',
  load: async () =>
    WorkspaceForms.extractWorkspaceFormsFromWorkspaces(await WorkspaceAdministration.getAllWorkspaces()),
  // A form is found by its own name or by that of a workspace linked to it.
  search: ({ name, workspaces }) => [name, ...workspaces.map((workspace) => workspace.name)],
  columns: () => [
    { key: 'name', name: 'WORKSPACE_CUSTOM_FORM_NAME', selector: ({ name }) => name, sortable: true },
    { name: 'UI_LINKED_DATA_FEED', cell: ({ workspaces }) => h(LinkedFeeds, { workspaces }) },
  ],
  actions: () => [
    { label: 'UI_NEW_FORM', icon: 'icon-add-circle', isMain: true, run: () => go('auth.admin.forms.add') },
  ],
  rowActions: () => [
    {
      icon: 'pencil-1',
      label: 'ADMIN_MENU_HELPDESK_COMMON_EDIT_BUTTON_LABEL',
      // The name formId must match the parameter in the address of this route.
      run: ({ id }) => go('auth.admin.forms.edit', { formId: id }),
    },
    { icon: 'clipboard', label: 'QV_CAMPAIGN_EXPORT', run: copyForm },
  ],
})
