/*
 * Writes a year of demo posts, with answers, events, tags and responses. A schedule first spreads
 * each workspace's posts over time and merges them into one line. A first pass, from newest to
 * oldest, then settles text, author and wording, and a second pass, from oldest to newest, stores
 * the posts and their responses. Both passes share one seeded source of chance per post, so the
 * order of the draws matters: an added draw shifts the later choices for that post.
 */
import type { Person } from '../records/people'
import { storeAnswers } from '../records/postAnswers'
import type { Post } from '../records/posts'
import type { Workspace } from '../records/workspaces'
import { answersOf } from './answers'
import { workingDay } from './calendar'
import { Chance } from './chance'
import { defineDemo } from './fill'
import { countRegulars } from './people'
import { addResponses } from './responses'
import { type DemoWorkspace, demoWorkspaces } from './workspaces'
import { type Text, isInSeason, kindOf, phrase, readTexts, toHtml } from './writing'

/** The number of posts in each workspace, and their authors: people of a trade, or addresses. */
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
  // Their posts are created together with the slots.
  screens: [0, 'shops'],
  letter: [0, 'shops'],
}

const dayAndMonth = new Intl.DateTimeFormat('fr', { day: 'numeric', month: 'long' })
/**
 * Indexed by the current quarter counted from zero, this names the quarter before it: May gives
 * index 1 and so premier, January gives quatrième.
 */
const quarters = ['quatrième', 'premier', 'deuxième', 'troisième']

/** The age of each post in minutes of work, newest first. They cover the past year, with more posts lately. */
function schedule(chance: Chance) {
  const moments = Object.entries(plan).flatMap(([key, [count]]) =>
    Array.from({ length: count }, (_, index) => {
      // Cuts the year into equal slots, one per post, and places each post between 15% and 85% of
      // its slot, so posts of a workspace don't collide or swap places.
      const share = (index + 0.15 + 0.7 * chance.next()) / count
      // The power favours recent dates: a share of 0.5 becomes about 0.42, so half of the posts
      // fall within the last 153 of 364 working days. The added 60 keeps even the newest post an
      // hour old.
      return { key: key as DemoWorkspace, age: 60 + 364 * workingDay * share ** 1.25 }
    }),
  )
  return moments.sort((one, other) => one.age - other.age)
}

