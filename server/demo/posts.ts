import { atWork, dateText, day, hour } from '../dates'
import type { Person } from '../records/people'
import type { Answer, Post } from '../records/posts'
import type { Workspace } from '../records/workspaces'
import { Chance } from './chance'
import { fileGiver } from './files'
import { defineDemo } from './fill'
import { answersOf } from './answers'
import { addResponses } from './responses'
import { type DemoWorkspace, demoWorkspaces } from './workspaces'
import { type Text, isInSeason, phrase, readTexts, toHtml } from './writing'

/** How many posts each workspace has, and who writes there: a trade, or addresses. */
const plan: Record<DemoWorkspace, [count: number, authors: string]> = {
  news: [66, 'manager@demo.test helene.vasseur@orival.test manager@demo.test karim.benali@orival.test'],
  voice: [38, 'Vente'],
  life: [70, 'shops'],
  committee: [9, 'antoine.mercier@orival.test manager@demo.test helene.vasseur@orival.test'],
  climate: [28, 'shops'],
  windows: [52, 'Décoration'],
  works: [58, 'Vente'],
  visits: [24, 'karim.benali@orival.test manager@demo.test yann.legoff@orival.test'],
  agenda: [42, 'Direction'],
  direct: [10, 'manager@demo.test yann.legoff@orival.test'],
  garden: [84, 'Jardin'],
  decor: [50, 'Décoration'],
  sheets: [22, 'admin@demo.test thomas.lemoine@orival.test paul.guerin@orival.test'],
  jobs: [20, 'julie.fontaine@orival.test helene.vasseur@orival.test'],
  training: [27, 'maud.perrin@orival.test'],
}

const dayAndMonth = new Intl.DateTimeFormat('fr', { day: 'numeric', month: 'long' })
const quarters = ['quatrième', 'premier', 'deuxième', 'troisième']

/** Moments over the past year, more of them lately, newest first. Nobody writes at night or on Sundays. */
function schedule(chance: Chance, now: number) {
  const moments = Object.entries(plan).flatMap(([key, [count]]) =>
    Array.from({ length: count }, (_, index) => {
      const share = (index + 0.15 + 0.7 * chance.next()) / count
      const date = new Date(now - 2 * hour - 364 * day * share ** 1.25)
      if (date.getHours() < 7 || date.getHours() > 19) date.setHours(8 + chance.below(10), chance.below(60))
      if (date.getDay() === 0) date.setTime(date.getTime() - day)
      if (date.getTime() > now - hour) date.setTime(date.getTime() - day)
      return { key: key as DemoWorkspace, at: date.getTime() }
    }),
  )
  return moments.sort((one, other) => other.at - one.at)
}

export default defineDemo(30, (server) => {
  const { people, posts, workspaces, clock } = server
  const chance = new Chance(2030)
  const texts = readTexts()
  const give = fileGiver(server.files)

  const isFrom = ({ employee, city }: Person, group: string) =>
    city !== 'Lyon' && (group === 'shops' || employee.levels.some(({ name }) => name === group))
  const authorsOf = (group: string) =>
    group.includes('@')
      ? group.split(' ').map((email) => people.byName(email)!)
      : people.all.filter((person) => person.enabled && person.organizational_units.length > 0 && isFrom(person, group))
  const authors = Object.fromEntries(Object.entries(plan).map(([key, [, group]]) => [key, authorsOf(group)]))

  /** The text of the workspace that has rested longest, and suits the month. */
  function nextText(key: DemoWorkspace, month: number): Text {
    const list = texts[key]
    const index = Math.max(
      0,
      list.findIndex((text) => isInSeason(text, month)),
    )
    const [text] = list.splice(index, 1)
    list.push(text)
    return text
  }

  const drafts = schedule(chance, clock()).map(({ key, at }) => {
    const date = new Date(at)
    const text = nextText(key, date.getMonth() + 1)
    const writers = authors[key]
    const author = writers[(text.uses * 5 + chance.below(writers.length)) % writers.length]
    const colleagues = people.all.filter(({ id, city, enabled }) => enabled && id !== author.id && city === author.city)
    const values = {
      ville: author.city,
      collègue: (colleagues.length ? chance.pick(colleagues) : author).first_name,
      date: dayAndMonth.format(at + 9 * day),
      trimestre: quarters[Math.floor(date.getMonth() / 3)],
    }
    const uses = text.uses++
    return { key, at, text, uses, author, say: (words: string) => phrase(words, uses, values) }
  })

  // The oldest get the lowest numbers.
  drafts.reverse().forEach(({ key, at, text, uses, author, say }, index) => {
    const workspace = workspaces.all.get(demoWorkspaces[key])!
    const created_at = dateText(new Date(at))
    const id = index + 1
    const owner = { postId: id, personId: author.id, created_at }
    const files = [...text.pictures, ...text.documents].flatMap((name) => give(name, owner))
    const words = say(text.words)
    const form = workspaces.forms.get(workspace.formId)
    const answers: Answer[] = form
      ? answersOf(form, { text, words, tip: say(text.tip), author, files, at, chance, people })
      : []
    const post = posts.add({
      id,
      workspaceId: workspace.id,
      userId: author.id,
      created_at,
      content: form ? '' : toHtml(words),
      answers,
      attachmentIds: form ? [] : files,
      ...details(workspace, text, author, at),
    })
    addResponses(server, post, { text, say, uses, chance })
  })

  function details(workspace: Workspace, text: Text, author: Person, at: number) {
    const changes: Partial<Post> = {}
    const folders = workspaces.folders.filter(({ workspaceId }) => workspaceId === workspace.id)
    if (folders.length && (workspace.post_must_be_in_folder || chance.next() < 0.6))
      changes.folderId = chance.pick(folders).id
    if (text.details.level) changes.security_level = Number(text.details.level)
    if (text.details.link)
      changes.linkId = server.links.all.find(({ url }) => url.endsWith(`/demo/${text.details.link}`))?.id
    if (text.details.event) {
      const date = at + (2 + chance.below(9)) * day
      const begins = 9 + (new Date(at).getHours() % 8)
      const [dateStart, dateEnd] = [begins, begins + 2].map((hours) => dateText(atWork(date, hours)))
      changes.event = { title: text.details.event, dateStart, dateEnd, organizer: author.email, comment: '' }
    }
    if (workspace.subscription_less) {
      const known = people.all.filter(({ enabled, roles }) => enabled && roles.includes('ROLE_INTERNAL'))
      changes.targetIds = [people.byName('employee@demo.test')!, ...chance.some(known, 2)].map(({ id }) => id)
    }
    const statuses = workspaces.statusesOf(workspace.id)
    if (statuses.length) {
      const isFresh = at > clock() - 6 * day
      const wanted = Number(text.details.status ?? 1 + chance.below(statuses.length))
      const status = statuses[(isFresh ? Math.min(wanted, 2) : wanted) - 1]
      changes.statusId = status.id
      changes.statusUserId = workspace.ownerId
    }
    if (text.details['#'] || text.documents.length) {
      const name = text.details['#'] === 'securite' ? 'Sécurité' : text.details['#'] ? 'À savoir' : 'Bonnes pratiques'
      changes.tagIds = posts.tags.filter((tag) => tag.name === name).map((tag) => tag.id)
    }
    return changes
  }
})
