/*
 * Builds the action sheet of a workspace from one list of options, each with its label, its
 * condition and what it runs. The exports share a path: ask for a period, forge an address from
 * it, then open or download that address. The editors get the scope's workspace request or a way
 * to send it again, so that a change can show in the feed.
 */
import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { toId } from '@/core/router/params'
import { Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Attachment } from '@/services/files/attachment/attachment'
import { getFormFilters, readSelection } from '@/services/posts/filters'
import { PostExports } from '@/services/posts/exports'
import { isSilenced, toggleFollowing, toggleSilence } from '@/services/workspaces/following'
import type { Workspace } from '@/services/workspaces/records'
import * as rights from '@/services/workspaces/rights'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { FeedScope } from '@/components/posts/scope/feedScope'
import { ParticipantEditor } from '@/components/posts/workspace/participantEditor'
import { SettingsEditor } from '@/components/posts/workspace/settingsEditor'
import { askPeriod } from './period'

type ForgeUrl = (workspaceId: number, start: number, end: number, query?: string) => string

/**
 * Gives null when no period was chosen, so each caller has to test the address before using it.
 */
async function exportFrom(scope: FeedScope, title: string, forgeUrl: ForgeUrl, text?: string) {
  const period = await askPeriod(title, text)
  if (!period) return null
  // The press that opened the options may have closed a filter's list: its posts have come since.
  const { query = [] } = toId(Route.params.workspace) === scope.workspaceId ? Route.params : scope.params
  // Several filters travel as one string, "a///b"; without a query the list starts out empty.
  const filters = getFormFilters(readSelection(query)).join('///')
  // The bounds are in seconds and take in both days whole: a period of one ordinary day spans
  // 86399.
  return forgeUrl(scope.workspaceId!, period.start.unix(), period.end.unix(), filters)
}

const open = async (address: Promise<string | null>) => {
  const found = await address
  if (found) await Config.openUrl(found)
}

/**
 * An option without isOffered is always shown; the default is set where the list is filtered.
 */
interface Option {
  label: string
  isOffered?: boolean
  run: () => unknown
}

function getOptions(scope: FeedScope, workspace: Workspace): Option[] {
  const { id } = workspace
  return [
    {
      label: 'DOWNLOAD_CSV',
      isOffered: rights.mayExportPosts(workspace),
      run: () =>
        open(exportFrom(scope, t('UI_EXPORT_POSTS'), (...values) => PostExports.forgeDownloadCSVUrl(...values))),
    },
    {
      label: 'DL_ALL_FILES',
      isOffered: rights.mayExportFiles(workspace),
      async run() {
        // Leaves out the fourth value, the filters: this export depends on the workspace and the
        // period alone.
        const forgeUrl: ForgeUrl = (_, start, end) => Attachment.forgeAllWorkspaceAttachmentsUrl(id, start, end)
        const address = await exportFrom(scope, t('DL_ALL_FILES'), forgeUrl, t('UI_EXPORT_TEXT'))
        if (address) Attachment.download(address)
      },
    },
    {
      label: 'DOWNLOAD_WORKSPACE_USERS',
      isOffered: rights.mayExportParticipants(workspace),
      run: () => Config.openUrl(Workspaces.downloadWorkspaceUsers(id)),
    },
    {
      label: 'WRITERS_DOWNLOAD_CSV',
      isOffered: rights.mayExportOwnPosts(workspace),
      run: () =>
        open(
          exportFrom(scope, t('UI_EXPORT_OWN_POSTS'), (...values) => PostExports.forgeDownloadWriterCSVUrl(...values)),
        ),
    },
    {
      label: isSilenced(workspace) ? 'SILENT_MODE_OFF' : 'SILENT_MODE_ON',
      isOffered: Boolean(workspace.silent_mode && workspace.is_user_in_ous_for_half_read_management),
      run: () => toggleSilence(workspace),
    },
    {
      label: workspace.user_is_subscribed ? 'WORKSPACE_USER_SUBSCRIPTION_DELETE' : 'WORKSPACE_USER_SUBSCRIPTION_ADD',
      run: () => toggleFollowing(workspace),
    },
    {
      label: 'WORKSPACE_EDIT_DIALOG_TITLE',
      isOffered: rights.isOwner(workspace),
      // Takes the request itself, not the workspace in it, unlike the editor of participants
      // below.
      run: () => ask(SettingsEditor.show(scope.workspace!)),
    },
    {
      label: 'WORKSPACE_EDIT_USERS_DIALOG_TITLE',
      isOffered: rights.mayManageParticipants(workspace),
      // The callback loads the workspace again through the scope's own request, whose value the
      // next sheet is built from.
      run: () => ask(ParticipantEditor.show(workspace, () => scope.workspace!.send())),
    },
  ]
}

/**
 * Needs a scope whose workspace has already loaded. Labels and conditions are worked out anew at
 * each opening, so a workspace that was silenced meanwhile offers SILENT_MODE_OFF.
 */
export function showWorkspaceOptions(scope: FeedScope) {
  const options = getOptions(scope, scope.workspace!.value!).filter(({ isOffered = true }) => isOffered)
  Alert.showActionSheet({
    title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'),
    buttons: options.map(({ label, run }) => ({ label: t(label), callback: () => void run() })),
  })
}
