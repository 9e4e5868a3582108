import { idsOf } from '@/services/comparedState'
import type { Trigger } from './records'

/** What the deletion of a trigger rests on: the tags that it gives, and to which posts. */
export const toTriggerState = (trigger: Trigger) => [
  trigger.name || '',
  Boolean(trigger.enabled),
  ...[trigger.tags, trigger.categories, trigger.workspaces, trigger.folders].map((chosen) => idsOf(chosen)),
  (trigger.triggerWorkspaceInputs ?? []).map(({ workspaceFormInput, workspaceFormInputValue }) => [
    Number(workspaceFormInput.id),
    workspaceFormInputValue || '',
  ]),
]
