/*
 * Stores the changes that editors make to folders, binders and the resources in them. The schemas
 * at the top describe the forms and check the ids in them; the handlers then work on the shared
 * `space` and `files` records. Both the binder form and the form of a single resource end in
 * `saveResource`, while plain uploads and archives end in `addFile`. Rights and contents are
 * checked before `replaceFile` runs, because it deletes the replaced file at once.
 */
import { readFile } from 'node:fs/promises'
import { Type } from 'typebox'
import { simplify } from '../../src/core/simplify'
import { Each, Fields, Figure, Flag, Html, Id, Known, List, LongText, Named, OneOf, type Sent, Text } from '../bodies'
import { File } from '../forms'
import type { SentFile, Upload } from '../records/files'
import type { Person } from '../records/people'
import { withoutAddresses } from '../records/organisation'
import type { StoredArticle, StoredCategory, StoredResource } from '../records/resources'
import { readImportedName, unpack } from '../records/resourceImport'
import { allowed, defineRoutes, needs, refuse, takes } from '../requests'
import { typeOf } from '../fileTypes'
import type * as Wire from '../wire'

const units = List(Id('know unit'))
const category = {
  id: Known('change sharedFolder'),
  name: Text,
  description: LongText,
  /** Its name, or its entry in the icon set. */
  icon: Type.Unsafe<string | { properties?: { name?: string } } | null>({
    type: ['string', 'object', 'null'],
    properties: { properties: Fields({ name: Text }) },
    additionalProperties: false,
  }),
  media: File,
  parent: Id('know sharedFolder'),
  contact: Id('know person'),
  shared_document_category_admins_users: List(Id('know person')),
  organizational_units: units,
  is_for_palvoren: Flag,
  position: Figure,
}
const resource = {
  id: Figure,
  type: OneOf('attachment', 'link', 'action'),
  label: Text,
  position: Figure,
  /** Its file. The form of a binder uses the first member, and that of a single resource the second. */
  ...Each(File, 'attachment', 'media'),
  link: Text,
  action: Fields({ workspace: Id('know workspace'), category: Id('read category') }),
  organizational_units: units,
  security_level: OneOf(0, 1, 2, 3),
}
type SentResource = Sent<typeof resource>
const binder = {
  id: Known('edit binder'),
  title: Text,
  content: Html,
  category: Id('know sharedFolder'),
  contact: Id('know person'),
  owners: List(Id('know person')),
  media: File,
  position: Figure,
  resource_order: OneOf('position_asc', 'position_desc', 'alpha_asc', 'alpha_desc'),
  organizational_units: units,
  /** The resources as they were when the form opened, and as they are to be. */
  ...Each(List(Fields(resource)), 'resources', 'shared_document_article_resources'),
}

/**
 * An empty object counts as no file, just like null.
 */
const hasFile = (file?: SentFile | null): file is SentFile => Boolean(file && Object.keys(file).length)
/**
 * The presence of the key decides, not its value: `media: null` means that there is no file, even
 * if `attachment` is set.
 */
const fileOf = (sent: SentResource) => ('media' in sent ? sent.media : sent.attachment)

/**
 * The id breaks ties, so items with the same position still have a fixed order.
 */
const byPosition = (one: { position: number; id: number }, other: { position: number; id: number }) =>
  one.position - other.position || one.id - other.id

