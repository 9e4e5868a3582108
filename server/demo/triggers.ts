/*
 * Saves three rules that each rest on a different condition: an answer to a form field, a
 * workspace or a category. The shared blank leaves the other conditions as empty lists.
 */
import { demoWorkspaces } from './workspaces'
import { defineDemo } from './fill'
import { saveTrigger } from '../records/triggers'

/** Two rules that tag posts, and one that is switched off. */
export default defineDemo(41, (server) => {
  // Needs the exact name of an existing tag; an unknown one throws here.
  const tag = (name: string) => server.posts.tags.find((each) => each.name === name)!.id
  const blank = { enabled: true, categoryIds: [], workspaceIds: [], folderIds: [], answers: [] }
  saveTrigger(server, {
    ...blank,
    name: 'Incidents électriques',
    tagIds: [tag('Sécurité')],
    answers: [{ id: 1, inputId: 13, value: 'Électricité' }],
  })
  saveTrigger(server, {
    ...blank,
    name: 'Vitrines',
    tagIds: [tag('Bonnes pratiques')],
    workspaceIds: [demoWorkspaces.windows],
  })
  saveTrigger(server, {
    ...blank,
    name: 'Vie des magasins',
    tagIds: [tag('Magasins')],
    categoryIds: [2],
    enabled: false,
  })
})
