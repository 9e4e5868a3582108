/*
 * Lists tags for their readers, and creates, changes and deletes them. The lists share one builder
 * that filters, sorts and converts what `posts.tagsFor` gives a person, while administrators get
 * whole records from `wholeRecord`. One POST both creates and changes, and its `admin` value
 * decides which role is needed, which fields are kept and in which form the tag is returned.
 */
import { toListedState } from '../../src/services/comparedState'
import { withoutAddresses } from '../records/organisation'
import type { Person } from '../records/people'
import { hasRole } from '../records/people'
import type { Tag } from '../records/posts'
import { Colour, Each, Figure, Flag, Html, Id, Known, List, LongText, Text } from '../bodies'
import { checkSeen, defineRoutes, needs, only, refuse, takes } from '../requests'

const form = {
  id: Known('change tag'),
  name: Text,
  color: Colour,
  ...Each(Flag, 'admin', 'isEssential', 'isPostsStacked', 'isWeeklyListing'),
  description: Html,
  position: Figure,
  ...Each(List(Id('know unit')), 'organizationalUnits', 'adminOrganizationalUnits'),
  tagUserEmails: List(LongText),
}

/** Personal tags, and shared tags managed by administrators. */
export default defineRoutes(({ api, posts, people, organisation }) => {
  /** Administrators read all managers, and apart from these the addresses that were typed. */
  const wholeRecord = (tag: Tag) => ({
    ...posts.tagRecord(tag, posts.managersOf(tag)),
    tagUserEmails: (tag.managerIds ?? []).flatMap((id) => people.all.get(id)?.email ?? []),
  })
  // Returns a handler, so each list route only has to say which tags it wants. `filter` makes a
  // new array, so sorting doesn't disturb the one from `tagsFor`.
  const list = (isMeant: (tag: Tag) => boolean) => (request: { user: Person }) =>
    posts
      .tagsFor(request.user)
      .filter(isMeant)
      .sort(byPosition)
      .map((tag) => posts.tagFor(tag, request.user))

  api.get(
    '/user/tags',
    list(() => true),
  )
  api.get(
    '/admin/tags',
    list(({ admin }) => admin),
  )
  api.get(
    '/essential/tags',
    list(({ isEssential }) => isEssential),
  )
  api.get('/admin/all/shared-tags', only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN'), () =>
    posts.tags
      .filter(({ admin }) => admin)
      .sort(byPosition)
      .map(wholeRecord),
  )
  api.get('/tags/:id(\\d+)', needs({ id: 'read tag' }), ({ user, named }) => posts.tagFor(named.tag, user))

  // Ids without a unit disappear, because `flatMap` flattens the empty array that stands in for
  // them.
  const toUnits = (ids: number[] = []) => ids.flatMap((id) => organisation.units.get(id) ?? []).map(withoutAddresses)
  api.post('/tags', takes(form), ({ user, body, named }) => {
    const known = body.id ? named.tag : undefined
    // An existing tag keeps its kind whatever the body says: a personal tag sent with `admin:
    // true` stays personal. Only a new tag takes it from the body.
    const admin = known?.admin ?? Boolean(body.admin)
    if (admin && !hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')) refuse(403)
    const name = body.name?.trim() || refuse(400)
    // One entry may hold several addresses separated by spaces or line breaks, so two entries can
    // yield three addresses.
    const addresses = (body.tagUserEmails ?? []).flatMap((text) => text.split(/\s+/).filter(Boolean))
    const unknown = addresses.filter((address) => !people.byName(address))
    // Only shared tags have managers, so unknown addresses matter just for them. They go back to
    // the page to be corrected, and nothing has been saved yet.
    if (admin && unknown.length) refuse(400, { content: { remaining_users: unknown } })
    const shared = {
      isEssential: Boolean(body.isEssential),
      isPostsStacked: Boolean(body.isPostsStacked),
      isWeeklyListing: Boolean(body.isWeeklyListing),
      description: body.description ?? '',
      position: body.position ?? 0,
      organizationalUnits: toUnits(body.organizationalUnits),
      adminOrganizationalUnits: toUnits(body.adminOrganizationalUnits),
      managerIds: [...new Set(addresses.flatMap((address) => people.byName(address)?.id ?? []))],
    }
    // A personal tag gets these fixed values instead of what was sent, and none of the other
    // shared fields.
    const own = { isEssential: false, isPostsStacked: false, isWeeklyListing: false }
    const color = body.color ?? ''
    // With the id of a known tag, this writes the changed tag under the same id; without one, it
    // creates a tag.
    const tag = posts.tags.insert({
      id: known?.id,
      name,
      color,
      admin,
      personId: admin ? null : user.id,
      ...(admin ? shared : own),
    })
    return admin ? wholeRecord(tag) : posts.tagFor(tag, user)
  })

  api.delete('/tags/:id(\\d+)', needs({ id: 'change tag' }), ({ named, query }) => {
    checkSeen(query, toListedState(named.tag))
    const { id } = named.tag
    // The tag is taken off its posts before it is removed, so that no post is left with the id of
    // a tag that doesn't exist.
    for (const post of posts.all.filter(({ tagIds }) => tagIds.includes(id))) {
      posts.all.update(post.id, { tagIds: post.tagIds.filter((tagId) => tagId !== id) })
    }
    posts.tags.remove(id)
  })
})

/**
 * A tag without a position sorts as 0. The constant can stand below the routes because it is read
 * only when a request is handled.
 */
const byPosition = (one: Tag, other: Tag) => (one.position ?? 0) - (other.position ?? 0)
