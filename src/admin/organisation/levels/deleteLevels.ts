/*
 * Takes the ticked levels of a list through the questions and then the deletion. What was ticked
 * is captured at the start, and the questions, the request and the check against the present state
 * all work on that capture.
 */
import { toRemovalQuestion } from '@/components/ui/list/editing'
import type { List } from '@/components/ui/list/list'
import { isConfirmed, tell } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import { see } from '@/services/decisions'
import { Levels } from '@/services/people/organisation/levels'
import type { LevelStatsRow } from '@/services/people/organisation/records'
import { toLevelsState } from '@/services/people/organisation/comparedState'

/** Deletes the ticked levels; those that somebody has, or a rule uses, after a second question. */
export async function deleteLevels(list: List<LevelStatsRow>) {
  // A copy, so that ticking in the list while a question is open doesn't change what is deleted.
  const levels = [...list.selected]
  if (!levels.length) return tell('ADMIN_LEVELS_NO_SELECT')
  const ids = levels.map(({ id }) => id)
  const load = async () => {
    const rows = await list.loadNow()
    // Keeps the order of the ticked levels and leaves out those that are gone, so both states can
    // be compared.
    return ids.flatMap((id) => rows.find((row) => row.id === id) ?? [])
  }
  const seen = see(levels, toLevelsState, { load })
  const isOne = levels.length === 1
  const subject = isOne ? levels[0].name : null
  const confirm = (text: string) =>
    isConfirmed(toRemovalQuestion({ title: 'DELETE_CONFIRM', subject, text, button: 'UI_CONFIRM' }))
  const count = t('UI_SELECTED_COUNT', { count: levels.length })
  if (!(await confirm(isOne ? 'DELETE_CONFIRM_LEVEL' : `${t('DELETE_CONFIRM_LEVELS')} ${count}.`))) return
  // Counts may be texts or missing: "2" counts as used, while "0" and undefined don't.
  const isUsed = levels.some(({ usersCount, rulesCount }) => Number(usersCount) > 0 || Number(rulesCount) > 0)
  if (isUsed && !(await confirm(isOne ? 'ADMIN_LEVEL_NOT_EMPTY' : 'ADMIN_LEVELS_NOT_EMPTY'))) return
  await act(list, 'removal', {
    seen,
    send: (state) => Levels.deleteLevels(levels, state),
    settle: () => void list.load(),
    refused: () => list.load(),
    done: isOne ? 'ADMIN_LEVEL_DELETED' : 'ADMIN_LEVELS_DELETED',
    failed: 'POST_REPORT_FAIL',
  })
}
