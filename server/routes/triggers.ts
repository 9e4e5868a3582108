import type { Trigger } from '../../src/services/posts/triggers/records'
import { toTriggerState } from '../../src/services/posts/triggers/comparedState'
import { Fields, Figure, Flag, Id, List, type Sent, Text } from '../bodies'
import { checkOffered } from '../records/renamedValues'
import { type StoredTrigger, triggersOf } from '../records/triggers'
import { checkSeen, defineRoutes, needs, only, refuse, takes } from '../requests'

const form = {
  name: Text,
  enabled: Flag,
  tags: List(Id('change tag')),
  categories: List(Id('read category')),
  workspaces: List(Id('know workspace')),
  folders: List(Id('read folder')),
  triggerWorkspaceInputs: List(Fields({ workspaceFormInput: Fields({ id: Figure }), workspaceFormInputValue: Text })),
}

/** Rules that add tags to posts. */
export default defineRoutes((server) => {
  const { api, posts, workspaces } = server
  const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
  const administering = needs({ id: 'administer trigger' })
  const triggers = triggersOf(server)

  /** Leaves out tags, places and fields that have been deleted. */
  function record({ id, name, enabled, tagIds, categoryIds, workspaceIds, folderIds, answers }: StoredTrigger) {
    const pick = <Kept extends { id: number; name: string }>(ids: number[], get: (id: number) => Kept | undefined) =>
      ids.flatMap((each) => get(each) ?? []).map((kept) => ({ id: kept.id, name: kept.name }))
    const forms = workspaces.forms.all()
    return {
      id,
      name,
      enabled,
      tags: pick(tagIds, (each) => posts.tags.get(each)),
      categories: pick(categoryIds, (each) => workspaces.categories.get(each)),
      workspaces: pick(workspaceIds, (each) => workspaces.all.get(each)),
      folders: folderIds.flatMap((each) => {
        const folder = workspaces.folders.get(each)
        return folder
          ? { id: each, name: folder.name, workspace_name: workspaces.all.get(folder.workspaceId)?.name }
          : []
      }),
      triggerWorkspaceInputs: answers.flatMap(({ inputId, value, id: answerId }) => {
        const form = forms.find(({ workspace_form_inputs: inputs }) => inputs.some((input) => input.id === inputId))
        const input = form?.workspace_form_inputs.find((each) => each.id === inputId)
        if (!form || !input) return []
        const workspaceForm = { id: form.id, name: form.name }
        return {
          id: answerId,
          workspaceFormInputValue: value,
          workspaceFormInput: { id: inputId, label: input.label, workspaceForm },
        }
      }),
    } satisfies Trigger
  }

  function read(sent: Sent<typeof form>, stored?: StoredTrigger) {
    const name = sent.name?.trim()
    const tagIds = (sent.tags ?? []).filter((id) => posts.tags.get(id)?.admin)
    if (!name || !tagIds.length) refuse(400)
    const answers = (sent.triggerWorkspaceInputs ?? []).map(
      ({ workspaceFormInput, workspaceFormInputValue }, index) => ({
        id: index + 1,
        inputId: workspaceFormInput?.id ?? refuse(400),
        value: workspaceFormInputValue ?? '',
      }),
    )
    for (const { inputId, value } of answers)
      if (!stored?.answers.some((answer) => answer.inputId === inputId && answer.value === value))
        checkOffered(workspaces, inputId, value)
    return {
      name,
      tagIds,
      enabled: Boolean(sent.enabled),
      categoryIds: sent.categories ?? [],
      workspaceIds: sent.workspaces ?? [],
      folderIds: sent.folders ?? [],
      answers,
    }
  }

  api.get('/triggers', editors, () => triggers.all().map(record))
  api.post('/triggers', takes(form, editors), ({ body }) => record(triggers.insert(read(body))))
  api.put('/triggers/:id(\\d+)', takes(form, administering), ({ named, body }) =>
    record(triggers.update(named.trigger.id, read(body, named.trigger))!),
  )
  api.delete('/triggers/:id(\\d+)', administering, ({ named, query }) => {
    checkSeen(query, toTriggerState(record(named.trigger)))
    triggers.remove(named.trigger.id)
  })
})
