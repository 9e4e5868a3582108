/** What people create, send, book and give: how one does it, and how often it is there. */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import { idOf } from '../server/records/campaigns'
import { Sponsorship } from '../server/records/sponsorship'
import type { Who } from './fixtures'

export const feed = (name: keyof typeof demoWorkspaces) => `/posts/category/3/workspace/${demoWorkspaces[name]}`

/**
 * A test opens `path` as `who`, runs `fill`, and only then sends through `last`, so it can still
 * prepare something between the two. `count` and `undo` skip the page and work on the running
 * server's records.
 */
export interface Kind {
  who: Who
  /**
   * The function form serves addresses that hold ids known only to the running server. Some of
   * these functions also change records, so they must run before the page is opened.
   */
  path: string | ((server: RunningServer) => string)
  /**
   * The patterns end in `$`, so `/folders` matches but `/folders/7` doesn't.
   */
  address: RegExp
  method?: string
  /** Up to the last button. */
  fill: (page: Page) => Promise<unknown>
  /** What sends it. */
  last: (page: Page) => Locator
  /** It is sent by Enter in its field. */
  isTyped?: true
  /**
   * Computed anew from the records at each call. Most kinds yield 2 if a write lands twice; the
   * work of a store can only yield 0 or 1.
   */
  count: (server: RunningServer) => number
  /** Somebody takes back what was done. */
  undo: (server: RunningServer) => unknown
  /** The client can't find out by itself whether it has arrived. */
  needsIds?: true
}

/**
 * The mark by which the records are found again. It is searched for in JSON, so it must hold no
 * double quote or backslash: these would be escaped there and never match.
 */
export const words = 'Rien qu’une fois'
/**
 * A string matches any part of the name, whatever its case, and a click on several matches fails.
 * Hence `first()` or a stricter name at some callers.
 */
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
export const inDialog = (page: Page, name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name })
/**
 * Searches the whole record as JSON, so it doesn't matter which field holds the words. A record
 * counts once, even if they stand in it twice.
 */
export const countIn = (name: string) => (server: RunningServer) =>
  server.store.collection<{ id: number }>(name).filter((record) => JSON.stringify(record).includes(words)).length
/**
 * Uses the same test as `countIn`, so that afterwards `countIn` yields 0 for this collection.
 * Change both together.
 */
export const removeFrom = (name: string) => (server: RunningServer) =>
  server.store.collection<{ id: number }>(name).removeWhere((record) => JSON.stringify(record).includes(words))

const comment = (path: Kind['path'], address: RegExp, who: Who = 'employee'): Kind => ({
  who,
  path,
  address,
  async fill(page) {
    const begin = button(page, 'Écrire un commentaire').first()
    const field = page.getByRole('textbox', { name: 'Écrire un commentaire' })
    // The field may be open already or still behind its button, so either will do. `first()` is
    // needed because a locator that finds both at once would fail.
    await begin.or(field).first().waitFor()
    // `isVisible` answers at once without waiting, so it tells something only after the wait
    // above.
    if (!(await field.isVisible())) await begin.click()
    await field.fill(words)
  },
  last: (page) => button(page, 'Envoyer'),
  count: countIn('comments'),
  undo: removeFrom('comments'),
})

interface Reward {
  id: number
  reward: number
}

/**
 * Path, count and undo each look the work up here, so all three mean the same mission at the same
 * level. Throws if the employee, the mission or the level is absent.
 */
function findWork({ missions, people }: RunningServer) {
  const employee = people.byName('employee@demo.test')!
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  return { employee, mission, levelId: missions.levelOf(employee)!.id }
}

