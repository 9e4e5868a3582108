import { hasRole, type Person } from './records/people'
import type { Server } from './server'
import type { Workspace } from './records/workspaces'

/** How records of a kind are found, and who may want what of them. */
export interface Kind<Subject, Wish extends string> {
  find: (id: number) => Subject | null | undefined
  rules: Record<Wish, (subject: Subject, person: Person) => boolean>
}
const kind = <Subject, Wish extends string>(
  find: Kind<Subject, Wish>['find'],
  rules: Kind<Subject, Wish>['rules'],
): Kind<Subject, Wish> => ({ find, rules })

const everybody = () => true
const administrators = (_subject: unknown, person: Person) => hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/**
 * Who may do what with which record. Routes name an entry, as in `needs({ id: 'manage workspace' })`, and so do records
 * that refer to others.
 */
export function defineRules({ people, posts, workspaces }: Server) {
  const workspaceOf = ({ workspaceId }: { workspaceId: number }) => workspaces.all.get(workspaceId)

  /** Whether a person may create and change the folders of a workspace. */
  function arranges(workspace: Workspace | undefined, person: Person) {
    if (!workspace || !workspaces.mayWrite(workspace, person)) return false
    return !workspace.only_owner_folder_create || workspace.ownerId === person.id || hasRole(person, 'ROLE_ADMIN')
  }

  return {
    person: kind((id) => people.all.get(id), {
      know: everybody,
      be: ({ id }, person) => id === person.id,
    }),
    category: kind((id) => workspaces.categories.get(id), {
      read: everybody,
      administer: administrators,
    }),
    workspace: kind((id) => workspaces.all.get(id), {
      open: (workspace, person) => workspaces.mayOpen(workspace, person),
      manage: (workspace, person) => workspaces.mayManage(workspace, person),
      arrange: arranges,
      administer: administrators,
    }),
    folder: kind((id) => workspaces.folders.get(id), {
      read: (folder, person) => workspaces.mayOpen(workspaceOf(folder)!, person),
      arrange: (folder, person) => arranges(workspaceOf(folder), person),
    }),
    post: kind((id) => posts.present(id), {
      read: (post, person) => posts.mayRead(post, person),
    }),
  }
}
