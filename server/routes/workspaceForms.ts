/*
 * Saves the forms that posts are written with, either from the editor or imported as JSON text.
 * Both ways end in `save`, which checks the name and lets `readInputs` number the fields. Saving
 * from the editor then passes the old and new fields to `followRenamed` and settles which
 * workspaces use the form. Both steps must follow `save`, because a new form and its new fields
 * have no final ids before it.
 */
import { ByName, Each, Fields, Figure, Flag, Html, Id, Known, List, LongText, Scalar, type Sent, Text } from '../bodies'
import { defineRoutes, only, refuse, takes } from '../requests'
import { followRenamed, renamedValue } from '../records/renamedValues'
import type { FormInput, WorkspaceForm } from '../records/workspaces'

/**
 * Describes one field of a form as it is sent. `Sent<typeof input>` derives the type used in
 * `readInputs` from it, so the two change together.
 */
const input = {
  id: Figure,
  type: Text,
  label: Html,
  label_render: Text,
  explanation: LongText,
  default: Scalar,
  ...Each(Flag, 'require', 'hidden', 'hidden_for_admin', 'duplicate', 'has_condition'),
  duplicate_days: Figure,
  input_condition: Fields({ id: Figure }),
  value_condition: Text,
  // Choices
  values: List(Text),
  level_config: Fields({ id: Figure }),
  qualifications: List(Text),
  ...Each(Flag, 'has_dynamic_values', 'has_limited_values_count', 'has_qualified_values'),
  // Texts, files and addresses
  ...Each(Figure, 'limited_values_count', 'limited_character_count'),
  ...Each(Flag, 'has_limited_character_count', 'has_read_more', 'photo_grid', 'limit_extensions'),
  extensions: List(Text),
  selected_extensions: ByName(Flag),
  ...Each(Flag, 'opportunity_mode', 'recruiting_mode'),
}
const form = { name: Text, workspace_form_inputs: List(Fields(input)) }

/** The forms for writing posts. A form is always saved as a whole. */
export default defineRoutes((server) => {
  const { api, store, workspaces } = server
  const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
  const { forms, all } = workspaces
  const counters = store.collection<{ id: string; last: number }>('counters')

  /**
   * New fields get ids that no form has ever used, since posts keep the answers to deleted ones. Conditions are changed
   * to these ids.
   */
  function readInputs(sent: Sent<typeof input>[], known: number[]) {
    const used = forms.all().flatMap((form) => form.workspace_form_inputs.map(({ id }) => id))
    // The counter remembers ids whose fields have since been deleted, and the ids in use cover a
    // counter that doesn't exist yet. With a counter at 40 and 37 as the highest id in use, the
    // next field gets 41.
    let last = Math.max(counters.get('form_inputs')?.last ?? 0, ...used)
    // An id is kept only if this same form already had it. With known ids 3 and 5 and `last` at 9,
    // the sent ids 3, none and 8 become 3, 10 and 11.
    const ids = sent.map(({ id }) => (id && known.includes(id) ? id : ++last))
    counters.insert({ id: 'form_inputs', last })
    return sent.map(({ input_condition, ...input }, index) => {
      // A condition names its field by the id that was sent, so its place in the list leads to the
      // new id: if field 8 became 11, a condition on 8 becomes one on 11. The test for `id` stops
      // fields without one from matching a missing condition. If no field matches, the condition
      // is dropped.
      const source = sent.findIndex(({ id }) => id && id === input_condition?.id)
      return {
        ...input,
        id: ids[index],
        type: input.type || refuse(400),
        order: index + 1,
        label: input.label ?? '',
        label_render: input.label_render ?? '',
        values: input.values ?? [],
        level_config: input.level_config?.id ? { id: input.level_config.id } : null,
        input_condition: source < 0 ? null : { id: ids[source], type: sent[source].type },
      } as FormInput
    })
  }

  function save({ name, workspace_form_inputs: inputs = [] }: Sent<typeof form>, known?: WorkspaceForm) {
    const ids = known?.workspace_form_inputs.map(({ id }) => id) ?? []
    const fields = { name: name?.trim() || refuse(400), workspace_form_inputs: readInputs(inputs, ids) }
    // Without a known form the id is undefined and a new form results, so callers must take the id
    // from what is returned.
    return forms.insert({ id: known?.id, ...fields })
  }

  const saving = {
    workspaceForm: Fields({ id: Known('administer form'), ...form }),
    workspaces: List(Id('administer workspace')),
    /** Only clients that know this server send them. */
    renamedValues: List(renamedValue),
  }
  api.post('/workspaces/forms', takes(saving, editors), ({ named, body }) => {
    const { id: formId, ...sent } = body.workspaceForm ?? refuse(400)
    const before = formId ? named.form : undefined
    const { id, workspace_form_inputs: now } = save(sent, before)
    followRenamed(server, before?.workspace_form_inputs ?? [], now, body.renamedValues ?? [])
    // Works in both directions: listed workspaces get the form, and others that used it lose it. A
    // request without the list counts as an empty one.
    for (const workspace of all.all()) {
      if (body.workspaces?.includes(workspace.id)) all.update(workspace.id, { formId: id })
      else if (workspace.formId === id) all.update(workspace.id, { formId: null })
    }
    return workspaces.form(id)
  })

  // Only the schema is used here. The import arrives as one text, so its content has to be checked
  // separately once it is parsed.
  const { schema } = takes(form)
  api.post('/workspaces/forms/import', takes({ jsonWorkspaceForm: Html }, editors), (request) => {
    let sent: Sent<typeof form>
    try {
      // A missing text becomes an empty one, which isn't valid JSON and so is refused like any
      // other broken text.
      sent = JSON.parse(request.body.jsonWorkspaceForm ?? '')
    } catch {
      return refuse(400)
    }
    // `save` would take missing fields for an empty list, so the import asks for the list
    // explicitly.
    if (!request.validateInput(sent, schema.body) || !sent.workspace_form_inputs) refuse(400)
    // No known form is passed, so an import creates a new form and gives all its fields new ids,
    // whatever ids the text contains.
    return workspaces.form(save(sent).id)
  })
})
