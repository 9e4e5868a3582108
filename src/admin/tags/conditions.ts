import { t } from '@/core/translations/translate'
import type { TriggerWorkspaceInput } from '@/services/posts/triggers/records'

/** A condition as people read it. */
export const describeCondition = ({ workspaceFormInputValue: value, workspaceFormInput }: TriggerWorkspaceInput) =>
  t('ADMIN_TRIGGER_WORKSPACE_INPUT_TEXT', {
    value,
    label: workspaceFormInput.label,
    form: workspaceFormInput.workspaceForm?.name ?? '',
  })
