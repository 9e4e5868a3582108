/*
 * Measures the managers' area: how long a list of 500 campaigns takes to open beside a bare page,
 * and what a key costs in a survey of 60 questions. Both sets of data go straight into the running
 * server's records before the window opens, so its pages find them from the first request.
 */
import type { RunningServer } from '../../server/app'
import { amount, measureKeys, type Tell } from './measures'
import { compareOpenings } from './openings'
import { follow, openWindow } from './pages'
import type { Bench } from './server'

const list = {
  button: '.tile',
  label: 'Quorvel Market',
  panel: 'ul.gradual',
  entry: '.campaign',
  waiting: '.placeholder',
}

/** The demo's running campaigns once more, until there are 500. */
function addCampaigns({ campaigns: { all } }: RunningServer) {
  const known = all.filter(({ type, status }) => type === 'product' && status === 2)
  for (let index = known.length; index < amount(500); index++) {
    // Goes round the known campaigns: with 12 of them, index 12 copies the first again and ends
    // its title with 13. The id is left out, so that a copy doesn't carry that of its model.
    const { id: _id, ...campaign } = known[index % known.length]
    all.insert({ ...campaign, title: `${campaign.title} ${index + 1}` })
  }
}

/** Every third question depends on the answer to the one before. */
function addLongSurvey({ campaigns: { all } }: RunningServer) {
  const { id: _id, ...survey } = all.find(
    ({ type, status, is_event }) => type === 'survey' && status === 1 && !is_event,
  )!
  // Index 2 is the third question: it points to index 1 and to answer 0, so it depends on "Oui" in
  // question 2. The question before a conditional one has an index of 1, 4, 7 and so on, and is
  // therefore a radio with answers to choose from.
  const questions = Array.from({ length: 60 }, (_, index) => ({
    title: `Question ${index + 1}`,
    type: { type: index % 3 === 2 ? ('text' as const) : ('radio' as const), label: '' },
    answers: ['Oui', 'Non', 'Peut-être'].map((title) => ({ title })),
    ...(index % 3 === 2 && { conditional: true, conditionQuestionIndex: index - 1, conditionValueIndex: 0 }),
  }))
  return all.insert({ ...survey, title: 'Soixante questions', questions }).id
}

/** The managers' list of campaigns, and the form of a long survey. */
export async function benchCampaignManagement({ browser, server, setBarePage }: Bench, tell: Tell) {
  addCampaigns(server)
  const surveyId = addLongSurvey(server)
  const page = await openWindow(browser, server, 'manager')
  const { client, bare } = await compareOpenings(page, `${server.url}/dashboard/campaigns/home`, list, setBarePage)
  tell('A list of 500 campaigns opens', client, bare, ' ms')

  // Counts the computing time of the thread, not the time on the clock.
  const measured = await follow(page, 'threadTicks')
  await page.goto(`${server.url}/dashboard/campaigns/create?type=survey&id=${surveyId}`)
  await page.getByRole('button', { name: 'Contenu spécifique' }).click()
  await page.getByLabel('Question n°31 *').focus()
  tell('A key in a survey of 60 questions', await measureKeys(measured), undefined, ' ms')
  await page.context().close()
}
