import type { WorkspaceRule } from '../../src/core/user/records'
import type { WorkspaceFormInputType } from '../../src/services/workspaces/records'
import { Crowd } from './crowd'
import { type People, type Person, hasRole } from './people'
import type { Entity, Store } from '../store'
import type * as Wire from '../wire'

export interface Category extends Entity {
  id: number
  name: string
  description: string
  icon_color: string
  parentId: number | null
  position: number
  archived_at: string | null
}

/** All members that aren't named here are settings, which are stored and sent under the client's names. */
export interface Workspace extends Entity {
  id: number
  name: string
  categoryId: number
  ownerId: number | null
  formId: number | null
  position: number
  icon_name: string
  icon_color: string
  description: string
  archived_at: string | null
  allow_to_use_in_recruiting_campaign?: boolean
  [setting: string]: unknown
}

export interface FormInput {
  id: number
  order: number
  type: WorkspaceFormInputType
  label: string
  label_render: string
  values: string[]
  qualifications?: string[]
  hidden?: boolean
  level_config?: { id: number } | null
  [setting: string]: unknown
}

export interface WorkspaceForm extends Entity {
  id: number
  name: string
  workspace_form_inputs: FormInput[]
}

export interface PostStatus extends Entity {
  id: number
  workspaceId: number
  label: string
  action_label: string
  color: string
  order: number
  tile_order: number
  default: boolean
  final: boolean
  with_count: boolean
  has_points: boolean
  points: number
}

export interface ReactionKind extends Entity {
  id: number
  workspaceId: number
  name: string
  icon: string
  color: string
  order: number
  deleted_at: string | null
}

export interface Folder extends Entity {
  id: number
  workspaceId: number
  parentId: number | null
  name: string
  description: string
}

/** One person's rights in one workspace. The id consists of both ids. */
export interface Rule extends WorkspaceRule {
  personId: number
  /** Whether the person is notified of new posts. */
  followed: boolean
  /** Posts published before this date count as read. */
  read_until: string
}

const mostPeople = 100_000
const ruleId = (workspaceId: number, personId: number) => workspaceId * mostPeople + personId
const workspaceOfRule = (id: number | string) => Math.floor(Number(id) / mostPeople)
const personOfRule = (id: number) => id % mostPeople

