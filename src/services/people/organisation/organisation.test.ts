/*
 * Checks what the level requests put into their address and body, and how dimensions and numbers
 * of people are worded. The request tests set up the platform and register their answers before
 * the first call, then inspect the recorded requests.
 */
import { expect, it } from 'vitest'
import { decodeText } from '@/core/encoders'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import { Levels } from './levels'
import { getLevelName, nameUsers } from './names'

const asked = ({ name, url }: { name: string; url: URL }) => `${name}${url.search}`

it('asks for the levels of one dimension or of all', async () => {
  setUpPlatform()
  const requests = answerRequests({ 'GET /levels': [], 'GET /admin/levels/stats': [] })
  await Levels.getLevels()
  await Levels.getLevels(2)
  // The null name leaves no trace in the address, whereas `getLevels` turns its null index into
  // text.
  await Levels.getAdminLevelStats()
  expect(requests.map(asked)).toEqual([
    'GET /levels?index=null',
    'GET /levels?index=2',
    'GET /admin/levels/stats?noEmployees=false&noRules=false',
  ])
})

it('sends what a rule keeps by number as lists with gaps', async () => {
  setUpPlatform()
  const requests = answerRequests({ 'PUT /levels/5/rights': {} })
  const rights = { is_admin: false, is_half_readable: false, is_readable: true, is_writable: false }
  const levelsId = { 1: [{ id: 8, name: 'Nantes' }] }
  await Levels.putLevelRight({ id: 5, name: 'Ouest', levelsId, level_rights_update: { 3: rights } })
  // The body is JSON around an encoded text that is JSON itself, hence two parses. Key 1 gives one
  // leading null, key 3 gives three.
  const { object } = JSON.parse(decodeText(JSON.parse(requests[0].body as string).obfuscated_data))
  expect(object).toMatchObject({ levelsId: [null, levelsId[1]], level_rights_update: [null, null, null, rights] })
})

it('names a dimension that nobody has named', () => {
  const configs = [{ id: 1, index: 2, name: 'Magasin' }]
  // The text '2' finds the numeric index 2.
  expect([getLevelName(configs, '2'), getLevelName(configs, 3)]).toEqual(['Magasin', 'UI_LEVEL 3'])
})

it('writes how many people there are as the reader does', () => {
  document.documentElement.lang = 'fr'
  // French puts a no-break space between thousands, which `\s` matches and a typed space wouldn't.
  expect(nameUsers('20297')).toMatch(/^20\s297 /)
})
