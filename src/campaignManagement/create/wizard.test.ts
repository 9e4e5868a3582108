/*
 * Tests the wizard against a server that is played by answerRequests, mostly for what happens when
 * colleagues change, schedule or delete something while the form is open. Most tests open a form,
 * change it, save it as a draft, and then look at the result, the requests that went out and what
 * the form holds afterwards. The last one sends nothing: it compares the marks of required fields
 * with the problems that findProblems reports.
 */
import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { decodeText } from '@/core/encoders'
import { answerRequests, refuse } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Campaign } from '@/services/campaigns/records'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { findProblems } from '@/services/campaignManagement/create/problems'
import { getShown, isRequired } from '@/components/ui/form/faults'
import type { FormField } from '@/components/ui/form/fields'
import { getRefused } from '@/components/ui/form/refused'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { steps } from './steps'
import { openWizard } from './wizard'

/**
 * Stored with status 1 and complete enough to pass the wizard's own check, so that a save gets as
 * far as the server.
 */
const survey = {
  id: 7,
  status: 1,
  type: 'survey',
  title: 'La cantine',
  text: 'Votre avis',
  questions: [{ title: 'Le menu ?' }],
  reward: 5,
} as unknown as Campaign

function openSurvey() {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  return openWizard({ workspaces: [], levels: [], levelConfigs: [], organizationalUnits: [] }, [], survey, 'survey')
}

test('a campaign that a colleague has deleted is stored as a new one, if that is wanted', async () => {
  const add = 'POST /dashboard/surveys/campaigns'
  const requests = answerRequests({ [add]: null, 'GET /dashboard/surveys/7/campaign': refuse(404) })
  // The first question is answered with cancel and later ones with yes, so the same form is saved
  // twice with different outcomes.
  const ask = vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancel')).mockResolvedValue()
  const wizard = openSurvey()
  wizard.campaign.title = 'Le déjeuner'
  // The order matters: isChanged is read after the refused save, to prove that the changes are
  // still in the form.
  expect([await wizard.save('draft'), wizard.isChanged()]).toEqual([false, true])
  expect([await wizard.save('draft'), ask.mock.calls.length]).toEqual([true, 2])
  const [sent, ...others] = requests.filter(({ name }) => name === add)
  // The campaign is JSON inside an encoded field of the JSON body, hence the two rounds of
  // parsing.
  const body = JSON.parse(decodeText(JSON.parse(sent.body as string).obfuscated_data))
  // No id means that it is added as a new campaign, and the empty rest that two attempts to save
  // led to a single POST.
  expect([body.title, body.id, others]).toEqual(['Le déjeuner', undefined, []])
})

test.each([
  ['launched', { status: 2 }],
  ['scheduled', { startDate: '2099-03-02 08:00:00' }],
])('a draft that a colleague has %s isn’t put aside unseen', async (_, change) => {
  const load = 'GET /dashboard/surveys/7/campaign'
  const requests = answerRequests({ [load]: { ...survey, ...change } })
  // The spy is shared by both cases, so calls from the first are cleared before the second counts
  // its own.
  const told = vi.spyOn(Alert, 'showToast').mockClear()
  const wizard = openSurvey()
  Translate.texts = { UI_CHANGED_MEANWHILE: 'Cela a changé' }
  wizard.campaign.title = 'Le déjeuner'
  expect(await wizard.save('draft')).toBe(false)
  // Only the load went out: the save stops after comparing the stored state, before anything is
  // written.
  expect(requests.map(({ name }) => name)).toEqual([load])
  expect(told.mock.calls).toMatchObject([[{ text: 'Cela a changé' }]])
  // The form takes over the colleague's status or date but keeps this person's title.
  expect(wizard.campaign).toMatchObject({ ...change, title: 'Le déjeuner' })
})

