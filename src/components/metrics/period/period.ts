/*
 * Offers the periods of 7, 30 and 90 days with their translated names, and the one that is chosen
 * at first, which is that of 30 days.
 */
import { t } from '@/core/translations/translate'
import type { MetricsPeriod, PeriodQuery } from '@/services/metrics/records'

/** What each page of figures begins with. */
export const firstPeriod: PeriodQuery = { period: 'last_month' }

const days = (daysNumber: number) => t('X_DAYS', { daysNumber })

/**
 * Callers can pass another value for the 90 days; its name stays the same.
 */
export const getFixedPeriods = (
  threeMonths: MetricsPeriod = 'last_three_monthes',
): { name: string; value: MetricsPeriod }[] => [
  { name: days(7), value: 'last_week' },
  { name: days(30), value: 'last_month' },
  { name: days(90), value: threeMonths },
]
