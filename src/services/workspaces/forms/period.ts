import type { Workspace, WorkspaceFormInput } from '@/services/workspaces/records'

/** "custom:12" is the answer to a field, "createdAt" the post's own date. */
export function readSetting(setting?: string | null) {
  const [kind, id] = (setting ?? '').split(':')
  return { kind, inputId: parseInt(id, 10) }
}

/** The fields that say from when to when a post lasts, where the calendar of its data feed names both. */
export function findPeriod(workspace?: Workspace | null): { start?: WorkspaceFormInput; end?: WorkspaceFormInput } {
  const find = (setting?: string | null) =>
    workspace?.workspace_form?.workspace_form_inputs.find(
      ({ id, type }) => type === 'date' && Number(id) === readSetting(setting).inputId,
    )
  const [start, end] = [find(workspace?.calendar_sort_field), find(workspace?.calendar_end_field)]
  return start && end && start !== end ? { start, end } : {}
}
