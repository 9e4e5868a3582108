import type { Static } from 'typebox'
import { refuse } from '../answers'
import { Fields, Figure, Text } from '../bodies'
import type { Server } from '../server'
import { getFollowRules } from './followRules'
import { allAnswers, storeAnswers } from './postAnswers'
import { triggersOf } from './triggers'
import type { FormInput, Workspaces } from './workspaces'

/** Refuses a condition on an answer that a colleague has renamed or deleted since the form was opened. */
export function checkOffered(workspaces: Workspaces, inputId: number, value?: string | null) {
  const inputs = workspaces.forms.all().flatMap(({ id }) => workspaces.form(id)!.workspace_form_inputs)
  const input = inputs.find(({ id }) => id === inputId)
  const isFixed = input?.values.length && !input.has_dynamic_values
  if (value && (!input || (isFixed && !input.values.includes(value)))) refuse(409, { error: 'UI_VALUE_GONE' })
}

/** A value of a field that somebody has written anew in its place. */
export const renamedValue = Fields({ inputId: Figure, from: Text, to: Text })
type RenamedValue = NonNullable<Static<typeof renamedValue>>

/**
 * The rules that wait for a renamed value go on waiting for it, and the posts that have chosen it show its new name. What
 * waits for a deleted value stays as it is.
 */
export function followRenamed(server: Server, before: FormInput[], now: FormInput[], renamed: RenamedValue[]) {
  const has = (fields: FormInput[], inputId?: number | null, value?: string | null) =>
    fields.some(({ id, values }) => id === inputId && values.includes(value!))
  const names = new Map(
    renamed
      .filter(
        ({ inputId, from, to }) => has(before, inputId, from) && !has(now, inputId, from) && has(now, inputId, to),
      )
      .map(({ inputId, from, to }) => [`${inputId}/${from}`, to!]),
  )
  const getName = (inputId: number, value?: string | null) => names.get(`${inputId}/${value}`)

  const triggers = triggersOf(server)
  for (const { id, answers } of triggers.filter((one) => one.answers.some((each) => getName(each.inputId, each.value))))
    triggers.update(id, {
      answers: answers.map((each) => ({ ...each, value: getName(each.inputId, each.value) ?? each.value })),
    })
  const rules = getFollowRules(server.store)
  for (const { id, query } of rules.filter((one) => one.query.some((each) => getName(each.field, each.value))))
    rules.update(id, { query: query.map(({ field, value }) => ({ field, value: getName(field, value) ?? value })) })
  const { all } = server.posts
  for (const post of all.filter((one) => allAnswers(one).some((each) => getName(each.inputId, each.text)))) {
    const answers = allAnswers(post).map((each) => ({ ...each, text: getName(each.inputId, each.text) ?? each.text }))
    all.update(post.id, { answers: storeAnswers(answers) })
  }
}