/** Workspaces, and who may read, write and manage them. */
export class Workspaces {
  /** The slots set this function. */
  tracksOf: (workspaceId: number) => NonNullable<Wire.Workspace['tracks']> = () => []
  private readonly rulesIn: (workspaceId: number) => Rule[]
  private readonly managingRules: (workspaceId: number | null) => Rule[]
  private readonly enabledBy: (kind: Kind | null) => Person[]
  /** By the list of people that each was made of, which is a new one after a change. */
  private readonly crowds = new WeakMap<Person[], Crowd>()
  private readonly counts = new Map<number, { reader: number; writer: number }>()

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly now: () => string,
  ) {
    people.readsWorkspace = (person, id) => {
      const workspace = this.all.get(id)
      return Boolean(workspace && this.rightsIn(workspace)(person).is_readable)
    }
    people.describe((person) => ({
      workspaces_rules: this.rulesOf(person).map(toWire),
      hasAccessReviews: this.moderates(person),
    }))
    this.rulesIn = this.rules.groupedBy(({ workspace_id }) => workspace_id)
    this.managingRules = this.rules.groupedBy(({ workspace_id, is_admin }) => (is_admin ? workspace_id : null))
    this.enabledBy = people.all.groupedBy((person) => (person.enabled ? kindOf(person) : null))
    const recount = (id: number | null) => (id === null ? this.counts.clear() : this.counts.delete(id))
    people.all.follow(() => recount(null))
    this.all.follow(recount)
    this.rules.follow((id) => recount(id && workspaceOfRule(id)))
  }

  get categories() {
    return this.store.collection<Category>('categories')
  }
  get all() {
    return this.store.collection<Workspace>('workspaces')
  }
  get forms() {
    return this.store.collection<WorkspaceForm>('workspace_forms')
  }
  get statuses() {
    return this.store.collection<PostStatus>('post_statuses')
  }
  get reactions() {
    return this.store.collection<ReactionKind>('workspace_reactions')
  }
  get folders() {
    return this.store.collection<Folder>('folders')
  }
  get rules() {
    return this.store.collection<Rule>('workspace_rules')
  }

  /** The rights that the workspace gives to everybody inside or outside the company. */
  firstRights(workspace: Workspace, person: Person) {
    return givenRights(workspace, kindOf(person), workspace.ownerId === person.id)
  }

  /** Returns a function for the rights of many people. */
  private rightsIn(workspace: Workspace): (person: Person) => Partial<Rule> {
    const rights = {
      internals: givenRights(workspace, 'internals'),
      externals: givenRights(workspace, 'externals'),
    }
    return (person) =>
      this.rules.get(ruleId(workspace.id, person.id)) ??
      (workspace.ownerId === person.id ? this.firstRights(workspace, person) : rights[kindOf(person)])
  }

  /** Posts from before this date count as read for everybody. */
  private get beginning() {
    const marks = this.store.collection<{ id: string; at: string }>('beginnings')
    return (marks.get('workspaces') ?? marks.insert({ id: 'workspaces', at: this.now() })).at
  }

  /** Rules are stored once something in them is chosen: 20,000 people would have millions in 300 workspaces. */
  ruleOf(workspace: Workspace, person: Person): Rule {
    const id = ruleId(workspace.id, person.id)
    const known = this.rules.get(id)
    if (known) return known
    const { beginning } = this
    return {
      id,
      personId: person.id,
      workspace_id: workspace.id,
      ...this.firstRights(workspace, person),
      followed: false,
      read_until: beginning > person.created_at ? beginning : person.created_at,
    }
  }
  /** The same without what else stands in a rule: thousands of people are asked about at once. */
  rightsOf(workspace: Workspace, person: Person): Rights {
    return this.rules.get(ruleId(workspace.id, person.id)) ?? this.firstRights(workspace, person)
  }
  /** The rights that somebody takes over from elsewhere. Whoever owns the workspace keeps their own. */
  takenRights(workspace: Workspace, person: Person, given: Rights): Rights {
    const rights = workspace.ownerId === person.id ? this.rightsOf(workspace, person) : given
    const { is_readable, is_half_readable, is_writable, is_admin } = rights
    return { is_readable, is_half_readable, is_writable, is_admin }
  }
  findRule(id: number) {
    const workspace = this.all.get(workspaceOfRule(id))
    const person = this.people.all.get(personOfRule(id))
    return workspace && person && this.ruleOf(workspace, person)
  }

  rulesOf(person: Person) {
    return this.all.all().map((workspace) => this.ruleOf(workspace, person))
  }

  setRule(workspace: Workspace, person: Person, changes: Partial<Rule>) {
    const rule = this.ruleOf(workspace, person)
    if (!this.rules.get(rule.id)) this.rules.insert(rule)
    return this.rules.update(rule.id, changes)!
  }

  /** Whether the person is the owner or one of the managers. */
  isManager(workspace: Workspace, person: Person) {
    return workspace.ownerId === person.id || this.rightsOf(workspace, person).is_admin
  }
  mayManage(workspace: Workspace, person: Person) {
    return hasRole(person, 'ROLE_ADMIN') || this.isManager(workspace, person)
  }
  /** Who reads and writes in a hidden workspace is for its managers and super-administrators to know, and to change. */
  mayEnrol(workspace: Workspace, person: Person) {
    const isAdmin = hasRole(person, 'ROLE_SUPER_ADMIN') || (!workspace.hidden && hasRole(person, 'ROLE_ADMIN'))
    return isAdmin || this.isManager(workspace, person)
  }
  mayRead(workspace: Workspace, person: Person) {
    return this.mayManage(workspace, person) || this.rightsOf(workspace, person).is_readable
  }
  mayWrite(workspace: Workspace, person: Person) {
    return this.mayManage(workspace, person) || this.rightsOf(workspace, person).is_writable
  }
  /** Whether the person can open the workspace. People who only write there can, too. */
  mayOpen(workspace: Workspace, person: Person) {
    return this.mayRead(workspace, person) || this.mayWrite(workspace, person)
  }
  /** Whether somebody may suggest posts to its owner. Administrators can confine them to some workspaces. */
  maySuggest(workspace: Workspace, person: Person) {
    const { post_restricted_workspaces: chosen } = person
    return this.mayRead(workspace, person) && (!chosen?.length || chosen.includes(workspace.id))
  }
  /** Whether the person reviews what others write. Administrators do where nobody else is left. */
  moderates(person: Person) {
    const isTrusted = person.hasAccessReviews || hasRole(person, 'ROLE_ADMIN')
    return isTrusted || this.rulesOf(person).some(({ is_admin }) => is_admin)
  }
  /** A category that is archived takes along what it holds, at any depth. */
  isArchived(area: Workspace | Category): boolean {
    const category = this.categories.get('categoryId' in area ? area.categoryId : area.parentId)
    return Boolean(area.archived_at) || Boolean(category && this.isArchived(category))
  }
  /** Whether the tree shows the workspace. Administrators can open all, but only see their own in the tree. */
  isListed(workspace: Workspace, person: Person) {
    const { is_readable, is_writable, is_admin } = this.rightsOf(workspace, person)
    return (is_readable || is_writable || is_admin) && !this.isArchived(workspace)
  }

  /** All people with an active account who have this right. */
  peopleWith(
    workspace: Workspace,
    right: 'is_readable' | 'is_half_readable' | 'is_writable' | 'is_admin' | 'followed',
  ) {
    const rightsOf = this.rightsIn(workspace)
    return this.people.all.filter((person) => person.enabled && Boolean(rightsOf(person)[right]))
  }

  /** Its owner and managers with an active account. Nobody else has that right, so few people are looked at. */
  managersOf({ id, ownerId }: Workspace) {
    const managers = this.managingRules(id).map(({ personId }) => personId)
    const people = [...new Set([ownerId, ...managers])].flatMap((one) => this.people.all.get(one) ?? [])
    return people.filter(({ enabled }) => enabled).sort((one, other) => one.id - other.id)
  }

  /** Who answers suggestions: the owner, whom managers stand in for. */
  suggestionDeciders(workspace: Workspace) {
    return this.people.deciders(
      [workspace.ownerId],
      this.managersOf(workspace).map(({ id }) => id),
    )
  }

  /** The same people as `peopleWith`, also for hundreds of workspaces at once. */
  crowdWith(workspace: Workspace, right: 'is_readable' | 'is_half_readable' | 'is_writable') {
    const crowd = new Crowd()
    for (const kind of ['internals', 'externals'] as const)
      if (givenRights(workspace, kind)[right]) crowd.join(this.enabledCrowd(kind))
    // All others have the rights of their kind.
    const rightsOf = this.rightsIn(workspace)
    for (const id of [workspace.ownerId, ...this.rulesIn(workspace.id).map(({ personId }) => personId)]) {
      const person = this.people.all.get(id)
      if (person?.enabled) crowd.put(person.id, Boolean(rightsOf(person)[right]))
    }
    return crowd
  }
  private enabledCrowd(kind: Kind) {
    const people = this.enabledBy(kind)
    const known = this.crowds.get(people)
    if (known) return known
    const crowd = new Crowd(people.map(({ id }) => id))
    this.crowds.set(people, crowd)
    return crowd
  }

  /** Counts the readers and writers. The result is cached, since every list of workspaces contains it. */
  private countPeople(workspace: Workspace) {
    const known = this.counts.get(workspace.id)
    if (known) return known
    const counts = {
      reader: this.crowdWith(workspace, 'is_readable').size,
      writer: this.crowdWith(workspace, 'is_writable').size,
    }
    this.counts.set(workspace.id, counts)
    return counts
  }

  statusesOf(workspaceId: number) {
    return this.statuses.filter((status) => status.workspaceId === workspaceId).sort(byOrder)
  }

  /** Whether a category is another one, or lies in it at any depth. */
  isWithin(id: number | null, other: number): boolean {
    return id === other || (id !== null && this.isWithin(this.categories.get(id)?.parentId ?? null, other))
  }

  category(category: Category): Wire.Category {
    const { parentId, ...fields } = category
    const parent = this.categories.get(parentId)
    const children = this.categories.filter((child) => child.parentId === category.id)
    return {
      ...fields,
      parent: parent ? this.category(parent) : null,
      categories_id: children.map(({ id }) => id),
    }
  }

  form(id: number | null) {
    const form = this.forms.get(id)
    if (!form) return null
    // Lists of shops, regions or trades always contain the company's current levels.
    const levelsOf = ({ id: index }: { id: number }) =>
      this.store
        .collection<{ id: number; index: number; name: string }>('levels')
        .filter((level) => level.index === index)
    const inputs = form.workspace_form_inputs.map((input) =>
      input.level_config ? { ...input, values: levelsOf(input.level_config).map(({ name }) => name) } : input,
    )
    return { ...form, workspace_form_inputs: inputs.sort(byOrder) } satisfies Wire.WorkspaceForm
  }

  /** Whether a setting that can be kept for some user groups holds for a person. Without any group, for everybody. */
  isFor(groups: unknown, person: Person) {
    const meant = (groups as Entity[] | undefined) ?? []
    return !meant.length || meant.some(({ id }) => person.organizational_units.some((unit) => unit.id === id))
  }

  /** The workspace as a person sees it. */
  record(workspace: Workspace, person: Person) {
    const { categoryId, ownerId, formId, ...settings } = workspace
    const owner = this.people.all.get(ownerId)
    const rule = this.ruleOf(workspace, person)
    const isIn = (groups: unknown) => this.isFor(groups, person)
    return {
      ...settings,
      category: this.category(this.categories.get(categoryId)!),
      owner: owner ? this.people.ref(owner) : null,
      owner_id: ownerId,
      has_owner: Boolean(owner),
      ...this.countPeople(workspace),
      workspace_form: this.form(formId),
      post_status: this.statusesOf(workspace.id).map(statusToWire),
      reactions: this.reactions
        .filter((reaction) => reaction.workspaceId === workspace.id)
        .sort(byOrder)
        .map(reactionToWire),
      tracks: this.tracksOf(workspace.id),
      slots: [],
      user_is_subscribed: rule.followed,
      is_user_in_ous_for_read_management: isIn(workspace.subscription_management_read_by_user_ous),
      is_user_in_ous_for_write_management: isIn(workspace.subscription_management_write_by_user_ous),
      is_user_in_ous_for_half_read_management: isIn(workspace.subscription_management_half_read_by_user_ous),
    } satisfies Wire.Workspace
  }

  folder(folder: Folder): Wire.Folder {
    const { workspaceId, parentId: _parentId, ...fields } = folder
    return { ...fields, workspace_id: workspaceId, folders: this.foldersIn(workspaceId, folder.id) }
  }
  foldersIn(workspaceId: number, parentId: number | null = null): Wire.Folder[] {
    return this.folders
      .filter((folder) => folder.workspaceId === workspaceId && folder.parentId === parentId)
      .map((folder) => this.folder(folder))
  }
}

