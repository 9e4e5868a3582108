/*
 * Serves usage statistics, as JSON for dashboards and as files to download: connections by level,
 * figures of posts by workspace and tag, article readings and the ranking of users. A route checks
 * the person's rights, turns the query into a period, gathers members or posts for it and passes
 * them to shared calculations. For posts, the path runs from findReaders, which settles whom a
 * post is for, through audienceOf, which counts for one post, to figuresOf, which averages over a
 * list. The usage and ranking objects live as long as the server, while the memory of readers is
 * made anew for a request.
 */
import { compareTexts } from '../../src/core/compareTexts'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { LevelDay, SharedTagViews } from '../../src/services/metrics/records'
import { userFigures, type UserFigure } from '../../src/services/metrics/userFigures'
import { Figure, Named } from '../bodies'
import { toFrenchDay } from '../dates'
import { type Cell, longCsv, sendFile, sendTable } from '../exports'
import { Crowd } from '../records/crowd'
import { type Person, hasRole } from '../records/people'
import type { Post, Reading } from '../records/posts'
import { type RankingQuery, UsersRanking } from '../records/ranking'
import {
  type Member,
  type Period,
  type PeriodQuery,
  Usage,
  groupBy,
  isWithin,
  mean,
  percent,
  periodBefore,
  round,
} from '../records/usage'
import { defineRoutes, download, found, only, pageOf, refuse, takes } from '../requests'

interface LevelQuery {
  level?: string
  startDate?: string
  endDate?: string
}

/** Whom a post is for. It stays out of the feeds of those who have muted its workspace. */
interface Readers {
  all: Crowd
  total: number
  reached: Crowd
}
type FindReaders = (post: Pick<Post, 'workspaceId'> & Partial<Pick<Post, 'targetIds'>>) => Readers
/**
 * Stands in where only the counts of posts, likes and comments are wanted. Its total of 0 makes
 * audienceOf stop early, so neither visits nor readings are searched.
 */
const nobody: Readers = { all: new Crowd(), total: 0, reached: new Crowd() }

