import type { WorkspaceFormInputValue } from '@/services/posts/records'

type Answer = Pick<WorkspaceFormInputValue, 'workspace_form_input'>

const getLabel = ({ workspace_form_input }: Answer) => workspace_form_input.label?.toLowerCase() ?? ''

// Class names by which a customer's style sheet reaches a single field. They have always been made in two ways.
export const getTextHook = (answer: Answer) => getLabel(answer).replace(/[^a-z0-9]/g, '_')
export const getLongTextHook = (answer: Answer) => getLabel(answer).replace(/\s/g, '_')
