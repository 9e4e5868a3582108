import { refuse } from '../answers'
import type { Server } from '../server'
import { getFollowRules } from './followRules'
import { triggersOf } from './triggers'
import type { Workspaces } from './workspaces'

/** Refuses a condition on an answer that a colleague has renamed or deleted since the form was opened. */
export function checkOffered(workspaces: Workspaces, inputId: number, value?: string | null) {
  const inputs = workspaces.forms.all().flatMap(({ id }) => workspaces.form(id)!.workspace_form_inputs)
  const input = inputs.find(({ id }) => id === inputId)
  const isFixed = input?.values.length && !input.has_dynamic_values
  if (value && isFixed && !input.values.includes(value)) refuse(409, { error: 'UI_VALUE_GONE' })
}

/**
 * What waits for an answer to a form follows when that value gets another name. The values stand where they stood, unless
 * some have come or gone.
 */
export function followRenamedValues(server: Server) {
  const { forms } = server.workspaces
  const triggers = triggersOf(server)
  const rules = getFollowRules(server.store)
  forms.follow((id, before) => {
    const fields = forms.get(id)?.workspace_form_inputs ?? []
    const getName = (inputId: number, value: string) => {
      const values = fields.find((field) => field.id === inputId)?.values ?? []
      const former = before?.workspace_form_inputs.find((field) => field.id === inputId)?.values ?? []
      const isThere = values.includes(value) || values.length !== former.length
      return isThere ? value : (values[former.indexOf(value)] ?? value)
    }
    const isHere = (inputId: number) => fields.some((field) => field.id === inputId)
    for (const { id: triggerId, answers } of triggers.filter((each) => each.answers.some((one) => isHere(one.inputId))))
      triggers.update(triggerId, {
        answers: answers.map((answer) => ({ ...answer, value: getName(answer.inputId, answer.value) })),
      })
    for (const { id: ruleId, query } of rules.filter((each) => each.query.some((one) => isHere(one.field))))
      rules.update(ruleId, {
        query: query.map(({ field, value }) => ({ field, value: value && getName(field, value) })),
      })
  })
}
