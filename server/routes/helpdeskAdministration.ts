/*
 * Lets administrators list, save and delete help categories and articles. Help pages and
 * homescreen articles share one collection and are told apart by is_homescreen. A save turns the
 * sent body into stored fields, and toWire turns stored articles back into what the client edits,
 * with whole category and file records in place of references. Both kinds of save answer with the
 * record as it is stored afterwards.
 */
import type { AdminArticle } from '../../src/services/knowledge/helpdesk/administration'
import { toHelpPageState } from '../../src/services/knowledge/helpdesk/comparedState'
import { File, audience } from '../forms'
import { ByName, Each, Fields, Figure, Flag, Html, Id, Known, List, OneOf, Text } from '../bodies'
import { toTargetIds } from '../records/audience'
import { Helpdesk, type HelpdeskArticle } from '../records/helpdesk'
import { sendTable } from '../exports'
import { checkSeen, defineRoutes, download, found, needs, only, refuse, takes } from '../requests'

const category = {
  id: Known('administer helpCategory'),
  name: ByName(Text),
  position: Figure,
  parent: Known('know helpCategory'),
}
const article = {
  ...audience,
  id: Known('administer helpPage'),
  category: Id('know helpCategory'),
  visibility: OneOf('both', 'web', 'mobile'),
  ...Each(Figure, 'position', 'homescreen_position'),
  ...Each(Flag, 'is_homescreen', 'isFirstConnectionHomescreen'),
  ...Each(Text, 'startsAt', 'endsAt'),
  contents: ByName(Fields({ name: Text, content: Html, attachments: List(File) })),
}

/** Editing the help pages and the screens shown after signing in. */
export default defineRoutes((server) => {
  const { api, files, people, now } = server
  const helpdesk = new Helpdesk(server)
  const { categories, articles } = helpdesk
  const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

  // Puts the parent's record in place of its id, and so on upwards, until an id is null or
  // unknown, which gives null. A category with parentId 3 gets the record of 3 as its parent,
  // whose own parent is null. The recursion ends because a save refuses a parent that has a parent
  // itself.
  const categoryOf = (id: number | null): object | null => {
    const category = categories.get(id)
    if (!category) return null
    const { parentId, ...fields } = category
    return { ...fields, parent: categoryOf(parentId) }
  }
  const toWire = (article: HelpdeskArticle) => ({
    ...article,
    workspaces_target: toTargetIds(article.workspaces_target),
    levels_target: toTargetIds(article.levels_target),
    category: categoryOf(article.category),
    contents: Object.fromEntries(
      Object.entries(article.contents).map(([code, content]) => [
        code,
        { ...content, pictureIds: undefined, attachments: files.records(content.attachments) },
      ]),
    ),
  })

  api.get('/all/helpdesk/categories', editors, () => categories.all().map(({ id }) => categoryOf(id)))
  api.post('/helpdesks/categories', takes({ category: Fields(category) }, editors), ({ body }) => {
    const { id, name = {}, position, parent: parentId = null } = body.category ?? refuse(400)
    // Categories have two levels, so a subcategory can't contain others.
    if (parentId && (parentId === id || found(categories.get(parentId)).parentId)) refuse(400)
    // The same rule from the other side: a category that has subcategories can't become one, or
    // there would be three levels.
    if (parentId && categories.filter((each) => each.parentId === id).length) refuse(400)
    // Nothing is carried over from the stored category: without a position it goes to 0, and
    // without a parent to the top level.
    const changes = { name: name as Record<string, string>, position: position ?? 0, parentId }
    return categoryOf(found(id ? categories.update(id, changes) : categories.insert(changes)).id)
  })

  const list = (isHomescreen: boolean) => () =>
    articles.filter(({ is_homescreen }) => Boolean(is_homescreen) === isHomescreen).map(toWire)
  api.get('/all/helpdesk/articles', editors, list(false))
  api.get('/all/helpdesk/homescreen/articles', editors, list(true))
  api.post('/helpdesks/articles', takes({ article: Fields(article) }, editors), ({ body, user }) => {
    const { id, contents = {}, category = null, ...sent } = body.article ?? refuse(400)
    const known = id ? found(articles.get(id)) : undefined
    // Gathered over all contents, so an attachment still counts as kept when it moves from one
    // content to another.
    const kept = Object.values(known?.contents ?? {}).flatMap(({ attachments }) => attachments)
    const read = ({ name, content, attachments }: NonNullable<(typeof contents)[string]>) => ({
      name: name ?? '',
      content: content ?? '',
      attachments: files.take(attachments, user, { kept }),
      pictureIds: helpdesk.picturesIn(content ?? '', user, known),
    })
    // The spread comes first, so that the values after it replace what was sent. The contents are
    // built from the body alone: a code left out there is not in the new ones.
    const changes = {
      ...(sent as Partial<HelpdeskArticle>),
      is_homescreen: Boolean(sent.is_homescreen),
      position: sent.position ?? 0,
      category,
      contents: Object.fromEntries(Object.entries(contents).map(([code, content]) => [code, read(content ?? {})])),
    }
    // Help pages need an existing category, while homescreen articles may go without one.
    if (!changes.is_homescreen && !categories.get(category)) refuse(400)
    // Only a new article gets a date and an empty list of readings. An edit passes neither, so it
    // doesn't reset who has accepted the article.
    const saved = known
      ? articles.update(known.id, changes)
      : articles.insert({ ...changes, created_at: now(), helpdeskArticleRead: [] } as unknown as HelpdeskArticle)
    return toWire(found(saved))
  })
  api.delete('/helpdesk/article/:id(\\d+)', needs({ id: 'administer helpPage' }), ({ named, query }) => {
    // Has to come before the removals: if it throws, the article and its files are still whole.
    checkSeen(query, toHelpPageState(toWire(named.helpPage) as AdminArticle))
    files.removeAll(Object.values(named.helpPage.contents).flatMap(({ attachments }) => attachments))
    articles.remove(named.helpPage.id)
  })
  const reading = needs({ id: 'administer helpPage' }, download)
  api.get('/helpdesk/homescreen/articles/stats/:id(\\d+)', reading, ({ named }, reply) => {
    // A reader who is no longer among the people leaves the name empty, but the row and its date
    // stay.
    const rows = named.helpPage.helpdeskArticleRead.map(({ user_id, created_at }) => [
      people.all.get(user_id)?.full_name,
      created_at,
    ])
    return sendTable(reply, 'lectures', [['Nom', 'Lu le'], ...rows])
  })
})