export default defineDemo(30, (server, demo) => {
  const { people, posts, workspaces } = server
  const texts = readTexts()
  // A separate queue of kinds for each workspace, copied before nextText starts to reorder the
  // texts. It advances without regard to the season.
  const turns = Object.fromEntries(Object.entries(texts).map(([key, list]) => [key, list.map(kindOf)]))

  const regulars = people.all.filter(({ id, enabled }) => enabled && id <= countRegulars())
  // People in Lyon are left out even when their trade matches, so Direction means the shop
  // directors and not the head office.
  const isFrom = ({ employee, city }: Person, group: string) =>
    city !== 'Lyon' && (group === 'shops' || employee.levels.some(({ name }) => name === group))
  // An address may be listed twice to weigh the choice: the manager writes about half of the news.
  const authorsOf = (group: string) =>
    group.includes('@') ? group.split(' ').map(demo.person) : regulars.filter((person) => isFrom(person, group))
  const authors = Object.fromEntries(Object.entries(plan).map(([key, [, group]]) => [key, authorsOf(group)]))

  /**
   * Chooses a text for the month. Only words and pictures depend on the season, not the kinds of posts, so that tests
   * find the same posts on every day.
   */
  function nextText(key: DemoWorkspace, month: number): Text {
    const list = texts[key]
    const kind = turns[key].shift()!
    turns[key].push(kind)
    // Takes the first text of the wanted kind that suits the month and moves it to the end, so the
    // others of its kind come up before it returns. Each kind needs a text for every month: at
    // index -1, splice would take the last text of the list, whatever its kind.
    const index = list.findIndex((text) => kindOf(text) === kind && isInSeason(text, month))
    const [text] = list.splice(index, 1)
    list.push(text)
    return text
  }

  // Someone alone in a city is named as their own colleague, so the placeholder is filled in any
  // case.
  const drafts = schedule(new Chance(2030)).map(({ key, age }, index) => {
    const chance = new Chance(index * 7919)
    const created_at = demo.worked(age)
    const month = Number(created_at.slice(5, 7))
    const text = nextText(key, month)
    const author = chance.pick(authors[key])
    const colleagues = regulars.filter(({ id, city }) => id !== author.id && city === author.city)
    const values = {
      ville: author.city,
      collègue: (colleagues.length ? chance.pick(colleagues) : author).first_name,
      date: dayAndMonth.format(new Date(demo.later(created_at, 9 * 24 * 60))),
      trimestre: quarters[Math.floor((month - 1) / 3)],
    }
    // Keeps the count from before this post. The second pass needs this fixed value, because
    // text.uses has moved on by then if the text was used again.
    const uses = text.uses++
    return { key, age, created_at, text, uses, author, chance, say: (words: string) => phrase(words, uses, values) }
  })

  // The oldest posts get the lowest ids.
  drafts.reverse().forEach(({ key, age, created_at, text, uses, author, chance, say }, index) => {
    const workspace = workspaces.all.get(demoWorkspaces[key])!
    const id = index + 1
    // Files are attached under the id the post is about to get, so the same id must be passed to
    // posts.add.
    const files = demo.attach([...text.pictures, ...text.documents], { postId: id, personId: author.id, created_at })
    const words = say(text.words)
    const form = workspaces.forms.get(workspace.formId)
    // In a workspace with a form, the words and files go into the answers, and the post's own
    // content and attachments stay empty.
    const answers = form
      ? answersOf(form, { text, words, tip: say(text.tip), author, files, created_at, chance, people, demo })
      : []
    const post = posts.add({
      id,
      workspaceId: workspace.id,
      userId: author.id,
      created_at,
      content: form ? '' : toHtml(words),
      answers: storeAnswers(answers),
      attachmentIds: form ? [] : files,
      ...details(workspace, text, author, age, chance),
    })
    addResponses(server, post, { text, say, uses, age, chance, demo })
  })

  function details(workspace: Workspace, text: Text, author: Person, age: number, chance: Chance) {
    const changes: Partial<Post> = {}
    const folders = workspaces.folders.filter(({ workspaceId }) => workspaceId === workspace.id)
    // Where folders are optional, about 60% of the posts get one. The draw is skipped where they
    // are required.
    if (folders.length && (workspace.post_must_be_in_folder || chance.next() < 0.6))
      changes.folderId = chance.pick(folders).id
    if (text.details.level) changes.security_level = Number(text.details.level) as Post['security_level']
    if (text.details.link)
      changes.linkId = server.links.all.find(({ url }) => url.endsWith(`/demo/${text.details.link}`))?.id
    if (text.details.event) {
      // Places the event 2 to 10 working days after the post, counted from today: a post five days
      // old that draws 3 has its event today, as 2 + 3 - 5 is 0. Older posts thus have past
      // events.
      const days = 2 + chance.below(9) - Math.floor(age / workingDay)
      const begins = 9 + chance.below(8)
      const [dateStart, dateEnd] = [begins, begins + 2].map((hours) => demo.workday(days, `${hours}:00`))
      changes.event = { title: text.details.event, dateStart, dateEnd, organizer: author.email, comment: '' }
    }
    if (workspace.subscription_less) {
      const known = regulars.filter(({ roles }) => roles.includes('ROLE_INTERNAL'))
      changes.targetIds = [demo.person('employee'), ...chance.some(known, 2)].map(({ id }) => id)
    }
    const statuses = workspaces.statusesOf(workspace.id)
    if (statuses.length) {
      const isFresh = age < 6 * workingDay
      const wanted = Number(text.details.status ?? 1 + chance.below(statuses.length))
      // Statuses count from 1, and a post less than six working days old gets no further than the
      // second: a wanted 4 becomes 2. A status set in a text must not exceed the workspace's
      // number of statuses.
      const status = statuses[(isFresh ? Math.min(wanted, 2) : wanted) - 1]
      changes.statusId = status.id
      changes.statusUserId = workspace.ownerId
    }
    if (text.details['#'] || text.documents.length) {
      // A mark in the text outranks its documents: securite gives Sécurité, any other mark À
      // savoir, and documents alone Bonnes pratiques.
      const name = text.details['#'] === 'securite' ? 'Sécurité' : text.details['#'] ? 'À savoir' : 'Bonnes pratiques'
      changes.tagIds = posts.tags.filter((tag) => tag.name === name).map((tag) => tag.id)
    }
    return changes
  }
})