/** Requests of people who can edit parts of the resources space. */
export default defineRoutes(({ api, sharedDocuments: space, files, organisation, people, now }) => {
  // Gives true or ends the request with 403, so callers needn't look at the result. A null
  // category stands for the top level.
  const mayManage = (category: StoredCategory | null | undefined, person: Person) =>
    space.mayManage(category, person) || refuse(403)

  /** Where something is to be stored. A colleague may have deleted the folder meanwhile. */
  const folderAt = (id: number) => space.categories.get(id) ?? refuse(409, { error: 'UI_FOLDER_GONE' })

  /** Returns the id of the record's new file, and deletes the old one if it was replaced. */
  function replaceFile(sent: SentFile | null | undefined, person: Person, storedId: number | null = null) {
    // A form without a file gives a null id, which removes the stored file. With file 12 stored,
    // sending nothing deletes 12 and returns null; if `take` gives back 12, it stays; if it gives
    // 15, 12 is deleted and 15 returned.
    const [id = null] = hasFile(sent) ? files.take([sent], person, { kept: storedId ? [storedId] : [] }) : []
    if (storedId && storedId !== id) files.removeAll([storedId])
    return id
  }

  api.get('/all/shared/documents/categories', ({ user }) =>
    space.categories
      .filter((category) => space.mayReadCategory(category, user))
      .sort(byPosition)
      .map((category) => ({
        id: category.id,
        name: category.name,
        position: category.position,
        parent: category.parentId ? { id: category.parentId } : null,
        contact: category.contactId ? people.ref(category.contactId) : null,
        organizational_units: organisation.units
          .filter(({ id }) => category.unitIds.includes(id))
          .map(withoutAddresses),
      })),
  )

  // Lists the binders that the person may remove, which can include some they may not read.
  // Deleting a folder selects binders by the same test for the state it compares.
  api.get('/all/shared/documents/articles', ({ user }) =>
    space.articles
      .filter((article) => space.mayRemoveArticle(article, user))
      .map((article) => {
        const { id, position, categoryId } = article
        // The binder is still listed, but its title is withheld from someone who may not read it.
        const title = space.mayReadArticle(article, user) ? article.title : ''
        const { name = '' } = space.categories.get(categoryId) ?? {}
        const resources_count = space.readableResources(article, user).length
        return { id, title, position, resources_count, category: { id: categoryId, name } }
      }),
  )

  /** Moves an item by one place, and renumbers all, since several may have the same position. */
  function move<Placed extends { id: number; position: number }>(
    siblings: Placed[],
    id: number,
    way: 'up' | 'down',
    write: (id: number, position: number) => void,
  ) {
    // Sorting first turns equal or missing steps in the positions into a plain order, whose
    // indexes become the new positions.
    const sorted = siblings.sort(byPosition)
    const index = sorted.findIndex((each) => each.id === id)
    // "up" goes towards higher positions. With the ids 5, 8, 9 in order, moving 8 up gives 5, 9,
    // 8, which are then stored with the positions 0, 1, 2.
    const next = index + (way === 'up' ? 1 : -1)
    // An item already at that end stays where it is, and nothing is renumbered.
    if (!sorted[next]) return
    // The inner `splice` runs first and takes the item out, so `next` is an index in the list
    // without it. This works in both directions because the move is by one place.
    sorted.splice(next, 0, ...sorted.splice(index, 1))
    for (const [position, each] of sorted.entries()) write(each.id, position)
  }
  for (const way of ['up', 'down'] as const) {
    api.put(`/shared/documents/categories/${way}/:id(\\d+)`, needs({ id: 'manage sharedFolder' }), ({ named }) => {
      const category = named.sharedFolder
      // Folders at the top level have a null parent, so they are siblings of one another.
      const siblings = space.categories.filter(({ parentId }) => parentId === category.parentId)
      move(siblings, category.id, way, (id, position) => void space.categories.update(id, { position }))
    })
    api.put(`/shared/documents/articles/${way}/:id(\\d+)`, needs({ id: 'edit binder' }), ({ named }) => {
      const article = named.binder
      const siblings = space.articles.filter(({ categoryId }) => categoryId === article.categoryId)
      move(siblings, article.id, way, (id, position) => void space.articles.update(id, { position }))
    })
  }

  api.post('/shared/documents/categories', takes({ category: Fields(category) }), ({ body, user, named }) => {
    const sent = body.category ?? refuse(400)
    // Without an id the form creates a folder.
    const stored = sent.id ? named.sharedFolder : undefined
    const parent = sent.parent ? folderAt(sent.parent) : null
    // The right to manage the parent matters for a new folder or a new place. Saving a folder
    // where it is needs just the right to change it. Leaving out the parent of a folder in folder
    // 3 moves it to the top level, so that is checked as well.
    if (!stored || stored.parentId !== (parent?.id ?? null)) mayManage(parent, user)
    // A folder can't be moved into itself.
    if (stored && parent && space.chainOf(parent).includes(stored)) refuse(409)
    const { icon } = sent
    // The whole record is written: what the form leaves out is emptied, including the media file,
    // and doesn't keep its old value. The owner is the exception and stays the same after
    // creation.
    const changes: Omit<StoredCategory, 'id'> = {
      name: sent.name ?? '',
      description: sent.description ?? null,
      icon: (typeof icon === 'string' ? icon : icon?.properties?.name) ?? null,
      mediaId: replaceFile(sent.media, user, stored?.mediaId),
      position: sent.position ?? 0,
      parentId: parent?.id ?? null,
      contactId: sent.contact ?? null,
      ownerId: stored?.ownerId ?? user.id,
      adminIds: sent.shared_document_category_admins_users ?? [],
      unitIds: sent.organizational_units ?? [],
      is_for_palvoren: Boolean(sent.is_for_palvoren),
    }
    if (stored) space.categories.update(stored.id, changes)
    else space.categories.insert(changes)
  })

  /** The members of a resource except its file. */
  function readResource({ type, label, position, link, action, ...sent }: SentResource) {
    // The link and the action are kept just for their own type, so changing a link into an action
    // clears the link.
    const { workspace, category } = action ?? {}
    return {
      type: type ?? refuse(400),
      label: label ?? '',
      position: position ?? 0,
      link: type === 'link' ? (link ?? null) : null,
      action: type === 'action' ? { workspaceId: workspace ?? undefined, categoryId: category ?? undefined } : null,
      unitIds: sent.organizational_units ?? [],
      security_level: sent.security_level ?? 0,
    }
  }
  // Compares contents, not references. Members that are undefined drop out of the JSON, so an
  // action without a workspace equals one whose `workspaceId` is undefined. The order of members
  // counts, though, so both sides have to be built in the same order.
  const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

  /**
   * If `before` is given, it is the resource as it was when the form opened. Then only members that have changed are
   * stored.
   */
  function saveResource(sent: SentResource, article: StoredArticle, user: Person, before?: SentResource) {
    const stored = space.resources.get(sent.id)
    // An id has to belong to a resource of this very binder. Otherwise someone with rights to one
    // binder could change a resource in another. Without an id, a new resource is inserted below.
    if (sent.id && stored?.articleId !== article.id) refuse(404)
    const content = readResource(sent)
    const file = fileOf(sent)
    // True if the user left the file alone. The stored one is then kept, even if it has been
    // replaced meanwhile: opened with file 5, stored now 9, sent 5, and 9 stays.
    const hasKnownFile = Boolean(before && file?.id && file.id === before.attachment?.id)
    // For a type other than attachment, null goes to `replaceFile`, so a resource that becomes a
    // link loses its old file.
    const changes: Omit<StoredResource, 'id' | 'created_at' | 'updated_at'> = {
      ...content,
      articleId: article.id,
      attachmentId:
        stored && hasKnownFile
          ? stored.attachmentId
          : replaceFile(content.type === 'attachment' ? file : null, user, stored?.attachmentId),
    }
    if (!stored) return space.resources.insert({ ...changes, created_at: now(), updated_at: null })
    const known = before && readResource(before)
    // A member is written if it differs from the stored one and the user changed it. With the
    // label "A" on opening, "B" stored since and "A" sent, "B" stays; if "C" is sent, "C" is
    // stored. `articleId` and `attachmentId` aren't in `known`, so they are compared with the
    // stored record alone.
    const isChanged = ([key, value]: [string, unknown]) =>
      !isSame(value, stored[key as keyof StoredResource]) &&
      !(known && key in known && isSame(value, known[key as keyof typeof known]))
    const changed = Object.entries(changes).filter(isChanged)
    // Without changes nothing is written, so `updated_at` doesn't move.
    return changed.length
      ? space.resources.update(stored.id, { ...Object.fromEntries(changed), updated_at: now() })!
      : stored
  }

  api.post('/shared/documents/articles', takes({ article: Fields(binder) }), ({ body, user, named }) => {
    const sent = body.article ?? refuse(400)
    const stored = sent.id ? named.binder : undefined
    const category = folderAt(sent.category ?? refuse(400))
    // As with folders, the right to manage is needed for a new binder or a new folder, not for
    // saving in place.
    if (stored?.categoryId !== category.id) mayManage(category, user)
    const entries = sent.shared_document_article_resources ?? []
    // Checked before anything is stored, since the client sends a refused form again.
    const isEmpty = (sent: SentResource) =>
      !sent.type || (sent.type === 'attachment' && !sent.id && !hasFile(fileOf(sent)))
    if (!sent.title || entries.some(isEmpty)) refuse(400)
    // From here on things are stored and files deleted, so checks that can refuse the form as a
    // whole belong above.
    const changes: Omit<StoredArticle, 'id'> = {
      title: sent.title,
      content: sent.content ?? null,
      categoryId: category.id,
      contactId: sent.contact ?? null,
      ownerIds: sent.owners ?? [],
      mediaId: replaceFile(sent.media, user, stored?.mediaId),
      position: sent.position ?? 0,
      resource_order: sent.resource_order ?? null,
      unitIds: sent.organizational_units ?? [],
    }
    // Stored before its resources, since a new binder has no id until then and they refer to it.
    const article = stored ? space.articles.update(stored.id, changes)! : space.articles.insert(changes)
    // Others may have added or removed resources since this form was opened.
    const known = new Map((sent.resources ?? []).map((resource) => [resource.id, resource]))
    // Leaves out entries whose resource was deleted or now belongs to another binder.
    // `saveResource` would answer these with 404 after the binder itself had been stored.
    const isThere = (each: SentResource) => {
      if (each.id) return space.resources.get(each.id)?.articleId === article.id
      // False or undefined for links, actions and files without an id yet, which all pass the next
      // line.
      const fileId = each.type === 'attachment' && fileOf(each)?.id
      return !fileId || Boolean(files.attachments.get(fileId)) || files.canRestore(fileId) // it went with a binder that was deleted
    }
    const kept = entries.filter(isThere).map((each) => saveResource(each, article, user, known.get(each.id)).id)
    // Removes what the form knew and no longer has. Opened with 1 and 2, sent back with 1, while a
    // colleague added 3: 2 is removed and 3 stays, because the form never showed it.
    for (const resource of space.resourcesOf(article))
      if (known.has(resource.id) && !kept.includes(resource.id)) space.removeResource(resource)
  })

  const saving = takes({ resource: Fields({ ...resource, articleId: Named('edit binder') }) })
  api.post('/shared/documents/resource', saving, ({ body, user, named }) => {
    const sent = body.resource ?? refuse(400)
    // Needed for existing resources too: no earlier state is passed below, so a missing file would
    // delete the stored one.
    if (sent.type === 'attachment' && !hasFile(fileOf(sent))) refuse(400)
    return space.resource(saveResource(sent, named.binder, user), user)
  })

  // An empty binder starts at 1, and the positions 0 and 4 give 5. It is computed anew for each
  // file, so several files added in one request follow one another.
  const getNextPosition = (article: StoredArticle) =>
    Math.max(0, ...space.resourcesOf(article).map(({ position }) => position)) + 1

  // Members in `changes` come last and win over the defaults, such as the binder's units and the
  // upload's name.
  function addFile(article: StoredArticle, upload: Upload, changes: Partial<StoredResource> = {}) {
    const attachmentId = files.attach(upload).id
    return space.resources.insert({
      type: 'attachment',
      link: null,
      action: null,
      security_level: 0,
      unitIds: article.unitIds,
      articleId: article.id,
      label: upload.name,
      position: getNextPosition(article),
      attachmentId,
      created_at: now(),
      updated_at: null,
      ...changes,
    })
  }

  // The test accepts an upload from the person who made it, so knowing the name of someone else's
  // upload isn't enough.
  const uploadOf = (sent: Pick<SentFile, 'hard_name'> | null | undefined, user: Person) =>
    allowed(files.uploads.get(sent?.hard_name), ({ personId }) => personId === user.id)

  const adding = takes({ files: List(File) }, needs({ id: 'edit binder' }))
  api.post('/shared/documents/multiple/resources/:id(\\d+)', adding, ({ named, body, user }) => {
    // Every upload is looked up before the first is added, so a refusal leaves the binder as it
    // was.
    const uploads = (body.files ?? []).map((sent) => uploadOf(sent, user))
    for (const [index, upload] of uploads.entries())
      addFile(named.binder, upload, { label: body.files![index].custom_name || upload.name })
  })

  /** "Côté" and "Côte" are two: only a name that nobody has as it is written may have other accents. */
  const findCalled = <Entry>(entries: Entry[], nameOf: (entry: Entry) => string, written = '') =>
    entries.find((entry) => nameOf(entry) === written) ??
    entries.find((entry) => simplify(nameOf(entry)) === simplify(written))

  /** Imports an archive into one binder, or into those given in the names of its files. */
  const archive = Fields({ hard_name: Text, articleId: Known('edit binder') })
  api.post(
    '/shared/documents/resources/:id(\\d+)',
    takes({ file: archive }, needs({ id: 'read sharedFolder' })),
    async ({ named, body, user }) => {
      const category = named.sharedFolder
      // With a binder given, its edit right is enough, and the binder names in the files are
      // ignored. Otherwise files may go to any binder of the folder, which takes the right to
      // manage it.
      const target = body.file?.articleId ? named.binder : null
      if (!target) mayManage(category, user)
      const { entries, refused } = unpack(await readFile(files.pathOf(uploadOf(body.file, user)))) ?? refuse(400)
      // Each file gets its own result, so one with a bad name doesn't stop the others.
      const results = entries.map(([name, content]) => {
        const rule = readImportedName(name)
        if (!rule) return { name, error: 'Le nom du fichier ne suit pas les règles de nommage' }
        const article = target ?? findCalled(space.articlesIn(category.id), ({ title }) => title, rule.article)
        if (!article) return { name, error: 'Aucun classeur ne porte ce nom dans ce dossier' }
        const groups = rule.groups.map((group) => findCalled(organisation.units.all(), ({ name }) => name, group)?.id)
        // A single unknown group rejects the file, so it isn't stored with fewer groups than its
        // name asks for.
        if (groups.includes(undefined)) return { name, error: 'Un groupe d’utilisateurs est inconnu' }
        // The content is kept after the name, binder and groups have been resolved, so rejected
        // files leave nothing behind.
        const upload = files.keepContent(
          content,
          { name: rule.fileName, type: typeOf(rule.fileName) ?? 'application/octet-stream' },
          user,
        )
        // Groups add to the binder's units: 2 and 5 with the groups 5 and 8 give 2, 5, 8. Without
        // groups the binder's units apply.
        const unitIds = groups.length ? [...new Set([...article.unitIds, ...(groups as number[])])] : article.unitIds
        addFile(article, upload, { security_level: rule.level as Wire.SecurityLevel, unitIds })
        return { resource: { file_name: rule.fileName, article_name: article.title } }
      })
      return [...results, ...refused]
    },
  )
})