/** Statistics on the use of the platform. */
export default defineRoutes((server) => {
  const { api, settings, people, organisation, posts, workspaces, discussions, badges, blog } = server
  const usage = new Usage(server)
  const ranking = new UsersRanking(server, usage)
  const { levels, levelConfigs } = organisation

  // The form of an account needs the records of the dimensions, not only their numbers.
  people.describe((person) => ({
    restricted_level_configs: levelConfigs.filter(({ index }) => person.restrictedLevelConfigs.includes(index)),
  }))

  // A person with restricted levels passes only with an index from their own list. Routes that
  // call this without an index are therefore closed to them: with the list [2], index 2 passes,
  // while index 3 and a missing index both give 403.
  function checkReader(person: Person, index?: number) {
    if (!settings.isOn('HAS_METRICS', person) || !hasRole(person, 'ROLE_ADMIN', 'ROLE_METRICS')) refuse(403)
    const own = person.restrictedLevelConfigs
    if (own.length && !own.includes(index)) refuse(403)
  }

  const isOut = (post: Post, period: Period) => posts.isPublished(post) && isWithin(post.created_at, period)
  const likesOf = (post: Post) => discussions.likesOf('post', post.id).length + posts.reactionsOf(post).length

  /** How many of a post's readers could see it in their feed, and how many had read it by the end of the period. */
  function audienceOf(post: Post, { all, total, reached }: Readers, { to }: Period) {
    // Compares days as text, so a reading confirmed at any hour of the last day still counts. A
    // reading without a confirmation date becomes an empty text, which sorts before any day, and
    // counts too.
    const isMeant = ({ personId, confirmed_at }: Reading) =>
      all.has(personId) && (confirmed_at ?? '').slice(0, 10) <= to
    // A total of 0 is returned as it is for both counts, which spares the search when a post has
    // no readers.
    return {
      seen: total && reached.countSharedWith(usage.cameAfter(post.created_at, to)),
      read: total && posts.readingsOf(post).filter(isMeant).length,
      total,
    }
  }

  // Likes and comments are counted as they stand now, whatever the period; only the views and
  // readings stop at its end. Both reaches are means of the percentages of single posts, so a
  // small audience weighs as much as a large one: 5 of 10 and 10 of 100 give 50 and 10, hence 30,
  // not the 14 of 15 out of 110. An empty list is divided by 1, which gives averages of 0 for
  // likes and comments.
  function figuresOf(list: Post[], period: Period, readersOf: FindReaders) {
    const likes = list.reduce((sum, post) => sum + likesOf(post), 0)
    const comments = list.reduce((sum, post) => sum + discussions.countComments('post', post.id), 0)
    const audiences = list.map((post) => audienceOf(post, readersOf(post), period))
    return {
      numberPosts: list.length,
      numberLikes: likes,
      likesAverage: round(likes / (list.length || 1)),
      numberComments: comments,
      commentsAverage: round(comments / (list.length || 1)),
      consultationsAverage: round(mean(audiences.map(({ seen }) => seen))),
      postStrictConsultationsByWorkspace: round(mean(audiences.map(({ read }) => read))),
      reach: round(mean(audiences.map(({ seen, total }) => percent(seen, total)))),
      strictReach: round(mean(audiences.map(({ read, total }) => percent(read, total)))),
    }
  }

  /** Returns a function for the readers of a post, which finds those of its workspace only once for each request. */
  function findReaders(counted?: Crowd): FindReaders {
    // Belongs to one returned function, and so to one value of counted. Sharing it between calls
    // with different crowds would mix their readers, and keeping it longer would hide later
    // changes of subscriptions.
    const known = new Map<number, Readers>()
    return ({ workspaceId, targetIds = [] }) => {
      const workspace = found(workspaces.all.get(workspaceId))
      // Here the readers depend on the targets of the single post, so they are worked out each
      // time and never enter the map, whose key is only the workspace. Muting plays no part:
      // reached is the same crowd as all.
      if (workspace.subscription_less) {
        const chosen = new Crowd(posts.meantFor({ workspaceId, targetIds }).map(({ id }) => id))
        const all = counted ? chosen.sharedWith(counted) : chosen
        return { all, total: all.size, reached: all }
      }
      let readers = known.get(workspaceId)
      if (!readers) {
        const readable = workspaces.crowdWith(workspace, 'is_readable')
        const all = counted ? readable.sharedWith(counted) : readable
        // The total is taken from all, not from reached, so those who have muted the workspace
        // still count in the divisor of the reach.
        const reached = all.sharedWith(workspaces.crowdWith(workspace, 'is_half_readable'), false)
        known.set(workspaceId, (readers = { all, total: all.size, reached }))
      }
      return readers
    }
  }

  api.get<{ Querystring: PeriodQuery & { organizational_unit?: string } }>('/metrics', ({ user, query }) => {
    checkReader(user)
    const period = usage.periodOf(query)
    // A missing unit gives NaN, which is falsy like 0, and then neither members nor posts are
    // filtered by unit.
    const unitId = Number(query.organizational_unit)
    const members = usage.members(period, ({ unitIds }) => !unitId || unitIds.includes(unitId))
    const ids = new Set(members.map(({ person }) => person?.id))
    // Posts carry no unit of their own here. With a unit chosen, a post counts if its author is
    // among the members found for that unit.
    const written = posts.all.filter((post) => isOut(post, period) && (!unitId || ids.has(post.userId)))
    const { numberPosts, numberLikes, numberComments } = figuresOf(written, period, () => nobody)
    const activity = { total_posts: numberPosts, total_likes: numberLikes, total_comments: numberComments }
    return { ...usage.summary(members, period), activity }
  })

  const ofLevel = (id: number, period: Period) => usage.members(period, ({ levelIds }) => levelIds.includes(id))
  // Sorts the members into their levels in one pass, instead of asking for the members once per
  // level. Levels without members keep an empty list, the Set stops a member from counting twice
  // in a level that is listed twice, and ids of unknown levels are skipped.
  function membersByLevel(period: Period) {
    const members = new Map<number, Member[]>(levels.all().map(({ id }) => [id, []]))
    for (const member of usage.members(period)) for (const id of new Set(member.levelIds)) members.get(id)?.push(member)
    return members
  }

  api.get<{ Querystring: PeriodQuery & { levelIndex?: string; page?: string; limit?: string } }>(
    '/level/metrics',
    ({ user, query }) => {
      const index = Number(query.levelIndex)
      checkReader(user, index)
      const own = levels.filter((level) => level.index === index)
      // Levels with equal names are ordered by id, so that their order is fixed and a level
      // doesn't move between pages.
      own.sort((one, other) => compareTexts(one.name, other.name) || one.id - other.id)
      const period = usage.periodOf(query)
      const members = membersByLevel(period)
      // The lookup with ! relies on membersByLevel having made an entry for each level, even an
      // empty one.
      return pageOf(own, query.page, query.limit, 50).map(({ id, name }) => ({
        id,
        name,
        ...usage.averages(members.get(id)!, period),
      }))
    },
  )

  /** Returns a function for the reach of posts with the tags chosen by the platform, in the days before a date. */
  function findViews(readersOf: FindReaders) {
    // Empty parts must go before the conversion, because Number('') is 0 and would be looked up as
    // a tag: "3,,7" gives 3 and 7. Ids that match no tag are dropped in the next step.
    const wanted = settings.text('SHARED_TAGS_REACHES').split(',').filter(Boolean).map(Number)
    const tagged = wanted.flatMap((id) => {
      const tag = posts.tags.get(id)
      return tag ? { tag, list: posts.all.filter((post) => post.tagIds.includes(id) && posts.isPublished(post)) } : []
    })
    // The posts of each tag were gathered beforehand, so a call only narrows them to its days. The
    // name becomes the key of the figures, either week or month. A tag without posts in those days
    // is left out instead of being shown with zeros.
    return (date: string, length: number, name: 'week' | 'month'): SharedTagViews[] => {
      const period = periodBefore(date, length)
      return tagged.flatMap(({ tag: { id, name: tagName, color }, list }) => {
        const own = list.filter(({ created_at }) => isWithin(created_at, period))
        if (!own.length) return []
        const { reach, strictReach } = figuresOf(own, period, readersOf)
        return { id, name: tagName, color, [name]: { reach, strictReach } }
      })
    }
  }

  function daysOf(levelId: number, query: LevelQuery): LevelDay[] {
    const period = usage.periodOf({ period: 'custom', ...query })
    const members = ofLevel(levelId, period)
    // Limits the audiences to the people of this level, so the reach is a share of the level's own
    // readers and not of the whole workspace. Members without a person have no id and are left
    // out. The same function serves each day, which lets it reuse the readers it has found.
    const viewsOf = findViews(findReaders(new Crowd(members.flatMap(({ person }) => person?.id ?? []))))
    // Each day of the chart looks back over its own 7 and 30 days, so neighbouring points share
    // most of their posts. The views are stored as JSON text in the point.
    return usage.daily(members, period).map((point) => ({
      ...point,
      sharedTagsPastWeekViews: JSON.stringify(viewsOf(point.createdAt.slice(0, 10), 7, 'week')),
      sharedTagsPastMonthViews: JSON.stringify(viewsOf(point.createdAt.slice(0, 10), 30, 'month')),
    }))
  }

  // The level has to be found first, because the right to read it depends on its index, not on the
  // id in the query.
  function findLevel(person: Person, id: unknown) {
    const level = found(levels.get(Number(id)))
    checkReader(person, level.index)
    return level
  }

  api.get<{ Querystring: LevelQuery & { levelId?: string } }>('/level/metrics/deeply', ({ user, query }) =>
    daysOf(findLevel(user, query.levelId).id, query),
  )

  // Returns lists, because records with numbers as keys would lose their order.
  api.get<{ Querystring: PeriodQuery }>('/metrics/workspace', ({ user, query }) => {
    checkReader(user)
    const period = usage.periodOf(query)
    // One function serves the categories, the workspaces and the follower counts, so the readers
    // of a workspace that needs subscriptions are found once for the whole answer.
    const readersOf = findReaders()
    const figures = (list: Post[]) => figuresOf(list, period, readersOf)
    const inPeriod = groupBy(
      posts.all.filter((post) => isOut(post, period)),
      ({ workspaceId }) => workspaceId,
    )
    const postsOf = (id: number) => inPeriod.get(id) ?? []
    return workspaces.categories
      .filter((category) => !workspaces.isArchived(category))
      .sort((one, other) => one.position - other.position)
      .map((category) => {
        const own = workspaces.all.filter(({ categoryId, archived_at }) => categoryId === category.id && !archived_at)
        // The figures of a category are worked out from the posts of its workspaces together, not
        // from the averages of those workspaces. One post with 10 likes in one workspace and four
        // without likes in another give an average of 2, not 5.
        return {
          category: { name: category.name, ...figures(own.flatMap(({ id }) => postsOf(id))) },
          workspaces: own.map(({ id, name, icon_color }) => ({
            name,
            color: icon_color,
            numberFollowers: readersOf({ workspaceId: id }).total,
            ...figures(postsOf(id)),
          })),
        }
      })
      .filter(({ workspaces: own }) => own.length)
  })

  api.get<{ Querystring: PeriodQuery }>('/metrics/tags', ({ user, query }) => {
    checkReader(user)
    const period = usage.periodOf(query)
    const readersOf = findReaders()
    const inPeriod = posts.all.filter((post) => isOut(post, period))
    return posts.tags
      .filter(({ admin }) => admin)
      .sort((one, other) => (one.position ?? 0) - (other.position ?? 0))
      .map(({ id, name }) => {
        // A post with two of these tags counts under both, so the numbers of posts can add up to
        // more than were published. A tag without posts keeps its row, unlike in findViews.
        const tagged = inPeriod.filter(({ tagIds }) => tagIds.includes(id))
        return { id, name, ...figuresOf(tagged, period, readersOf) }
      })
  })

  api.get<{ Querystring: PeriodQuery }>('/blog/admin/stats', ({ user, query }) => {
    checkReader(user)
    const asked = usage.periodOf(query)
    const wholeDays = { ...asked, from: asked.from.slice(0, 10) } // each point of the chart is a day
    // Uses the start cut to its day, so that readings from the early hours of the first day aren't
    // missing from its point.
    const readings = blog.readings.filter(({ at }) => isWithin(at, wholeDays))
    // Without a start, the chart begins with the first article that was read.
    const first = readings.map(({ at }) => at.slice(0, 10)).sort()[0] ?? asked.to
    // Only a custom period without a start date takes the first reading as its start; if there
    // were no readings, that is the last day asked for. Other periods keep their own start.
    const dates = usage.datesOf({ ...asked, from: query.period === 'custom' && !query.startDate ? first : asked.from })
    // The key joins the day with true for a known reader or false for an anonymous one. Days
    // without such a key become 0 in getData, which keeps both series as long as the labels.
    const counts = groupBy(readings, ({ at, personId }) => `${at.slice(0, 10)} ${personId !== null}`)
    const getData = (isKnown: boolean) => dates.map((date) => counts.get(`${date} ${isKnown}`)?.length ?? 0)
    const labels = dates.map(toFrenchDay)
    return { total_read_by_user: { labels, data: getData(true) }, total_read_anonymously: { data: getData(false) } }
  })

  const rankers = only('ROLE_ADMIN')
  api.get<{ Querystring: RankingQuery }>('/stats/users/ranking', rankers, ({ query }) => {
    // The whole ranking is ordered before a page is cut from it, since the total must count people
    // beyond the page. Rows are built only for the people on the page.
    const ranked = ranking.order(query)
    const rows = ranking.rows(pageOf(ranked, query.page, query.count, 25), query)
    return {
      users: rows.map((row) => ({ ...row, first_connection: toFrenchDay(row.first_connection) })),
      total: ranked.length,
    }
  })
  const adjusting = takes({ userId: Named('know person'), reward: Figure }, rankers)
  api.post('/dashboard/users/rewards/adjust', adjusting, ({ named: { person }, body: { reward } }) => {
    // Refuses a missing reward, 0 and fractions. A negative whole number such as -5 passes.
    if (!reward || !Number.isInteger(reward)) refuse(400)
    badges.credit(person, reward)
  })

  // Files to download
  api.get<{ Querystring: LevelQuery }>('/export/metrics/level', download, ({ user, query }, reply) => {
    const level = findLevel(user, query.level)
    const period = usage.periodOf({ period: 'custom', ...query })
    const days = usage.daily(ofLevel(level.id, period), period)
    const head = [
      'Jour',
      'Connexions uniques',
      '7 jours',
      '30 jours',
      'Avec compte',
      'Sans compte',
      'BDR 7j',
      'BDR 30j',
    ]
    // The cells follow the order of the titles in head, and nothing else ties them together. A new
    // column has to be added at the same place in both.
    const rows = days.map((point) => [
      point.createdAt.slice(0, 10),
      ...[point.uniqueConnections, point.lastPastWeekConnections, point.lastPastMonthConnections],
      ...[point.employeeWithUserCount, point.employeeWithoutUserCount],
      ...[point.lastPassWeekBusinessDaysRatio, point.lastMonthBusinessDaysRatio],
    ])
    return sendTable(reply, `${level.name}`, [head, ...rows])
  })
  api.get<{ Querystring: LevelQuery }>('/export/metrics/level/users', download, ({ user, query }, reply) => {
    const level = findLevel(user, query.level)
    const period = usage.periodOf({ period: 'custom', ...query })
    // Prepared once for the period, then asked for each person in the loop.
    const visitsOf = usage.countVisits(period)
    const rows = ofLevel(level.id, period).flatMap(({ person }): Cell[][] => {
      // Some members have no person behind them. They have no name or visits to show, so this
      // table can have fewer rows than the level has members.
      if (!person) return []
      const { days, desktop, phone } = visitsOf(person.id)
      return [[person.last_name, person.first_name, person.email, days, desktop, phone]]
    })
    const head = ['Nom', 'Prénom', 'E-mail', 'Jours avec connexion', 'Sur ordinateur', 'Sur mobile']
    return sendTable(reply, `${level.name} - utilisateurs`, [head, ...rows])
  })

  const checkRole = (person: Person, role: string) => hasRole(person, role) || refuse(403)
  api.get<{ Querystring: RankingQuery & { light?: string } }>(
    '/stats/users/ranking/download',
    download,
    ({ user, query }, reply) => {
      checkRole(user, 'ROLE_ADMIN')
      // With light set to "true", only the figures without a group remain. The rows and the titles
      // below both use this list, which keeps the columns in line.
      const fields = userFigures.filter(
        ({ field, group }) => field !== 'social_more_details' && (query.light !== 'true' || !group),
      )
      const rows = ranking.rows(ranking.order(query), query).map((row) => [
        ...[row.last_name, row.first_name, row.city, row.job],
        ...fields.map(({ field }) => {
          const value = row[field]
          // Yes and no are written in French, since the table would otherwise show true and false.
          return typeof value === 'boolean' ? (value ? 'oui' : 'non') : (value as Cell)
        }),
      ])
      const titles = readTitles()
      const head = ['Nom', 'Prénom', 'Ville', 'Fonction', ...fields.map((column) => nameOf(titles, column))]
      return sendTable(reply, 'Classement', [head, ...rows])
    },
  )
  // Adds a download with the rows of many people. findRows runs once with the period and can
  // prepare its data there; the function that it returns runs for each person. The name columns
  // are added here, so head and the rows describe only what follows them.
  const addHistory = (
    path: string,
    name: string,
    head: string[],
    findRows: (period: Period) => (personId: number) => Cell[][],
  ) =>
    api.get<{ Querystring: RankingQuery }>(path, download, ({ user, query }, reply) => {
      checkRole(user, 'ROLE_SUPER_ADMIN')
      const rowsOf = findRows(ranking.periodOf(query))
      // As a generator, it builds the rows of a person only when the next one is asked for, so the
      // histories needn't all be held in one list first.
      function* findAll() {
        for (const { id, last_name, first_name } of ranking.people(query))
          yield { person: [last_name, first_name], rows: rowsOf(id) }
      }
      return sendFile(reply, `${name}.csv`, longCsv(['Nom', 'Prénom', ...head], findAll()))
    })
  addHistory('/stats/login/history/download', 'Connexions', ['Jour'], (period) => {
    const datesOf = usage.findDates(period)
    return (id) => datesOf(id).map((date) => [date])
  })
  addHistory('/stats/socket/connections', 'Sessions', ['Sur ordinateur', 'Sur mobile', 'Minutes'], (period) => {
    const visitsOf = usage.countVisits(period)
    return (id) => {
      const { desktop, phone, minutes } = visitsOf(id)
      // People without a session get no row at all, rather than a row of zeros.
      return desktop + phone ? [[desktop, phone, minutes]] : []
    }
  })
})

const readTexts = (file: string): Record<string, string> =>
  JSON.parse(readFileSync(join(import.meta.dirname, '../../src/translations/fr', file), 'utf8'))
/**
 * Where both files have the same key, the text of client.json wins.
 */
const readTitles = () => ({ ...readTexts('catalogue.json'), ...readTexts('client.json') })

/** If two columns have the same title, their explanation is added. */
function nameOf(titles: Record<string, string>, { title, legend }: UserFigure) {
  // Looks through the complete list of figures, not only those being exported, so a column has the
  // same title in the light and the full table. Figures that share a title need a legend, because
  // it is what tells them apart.
  const isShared = userFigures.filter((column) => column.title === title).length > 1
  return isShared ? `${titles[title]} (${titles[legend!]})` : titles[title]
}
