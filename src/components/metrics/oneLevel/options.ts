/*
 * Turns the reader's roles into the options for a level's figures, and writes days as text such as
 * 2024-03-31.
 */
import { toMoment } from '@/core/moments'
import { User } from '@/core/user/user'

/** What the reader may see of a level. */
export const getSeriesOptions = (tagIds: string | null) => ({
  tagIds,
  hidesBusinessDays: User.hasRole('METRICS_HIDE_BDR'),
  hidesSaturdays: User.hasRole('METRICS_HIDE_BDR_MS'),
  hasStrictReach: User.hasRole('HAS_STACKED_VIEW'),
})

const toDay = (moment: ReturnType<typeof toMoment>) => moment.format('YYYY-MM-DD')
export const getToday = () => toDay(toMoment())
/**
 * Thirty days rather than a calendar month: 31 March gives 1 March.
 */
export const getMonthAgo = () => toDay(toMoment().subtract(30, 'day'))
