/*
 * Answers administrators' requests to list, create, change and delete triggers. Creating and
 * changing share one reader, which turns the sent form into a record or refuses it, and its result
 * goes straight to `saveTrigger`. On a change the stored trigger goes along, so values it already
 * holds escape checks that new ones must pass.
 */
import { toTriggerState } from '../../src/services/posts/triggers/comparedState'
import { Fields, Figure, Flag, Id, List, type Sent, Text } from '../bodies'
import { checkOffered } from '../records/renamedValues'
import { describeTrigger, saveTrigger, type StoredTrigger, triggersOf } from '../records/triggers'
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

  function read(sent: Sent<typeof form>, stored?: StoredTrigger) {
    const name = sent.name?.trim()
    // Ids of unknown tags, or of tags without `admin`, are dropped silently. If 3 is such an
    // `admin` tag and 8 isn't, [3, 8] becomes [3]; [8] alone leaves nothing and is refused.
    const tagIds = (sent.tags ?? []).filter((id) => posts.tags.get(id)?.admin)
    if (!name || !tagIds.length) refuse(400)
    const answers = (sent.triggerWorkspaceInputs ?? []).map(
      ({ workspaceFormInput, workspaceFormInputValue }, index) => ({
        id: index + 1,
        inputId: workspaceFormInput?.id ?? refuse(400),
        value: workspaceFormInputValue ?? '',
      }),
    )
    // An answer stored with the same input and value skips the check, so an old trigger can still
    // be saved after its form has changed.
    for (const { inputId, value } of answers)
      if (!stored?.answers.some((answer) => answer.inputId === inputId && answer.value === value))
        checkOffered(workspaces, inputId, value)
    const { categories: categoryIds = [], workspaces: workspaceIds = [], folders: folderIds = [] } = sent
    // What has been deleted stays in the rule, but can't be chosen anew.
    const isLost = (ids: number[], stored: number[] = [], all: { get: (id: number) => unknown }) =>
      ids.some((id) => !all.get(id) && !stored.includes(id))
    // A spread `false` adds no key, so this stays empty when nothing is lost. With 4 and 9 both
    // deleted and [4] stored, sending [4, 9] fails because of 9.
    const errors = {
      ...(isLost(categoryIds, stored?.categoryIds, workspaces.categories) && { categories: ['UI_CATEGORY_GONE'] }),
      ...(isLost(workspaceIds, stored?.workspaceIds, workspaces.all) && { workspaces: ['REFUSED_GONE'] }),
      ...(isLost(folderIds, stored?.folderIds, workspaces.folders) && { folders: ['REFUSED_FOLDER'] }),
    }
    if (Object.keys(errors).length) refuse(409, { errors })
    return { name, tagIds, enabled: Boolean(sent.enabled), categoryIds, workspaceIds, folderIds, answers }
  }

  api.get('/triggers', editors, () => triggers.all().map((trigger) => describeTrigger(server, trigger)))
  api.post('/triggers', takes(form, editors), ({ body }) => saveTrigger(server, read(body)))
  api.put('/triggers/:id(\\d+)', takes(form, administering), ({ named, body }) =>
    saveTrigger(server, { id: named.trigger.id, ...read(body, named.trigger) }),
  )
  api.delete('/triggers/:id(\\d+)', administering, ({ named, query }) => {
    // Has to come before the removal, since it describes the trigger as it stands.
    checkSeen(query, toTriggerState(describeTrigger(server, named.trigger)))
    triggers.remove(named.trigger.id)
  })
})
