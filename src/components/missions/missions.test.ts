import { expect, test } from 'vitest'
import { judgeRealization } from '@/components/missions/mission/verdicts'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Mission, MissionRealization } from '@/services/missions/records'
import { Missions } from './missions'

const verdicts = 'POST /dashboard/missions/campaigns/histories/tos/improves/ors/validates'
const row = (status: string) => ({ missionId: 1, levelId: 2, title: 'Vitrine', name: 'Nantes', status })

test('the inbox shows the filter chosen last, and the verdict on a realization that one has left', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [], missions_manager_levels_ids: [2] } as unknown as UserRecord
  let arrive = (_rows: object[]) => {}
  const answers: Record<string, unknown> = {
    'GET /dashboard/mission/dr/realizations': new Promise((resolve) => (arrive = resolve)),
    'GET /dashboard/mission/full/realization/1': {},
    [verdicts]: { status: 'VALIDATED' },
  }
  answerRequests(answers)
  const slow = Missions.getMissionsFromServer('VALIDATED')
  answers['GET /dashboard/mission/dr/realizations'] = [row('WAITING_FOR_REVIEW')]
  expect(await Missions.getMissionsFromServer('WAITING_FOR_REVIEW')).toBe(true)
  arrive([])
  expect(await slow).toBe(false)
  expect(Missions.realizations).toHaveLength(1)

  const mission = { id: 1, title: 'Vitrine', submit_level: { id: 2, name: 'Nantes' } } as Mission
  await judgeRealization(mission, 'VALIDATED')
  expect(Missions.realizations).toEqual<MissionRealization[]>([row('VALIDATED') as MissionRealization])
})
