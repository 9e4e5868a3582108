import { expect, test, vi } from 'vitest'
import { answerRequests } from '@/core/testing'
import { createAgenda } from './agenda'

const withoutWeekends = [1, 2, 3, 4, 5]

test.each([
  ['2026-01-15', [], 1, '2026-02-01'],
  ['2026-01-15', withoutWeekends, 1, '2026-02-02'], // a Sunday begins the month
  ['2026-02-15', withoutWeekends, 0, '2026-02-16'], // today is a Sunday
  ['2026-01-31', withoutWeekends, 0, '2026-01-30'], // nothing but a Saturday is left
])('on %s, with the weekdays %j, going on by %i months chooses %s', (today, days, step, chosen) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00`) })
  answerRequests({ 'GET /workspaces/7/posts/calendar': [] })
  const agenda = createAgenda(true)
  agenda.show([{ id: 7, name: 'Travaux', icon_color: '#111', calendar_displayed_days: days }])
  agenda.goToMonth(step)
  expect(agenda.date).toBe(chosen)
  vi.useRealTimers()
})