type Kind = 'internals' | 'externals'
const kindOf = (person: Person): Kind => (hasRole(person, 'ROLE_INTERNAL') ? 'internals' : 'externals')

type Rights = Pick<Rule, 'is_readable' | 'is_half_readable' | 'is_writable' | 'is_admin'>

function givenRights(workspace: Workspace, kind: Kind, isOwner = false): Rights {
  const isGiven = (right: string) =>
    Boolean(workspace[`${right}_by_default`] || workspace[`${right}_by_default_for_${kind}`])
  return {
    is_readable: isOwner || isGiven('readable'),
    is_half_readable: Boolean(workspace.force_silent_mode),
    is_writable: isOwner || isGiven('writable'),
    is_admin: isOwner,
  }
}

const byOrder = (one: { order: number }, other: { order: number }) => one.order - other.order

export const statusToWire = ({ workspaceId, ...status }: PostStatus) =>
  ({ ...status, workspace: { id: workspaceId } }) satisfies Wire.PostStatus

export const reactionToWire = ({ workspaceId, ...reaction }: ReactionKind) =>
  ({
    ...reaction,
    enabled: !reaction.deleted_at,
    workspace: { id: workspaceId },
  }) satisfies Wire.ReactionKind

function toWire({ personId: _personId, followed: _followed, read_until: _until, ...rule }: Rule): WorkspaceRule {
  return rule
}