test('a group that was deleted while the form was open is told by name before anything is sent', async () => {
  const [shops, offices] = [8, 9].map((id) => ({ id, name: `Groupe > ${id}` })) as OrganizationalUnit[]
  // The units that are offered by now lack group 8, which the form still has. The PUT has an
  // answer too, so that sending it by mistake would show up in the last expectation.
  const requests = answerRequests({
    'GET /dashboard/surveys/7/campaign': { ...survey, target: 5, user_organizational_units_target_selected: [8] },
    'PUT /dashboard/surveys/campaigns/7': null,
    'GET /organizational/units': [offices],
  })
  const stored = { ...survey, target: 5, user_organizational_units_target_selected: [8] } as Campaign
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  Translate.texts = { UI_NO_LONGER_OFFERED_X: 'Supprimé : {{ names }}' }
  const offered = { workspaces: [], levels: [], levelConfigs: [], organizationalUnits: [shops, offices] }
  // Both ways of saving are covered: a stored campaign is checked after it is joined with the
  // server's state, a new one just before it is added.
  for (const campaign of [stored, null]) {
    const wizard = openWizard(offered, [], campaign, 'survey')
    // A new form holds whole groups where the stored record has ids, and the undefined id keeps it
    // from being loaded as number 7.
    if (!campaign)
      Object.assign(wizard.campaign, {
        ...survey,
        id: undefined,
        target: '5',
        user_organizational_units_target: [shops],
      })
    expect(await wizard.save('draft')).toBe(false)
    expect(getRefused(wizard.campaign).user_organizational_units_target).toBe('Supprimé : Groupe > 8')
  }
  expect(requests.filter(({ name }) => !name.startsWith('GET'))).toEqual([])
})

test('whoever launches a draft that a colleague has scheduled since keeps the dates that they have chosen', async () => {
  const colleague = { ...survey, startDate: '2099-03-02 08:00:00', endDate: '2099-03-09 08:00:00' }
  answerRequests({ 'GET /dashboard/surveys/7/campaign': colleague })
  const wizard = openSurvey()
  const own = { startDate: '2099-05-04 08:00:00', endDate: '2099-05-11 08:00:00' }
  Object.assign(wizard.campaign, own)
  expect(await wizard.save('draft')).toBe(false)
  expect(wizard.campaign).toMatchObject(own)
  // The colleague's dates become the form's starting point, so the person's own dates still count
  // as a change and aren't lost.
  expect(wizard.isChanged()).toBe(true)
})

test.each<[CampaignModel['type'], Partial<CampaignModel>]>([
  ['survey', { target: '3', hasSchedule: true }],
  ['social', { target: '4', levels_target_index: '1' }],
  ['social', { target: '4' }],
  ['product', { target: '5', hasOpportunity: true, email_opportunity: true }],
  ['recruiting', { hasDistinguishReward: true }],
  ['mission', { target: '4', levelsInTextarea: true, hasSchedule: true, autoValidationAfterExpiredDate: true }],
])('all that a campaign of the kind %s with %j still needs has its mark', (type, more) => {
  setUpPlatform()
  User.user = { id: 1, roles: ['ROLE_ADMIN'] } as unknown as UserRecord
  const offered = { workspaces: [], levels: [], levelConfigs: [], organizationalUnits: [] }
  const wizard = openWizard(offered, [], null, type)
  // Assigned directly, so no onChange handler runs and each case has exactly the fields given in
  // the table.
  Object.assign(wizard.campaign, more)
  const { campaign } = wizard
  // Goes down through groups, but only through what is shown: a required field inside a hidden
  // group doesn't count as marked.
  const getMarked = (fields: FormField[]): string[] =>
    getShown(fields, campaign).flatMap((field) => [
      ...(isRequired(field, campaign) ? [field.name || field.label] : []),
      ...getMarked(field.fields ?? []),
    ])
  const marked = steps.flatMap(({ getFields }) => getMarked(getFields(wizard)))
  // Each entry of a list has marks of its own.
  const lists = ['questions', 'steps', 'form']
  const needed = findProblems(campaign).map(({ field }) => field)
  // Checked in one direction only: a needed field without a mark fails, while a mark without a
  // problem is accepted.
  expect(needed.filter((field) => ![...marked, ...lists].includes(field))).toEqual([])
  // Without any problem the expectation above would hold for nothing, so each case must have at
  // least one.
  expect(needed).not.toEqual([])
})
