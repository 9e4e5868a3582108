import type { State } from '@/core/router/states'

/** Menus show them before and after the area has loaded. */
export const data = {
  hints: {
    'auth.dashboard.campaigns.home': 'UI_SURVEYS_QUIZZES_SHARES_CANDIDATES',
    'auth.dashboard.activities.home': 'UI_WHAT_PARTICIPANTS_SENT',
    'auth.dashboard.missions.home': 'UI_TASKS_CARRY_OUT_STORES',
  },
}

export const states: State[] = [
  { name: 'auth.dashboard.**', url: '/dashboard', data, lazyStates: () => import('./states') },
]
