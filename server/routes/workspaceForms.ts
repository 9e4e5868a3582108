import { defineRoutes, found, idsOf, only, refuse } from '../requests'
import type { FormInput, WorkspaceForm } from '../records/workspaces'

type SentInput = Partial<FormInput> & { id?: number | string; value?: unknown }
interface SentForm {
  id?: number | string
  name?: string
  workspace_form_inputs?: SentInput[]
}

/** The forms for writing posts. A form is always saved as a whole. */
export default defineRoutes(({ api, workspaces }) => {
  const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
  const { forms, all } = workspaces

  /** New fields get ids that no other form uses, and conditions are changed to these ids. */
  function readInputs(sent: SentInput[], known: number[]): FormInput[] {
    let last = Math.max(0, ...forms.all().flatMap((form) => form.workspace_form_inputs.map(({ id }) => id)))
    const ids = sent.map(({ id }) => (known.includes(Number(id)) ? Number(id) : ++last))
    return sent.map(({ value: _value, input_condition, ...input }, index) => {
      const source = sent.findIndex(({ id }) => id && Number(id) === Number((input_condition as SentInput | null)?.id))
      return {
        ...input,
        id: ids[index],
        type: input.type ?? refuse(400),
        order: index + 1,
        label: input.label ?? '',
        label_render: input.label_render ?? '',
        values: input.values ?? [],
        level_config: input.level_config?.id ? { id: Number(input.level_config.id) } : null,
        input_condition: source < 0 ? null : { id: ids[source], type: sent[source].type },
      }
    })
  }

  function save(sent: SentForm | undefined) {
    const name = sent?.name?.trim()
    if (!name) refuse(400)
    const known = sent!.id ? found(forms.get(Number(sent!.id))) : undefined
    const ids = known?.workspace_form_inputs.map(({ id }) => id) ?? []
    const workspace_form_inputs = readInputs(sent!.workspace_form_inputs ?? [], ids)
    return forms.insert({ id: known?.id, name, workspace_form_inputs } as WorkspaceForm)
  }

  api.post<{ Body: { workspaceForm?: SentForm; workspaces?: { id: number }[] } }>(
    '/workspaces/forms',
    editors,
    ({ body }) => {
      const { id } = save(body.workspaceForm)
      const linked = idsOf(body.workspaces)
      for (const workspace of all.all()) {
        if (linked.includes(workspace.id)) all.update(workspace.id, { formId: id })
        else if (workspace.formId === id) all.update(workspace.id, { formId: null })
      }
      return workspaces.form(id)
    },
  )

  api.post<{ Body: { jsonWorkspaceForm?: string } }>('/workspaces/forms/import', editors, ({ body }) => {
    let sent: SentForm
    try {
      sent = JSON.parse(body.jsonWorkspaceForm ?? '')
    } catch {
      return refuse(400)
    }
    if (!Array.isArray(sent?.workspace_form_inputs)) refuse(400)
    return workspaces.form(save({ ...sent, id: undefined }).id)
  })
})
