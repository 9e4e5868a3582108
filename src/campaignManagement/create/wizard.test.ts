import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { decodeText } from '@/core/encoders'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Campaign } from '@/services/campaigns/records'
import { openWizard } from './wizard'

test('a campaign that a colleague has deleted is stored as a new one, if that is wanted', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const add = 'POST /dashboard/surveys/campaigns'
  const requests = answerRequests({ [add]: null, 'GET /dashboard/surveys/7/campaign': refuse(404) })
  const ask = vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancel')).mockResolvedValue()
  const survey = {
    type: 'survey',
    title: 'La cantine',
    text: 'Votre avis',
    questions: [{ title: 'Le menu ?' }],
    reward: 5,
  }
  const stored = { id: 7, status: 1, ...survey } as unknown as Campaign
  const wizard = openWizard(
    { workspaces: [], levels: [], levelConfigs: [], organizationalUnits: [] },
    [],
    stored,
    'survey',
  )
  wizard.campaign.title = 'Le déjeuner'
  expect([await wizard.save('draft'), wizard.isChanged()]).toEqual([false, true])
  expect([await wizard.save('draft'), ask.mock.calls.length]).toEqual([true, 2])
  const [sent, ...others] = requests.filter(({ name }) => name === add)
  const body = JSON.parse(decodeText(JSON.parse(sent.body as string).obfuscated_data))
  expect([body.title, body.id, others]).toEqual(['Le déjeuner', undefined, []])
})
