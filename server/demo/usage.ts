import { isBusinessDay, type VisitDay } from '../records/usage'
import type { Connection } from '../session'
import { Chance } from './chance'
import { defineDemo } from './fill'
import { countRegulars } from './people'

const days = 370
const isIn = (levels: { name: string }[], wanted: string) => levels.some(({ name }) => name === wanted)

/**
 * How likely people are to open the platform on a day: less in summer and at the end of the year, and a little more
 * each month.
 */
function moodOf(date: string, daysAgo: number) {
  const monthDay = date.slice(5)
  const isAway = (monthDay >= '07-20' && monthDay <= '08-24') || monthDay >= '12-22' || monthDay <= '01-03'
  const growth = 1 - (0.35 * daysAgo) / days
  if (isBusinessDay(date)) return growth * (isAway ? 0.55 : 1)
  return growth * (isBusinessDay(date, true) ? 0.45 : 0.06)
}

/** A year of visits. Shops in the south have fewer, as they got their phones late. */
export default defineDemo(40, ({ store, people, settings, organisation, posts }, { at, minutesAgo }) => {
  const chance = new Chance(365)
  const habits = people.all
    .filter(({ enabled }) => enabled)
    .map(({ id, created_at, employee }) => ({
      id,
      since: created_at.slice(0, 10),
      // Some never come, most do so every other day or more often.
      habit: (chance.next() < 0.14 ? 0 : 0.15 + 0.75 * chance.next()) * (isIn(employee.levels, 'Sud') ? 0.25 : 1),
      phoneShare: isIn(employee.levels, 'Siège') ? 0.25 : 0.7,
    }))
  const collection = store.collection<VisitDay>('visit_days')
  for (let daysAgo = days; daysAgo > 0; daysAgo--) {
    const date = at(-daysAgo, '12:00').slice(0, 10)
    const mood = moodOf(date, daysAgo)
    const visits = habits.flatMap(({ id, since, habit, phoneShare }): VisitDay['visits'] => {
      if (since > date || chance.next() > habit * mood) return []
      const times = 1 + chance.below(4)
      const onPhone = Array.from({ length: times }, () => chance.next()).filter((each) => each < phoneShare).length
      return [[id, times - onPhone, onPhone, times * (2 + chance.below(9))]]
    })
    collection.insert({ id: date, visits })
  }

  const connections = store.collection<Connection>('connections')
  // People who take part in the demo's posts were last here some days ago. The others are the same in every season.
  const today = new Chance(24)
  for (const { id, habit } of habits.filter((one) => one.id > countRegulars() && today.next() < one.habit))
    connections.insert({ personId: id, at: minutesAgo(5 + today.below(280)), is_mobile: habit < 0.6 })

  const regions = organisation.levels.filter(({ index }) => index === 1).map(({ id }) => id)
  settings.setText('DASHBOARD_METRICS_LEVEL', regions)
  const followed = posts.tags.filter(({ admin, isEssential }) => admin && isEssential).map(({ id }) => id)
  settings.setText('SHARED_TAGS_REACHES', followed.join())
})