export const kinds: Record<string, Kind> = {
  'a folder': {
    needsIds: true,
    who: 'admin',
    path: `/folders/category/3/workspace/${demoWorkspaces.garden}`,
    address: /\/folders$/,
    async fill(page) {
      await button(page, 'Créer un nouveau dossier').click()
      await page.getByPlaceholder('Nom du dossier').fill(words)
    },
    last: (page) => inDialog(page, 'Valider'),
    count: countIn('folders'),
    undo: removeFrom('folders'),
  },
  'a group': {
    needsIds: true,
    who: 'employee',
    path: '/channels',
    address: /\/channels$/,
    async fill(page) {
      await button(page, 'Créer une discussion').click()
      // Types only the beginning, "Nicola" and then "Chloé " with its space, and picks the option
      // by the full name. `fill` replaces what the field held, so the second search starts afresh.
      for (const name of ['Nicolas Ferrand', 'Chloé Barbier']) {
        await page.getByRole('dialog').getByRole('combobox').fill(name.slice(0, 6))
        await page.getByRole('dialog').getByRole('option', { name }).click()
      }
      await page.getByRole('textbox', { name: 'Nom du fil de discussion' }).fill(words)
    },
    last: (page) => inDialog(page, 'Valider'),
    count: countIn('channels'),
    undo: removeFrom('channels'),
  },
  'a suggestion': {
    needsIds: true,
    who: 'admin',
    path: '/posts',
    address: /\/posts$/,
    async fill(page) {
      await button(page, 'Suggérer une actualité').click()
      await page
        .getByRole('dialog')
        .getByRole('checkbox', { name: /Jardin et plantes/ })
        .check()
      // The dialog has two steps: the text field is filled only after the choice of category has
      // been confirmed.
      await inDialog(page, 'Valider').click()
      await page.getByRole('dialog').getByRole('textbox').first().fill(words)
    },
    last: (page) => inDialog(page, /^Publier/),
    count: countIn('posts'),
    undo: removeFrom('posts'),
  },
  'a notification to everybody': {
    needsIds: true,
    who: 'admin',
    path: '/admin/users',
    address: /\/users\/send\/notifications$/,
    async fill(page) {
      await button(page, 'Envoyer une notification').click()
      const dialog = page.getByRole('dialog')
      await dialog.getByLabel('Titre de la notification').fill(words)
      await dialog.getByLabel('Message de la notification').fill('Samedi')
      await dialog.getByRole('radio', { name: 'Tout le monde' }).check()
    },
    last: (page) => inDialog(page, 'Valider'),
    // Looks at a single recipient, so the result doesn't depend on how many people there are.
    count: ({ notices, people }) =>
      notices.of(people.byName('employee@demo.test')!.id).filter(({ title }) => title === words).length,
    undo: removeFrom('notices'),
  },
  'a note about a lead': {
    needsIds: true,
    who: 'employee',
    path(server) {
      const { id } = server.people.byName('employee@demo.test')!
      return `/palvoren/lead?id=${new Sponsorship(server).leads.find(({ ownerId }) => ownerId === id)!.id}`
    },
    address: /\/sponsorship\/lead\/note$/,
    fill: (page) => page.getByLabel('Envoyer un note').fill(words),
    // Without `exact`, a button with a longer name that contains "Envoyer" would match too.
    last: (page) => page.getByRole('button', { name: 'Envoyer', exact: true }),
    // Counts notes, not leads: the same note twice on one lead makes 2.
    count: (server) =>
      new Sponsorship(server).leads.all().flatMap(({ notes }) => notes.filter(({ content }) => content === words))
        .length,
    undo: (server) => new Sponsorship(server).leads.all().forEach((lead) => (lead.notes = [])),
  },
  'the booking of a slot': {
    who: 'employee',
    path: (server) => `/slots?track=${server.slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!.id}`,
    address: /\/booking$/,
    async fill(page) {
      await button(page, /^Réserver le créneau/)
        .first()
        .click()
      await page.getByRole('dialog').getByLabel('Titre').fill(words)
    },
    last: (page) => inDialog(page, 'Sauvegarder'),
    count: countIn('slots'),
    // The slot was there before its booking, so it is freed, not removed. Needs a booked slot,
    // else it throws.
    undo({ slots }) {
      const booked = slots.all.find(({ title }) => title === words)!
      slots.all.update(booked.id, { personId: null, title: null })
    },
  },
  'the verdict on a comment': {
    who: 'manager',
    path({ discussions, posts, workspaces, people }) {
      const manager = people.byName('manager@demo.test')!
      // The kind is checked first, because `subjectId` is looked up among the posts.
      const known = discussions.comments.find(
        ({ kind, subjectId }) =>
          kind === 'post' && workspaces.mayManage(posts.workspaceOf(posts.all.get(subjectId)!), manager),
      )!
      // Leaves the new copy as the only comment awaiting a verdict, so the first button on the
      // page belongs to it. `known` is picked beforehand, as it may itself be among those removed.
      discussions.comments.removeWhere((comment) => comment.waiting_for_review)
      discussions.comments.insert({ ...known, id: undefined, content: words, waiting_for_review: true })
      return '/posts/review?tab=comments'
    },
    address: /\/comments\/\d+\/publish$/,
    method: 'PUT',
    fill: (page) => page.waitForLoadState('networkidle'),
    last: (page) => button(page, /^Publier/).first(),
    // The comment exists before the verdict, so only its release counts: 0 before, 1 after.
    count: ({ discussions }) =>
      discussions.comments.filter((comment) => comment.content === words && !comment.waiting_for_review).length,
    // `||=` leaves comments that already wait as they are; of the others, only those with the
    // words become waiting again.
    undo: ({ discussions }) =>
      discussions.comments.all().forEach((comment) => (comment.waiting_for_review ||= comment.content === words)),
  },
  'a comment': comment(feed('garden'), /\/posts\/comments$/),
  'a comment on an article': comment(
    ({ blog }) => `/blog/${blog.articles.find(({ contents }) => contents[0].title.startsWith('Trois couleurs'))!.id}/x`,
    /\/blog-article\/comments$/,
  ),
  'a comment on a campaign': comment('/campaigns/survey/running', /\/campaigns\/comments$/),
  'a comment on what a colleague has handed in': comment(
    ({ campaigns }) =>
      `/dashboard/activities/home/view/${idOf(campaigns.submits.filter(({ kind }) => kind === 'application')[0])}`,
    /\/campaigns\/comments$/,
    'manager',
  ),
  'a message': {
    who: 'employee',
    path({ chat, people }) {
      const { id } = people.byName('employee@demo.test')!
      return `/channels/${chat.channels.find(({ members }) => members.some((member) => member.id === id))!.id}`
    },
    address: /\/messages$/,
    fill: (page) => page.getByRole('textbox', { name: 'Taper un message' }).fill(words),
    last: (page) => page.getByRole('textbox', { name: 'Taper un message' }),
    isTyped: true,
    count: countIn('messages'),
    undo: removeFrom('messages'),
  },
  'the work of a store': {
    needsIds: true,
    who: 'employee',
    // Assigns the submits of the mission's steps to the employee before giving the address.
    path(server) {
      const { mission, levelId, employee } = findWork(server)
      for (const { id } of server.missions.stepsOf(mission, levelId))
        server.missions.submits.update(id, { personId: employee.id })
      return `/open-mission?missionid=${mission.id}`
    },
    address: /\/tos\/reviews$/,
    fill: (page) => inDialog(page, 'Envoyer la réalisation').waitFor(),
    last: (page) => inDialog(page, 'Envoyer la réalisation'),
    count(server) {
      const { mission, levelId } = findWork(server)
      return Number(server.missions.statusOf(mission, levelId) === 'WAITING_FOR_REVIEW')
    },
    // Nothing is deleted: the mission moves to another status, which brings `count` back to 0.
    undo(server) {
      const { mission, levelId, employee } = findWork(server)
      server.missions.move(mission, levelId, 'TO_BE_IMPROVED', employee)
    },
  },
  'some points for a colleague': {
    needsIds: true,
    who: 'admin',
    path: '/stats',
    address: /\/rewards\/adjust$/,
    async fill(page) {
      await page.getByRole('searchbox', { name: 'Filtrer par nom' }).fill('anaïs morv')
      // `nth` counts from 0: the header is row 0, the colleague row 1. Once row 2 is gone, the
      // filter has taken effect.
      await page.getByRole('row').nth(2).waitFor({ state: 'detached' }) // beside the header, only one is left
      await page
        .getByRole('row', { name: /Anaïs Morvan/ })
        .getByRole('button', { name: 'Ajuster les points' })
        .click()
      // The amount serves as the mark here instead of `words`. It is typed as text but compared as
      // a number in `count` and `undo`, so all three must agree.
      await page.getByRole('textbox', { name: 'Nombre de points' }).fill('4321')
    },
    last: (page) => inDialog(page, 'Modifier'),
    count: ({ store }) => store.collection<Reward>('rewards').filter(({ reward }) => reward === 4321).length,
    undo: ({ store }) => store.collection<Reward>('rewards').removeWhere(({ reward }) => reward === 4321),
  },
  'a tip of the back office': {
    needsIds: true,
    who: 'admin',
    path: '/admin/tips',
    address: /\/tips$/,
    async fill(page) {
      await button(page, 'Créer une astuce').click()
      await page.getByRole('dialog').getByRole('textbox').first().fill(words)
    },
    last: (page) => inDialog(page, /^(Enregistrer|Sauvegarder|Valider)/),
    count: countIn('tips'),
    undo: removeFrom('tips'),
  },
}

/**
 * Each call runs the function again, with its changes. For the verdict, a second call removes the
 * waiting comment of the first and inserts another, so one still waits.
 */
export const pathOf = ({ path }: Pick<Kind, 'path'>, server: RunningServer) =>
  typeof path === 'string' ? path : path(server)

/**
 * Resolves once the key or click is done, not when the server has stored anything, so `count` may
 * still show the old number right after.
 */
export const send = (page: Page, { last, isTyped }: Pick<Kind, 'last' | 'isTyped'>) =>
  isTyped ? last(page).press('Enter') : last(page).click()
