/*
 * Drives the platform settings against a small in-memory server and checks what ends up stored,
 * what was sent and what the page would show. `keepSettings` answers the requests and remembers
 * writes, and `open` loads the offered groups afresh and hands back helpers for one opening. It
 * must be called first, since `open` already asks the server for levels, languages and stored
 * values. Saves run in the background, so a test waits with `settled` before it looks at the
 * server. The last test leaves `PlatformSettings` aside and saves the blocks directly.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Connection } from '@/core/sending/connection'
import { Broadcast } from '@/core/dispatcher'
import { decodeText } from '@/core/encoders'
import type { SettingEntry } from '@/core/settings/catalogue/records'
import { AppSettings } from '@/core/settings/settings'
import { answerRequests, refuse, type SentRequest } from '@/core/testing'
import { firstBlocks, lastBlocks, saveBlock } from './blocks'
import { createGroups, loadOffered } from './loadSettings'
import { PlatformSettings } from './platformSettings'

/**
 * Two layers are taken off: the body is JSON with one encoded member, and decoding that gives JSON
 * text again, which holds what was meant to be sent.
 */
const read = ({ body }: SentRequest) => JSON.parse(decodeText(JSON.parse(body as string).obfuscated_data))

/** A server that keeps what it is sent, and refuses what `refuses` says. */
function keepSettings(stored: Record<string, unknown> = {}, refuses = (_request: SentRequest) => false) {
  // Texts are kept apart from the switches in `stored`, because the server takes them at an
  // address of their own and lists them as `configsText` instead of `configs`.
  const texts: Record<string, unknown> = {}
  const languages = [{ code: 'fr', name: 'Français', enabled: true }]
  // The refusal is decided before `run`, so a refused request leaves `stored` and `texts` as they
  // were. `refuses` is asked anew for each request, which lets a test bring the server down and up
  // again halfway.
  const store = (run: (body: ReturnType<typeof read>) => void) => (request: SentRequest) => {
    if (refuses(request)) return refuse(500)
    run(read(request))
  }
  const requests = answerRequests({
    'GET /organizational/units': [{ id: 4, name: 'Siège' }],
    'GET /levels/configs': [{ id: 1, index: '2', name: 'Région' }],
    'GET /only/level/metrics': [],
    'GET /languages': () => languages,
    'GET /languages/with/configs': () => ({
      configs: Object.entries(stored).map(([name, value]) => ({ name, value })),
      configsText: Object.entries(texts).map(([name, value]) => ({ name, value })),
    }),
    'GET /text/config/DASHBOARD_METRICS_LEVEL': { value: '' },
    'GET /text/config/TRACK_HIDE_STATUS': { value: 'no list' },
    'GET /text/config/PALVOREN_METRICS_BY_OUS': { value: '[9]' },
    'POST /languages': store(() => {}),
    'POST /admin/configs': store(({ settings }) => {
      // A whole section arrives with each save, but entries with a type are passed over here: an
      // entry without one is a switch, and those are what `stored` is for.
      for (const { name, value, type } of settings) if (!type) stored[name] = value
    }),
    'POST /text/configs': store(({ config }) => (texts[config.name] = config.value)),
  })
  // Reads the list when called, so it counts what has been sent up to then, refused requests
  // included.
  const sentTo = (name: string) => requests.filter((request) => request.name === name).map(read)
  return { stored, texts, sentTo }
}

async function open(unit: { id: number; name: string } | null = null) {
  // Each call loads everything again, as a new visit to the page would. Without a unit the
  // settings of the whole platform are opened.
  const settings = await new PlatformSettings(createGroups(await loadOffered()), unit).open()
  const find = (name: string) =>
    settings.groups.flatMap((group) => group.settings).find((entry) => entry.name === name) as SettingEntry
  // Waits for either outcome. A refusal ends the wait just as a success does, so the tests still
  // have to check what was stored.
  const settled = (name: string) => vi.waitFor(() => expect(settings.getState(name)).toMatch(/saved|refused/))
  return { settings, find, settled }
}

beforeEach(setUpPlatform)

it('shows what is stored over the defaults, and what belongs to a switch while it is on', async () => {
  keepSettings({ HAS_SEARCH_BY_ID: 0, HAS_MISSIONS: false })
  const { settings, find, settled } = await open()
  // The stored 0 has to win over the default: it is read as the text "0", which counts as off. A
  // list comes out of its JSON text, "[9]" as [9], and a text that can't be parsed, such as "no
  // list", becomes an empty list.
  expect(settings.getValue(find('HAS_SEARCH_BY_ID'))).toBe(false)
  expect(settings.getValue(find('PALVOREN_METRICS_BY_OUS'))).toEqual([9])
  expect(settings.getValue(find('TRACK_HIDE_STATUS'))).toEqual([])
  // The level's index comes as the text "2" and has to become a number to serve as the value of a
  // choice.
  expect(find('MISSION_LEVEL_TEXT').choices).toEqual([{ label: 'Région', value: 2 }])

  expect(settings.isOffered(find('MISSION_LEVEL_TEXT'))).toBe(false)
  settings.choose(find('HAS_MISSIONS'), true)
  // Checked before the save has settled: what depends on a switch follows the choice at once, not
  // the server's answer.
  expect(settings.isOffered(find('MISSION_LEVEL_TEXT'))).toBe(true)
  await settled('HAS_MISSIONS')

  const unit = await open({ id: 4, name: 'Siège' })
  // With a unit open, an entry is offered if it allows entities, which is where these two differ.
  expect(unit.settings.isOffered(unit.find('HAS_CHANNELS'))).toBe(true)
  expect(unit.settings.isOffered(unit.find('HAS_QV'))).toBe(false)
})

it('sends every section with a switch, as colleagues have left it, and the last change last', async () => {
  const { stored, sentTo } = keepSettings({ HAS_LIKES: true })
  const { settings, find, settled } = await open()
  // Written straight into the server's record after the page has loaded. A save built from the
  // values loaded at opening would turn it on again.
  stored.HAS_LIKES = false // somebody else, meanwhile

  // Three choices without waiting in between, two of them for the same switch. The saves must keep
  // their order, or HAS_QV could end up on.
  settings.choose(find('HAS_QV'), true)
  settings.choose(find('HAS_BLOG'), true)
  settings.choose(find('HAS_QV'), false)
  await settled('HAS_QV')
  expect(stored).toMatchObject({ HAS_LIKES: false, HAS_BLOG: true, HAS_QV: false })
  expect(sentTo('POST /languages')).toHaveLength(3)

  const sections = sentTo('POST /admin/configs')
  // Each of the three choices saves all groups, one request per group.
  expect(sections).toHaveLength(3 * settings.groups.length)
  const sent = sections.flatMap((section) => section.settings as SettingEntry[])
  expect(sent.filter(({ disabled }) => disabled)).toEqual([])
  // A list is sent as JSON text even when another setting was changed, in the form in which the
  // server holds it.
  expect(sent.find(({ name }) => name === 'PALVOREN_METRICS_BY_OUS')?.value).toBe('[9]')
  // Nobody has written it: it would stay in the language of this administrator.
  expect(sent.some(({ name }) => name === 'FORBIDDEN_WORDS_FOR_EXTERNALS')).toBe(false)
})

it('takes a refused choice back, and keeps a refused text to be sent again', async () => {
  // The server looks at this variable at each request, so setting it to false further down brings
  // the server back without a new one.
  let isDown = true
  const { texts, sentTo } = keepSettings({}, () => isDown)
  const { settings, find, settled } = await open()
  const [words, status] = [find('FORBIDDEN_WORDS_FOR_EXTERNALS'), find('TRACK_HIDE_STATUS')]
  settings.choose(find('HAS_QV'), true)
  settings.choose(status, ['free'])
  settings.type(words, 'un')
  settings.type(words, 'un\ndeux')
  await settled(words.name)
  // One choice and two rounds of typing make two requests: the typing is gathered, and its latest
  // text is what counts.
  expect(sentTo('POST /text/configs')).toHaveLength(2)
  // A switch or list falls back to what was there before, as choosing again is one click. Typed
  // words would be lost that way, so they stay and count as unsaved.
  expect(settings.getValue(find('HAS_QV'))).toBeFalsy()
  expect(settings.getValue(status)).toEqual([])
  expect(settings.getValue(words)).toBe('un\ndeux')
  expect(settings.hasUnsaved(true)).toBe(true)

  // The page was left and comes back.
  const next = await open()
  // The unsent text passes from the first opening to the second, which has loaded nothing of it
  // from the server.
  next.settings.resume(settings.getUnsent(true))
  isDown = false
  await next.settings.saveText(words)
  await next.settings.choose(status, ['free'])
  await next.settled(status.name)
  expect(texts).toMatchObject({ [words.name]: 'un\ndeux', TRACK_HIDE_STATUS: '["free"]' })
  expect(next.settings.hasUnsaved()).toBe(false)
})

it('stores a choice made without a line once that is back, beside what colleagues have chosen by then', async () => {
  const { stored } = keepSettings({ HAS_LIKES: true })
  const { settings, find, settled } = await open()
  Connection.isCut = true
  settings.choose(find('HAS_QV'), true)
  // The choice is held back, not refused, so it stays visible while it waits.
  await vi.waitFor(() => expect(Connection.waiting).toBe(1))
  expect(settings.getValue(find('HAS_QV'))).toBe(true)
  stored.HAS_LIKES = false
  // The flag is cleared before the news goes out, so that whatever listens finds the line open.
  Connection.isCut = false
  Broadcast.dispatch('connection:back')
  await settled('HAS_QV')
  expect(stored).toMatchObject({ HAS_QV: true, HAS_LIKES: false })
})

it('goes on from what the server has made of a text', async () => {
  const { texts } = keepSettings()
  const { settings, find } = await open()
  const words = find('FORBIDDEN_WORDS_FOR_EXTERNALS')
  const save = vi.spyOn(AppSettings, 'saveTextConfig')
  // Stands in for a server that trims: it stores the shortened text and answers with it.
  save.mockImplementation(async ({ name, value }) => ({ name, value: (texts[name] = String(value).trim()) }))
  // The second round matters: typing has to go on from the trimmed "un", and its own answer has to
  // replace "deux " in turn.
  for (const text of ['un ', 'deux ']) {
    settings.type(words, text)
    await settings.saveText(words)
    expect(settings.getValue(words)).toBe(text.trim())
  }
  // Later tests in this file need the real method back.
  save.mockRestore()
})

it('stores the settings with a button of their own in their form', async () => {
  // A block may cover several settings and is looked up by the first of its names.
  const find = (name: string) => [...firstBlocks, ...lastBlocks].find(({ names }) => names[0] === name)!
  const day = { name: 'Monday', enabled: true, openingStartDate: '09:00', openingEndDate: '17:30' }
  // `texts` are the stored texts in the order of the block's names, `change` is what is altered in
  // the form, and `sent` is what must reach the server, in the same order. Empty and broken texts
  // have to give a usable form: "{no" is saved as a record with empty members.
  const cases = [
    { name: 'PASSWORD_LIMIT', texts: [''], change: {}, sent: [0] },
    { name: 'RGPD_FORM', texts: ['{no'], change: {}, sent: ['{"name":"","address":"","email":"","link":""}'] },
    {
      name: 'SUGGEST_CAMPAIGNS_POINTS',
      texts: ['{"product":1,"survey":2}'],
      change: { survey: '15' },
      sent: ['{"product":1,"survey":"15"}'],
    },
    { name: 'NOTIFICATIONS_SCHEDULING', texts: ['', ''], change: {}, sent: ['""', '""'] },
    {
      name: 'NOTIFICATIONS_SCHEDULING',
      texts: ['true', JSON.stringify([day])],
      change: { isLimited: false },
      sent: ['false', '""'],
    },
  ]
  for (const { name, texts, change, sent } of cases) {
    // A new server for each case, so that the requests counted are those of this case alone.
    const { sentTo } = keepSettings()
    const block = find(name)
    await saveBlock(block, { ...block.read(texts), ...change })
    expect(sentTo('POST /text/configs').map(({ config }) => config.value)).toEqual(sent)
  }
  const windows = find('NOTIFICATIONS_SCHEDULING')
  // One stored day is read and written back as a whole week of seven, with the stored Monday
  // unchanged in first place.
  const [, days] = windows.write(windows.read(['true', JSON.stringify([day])]))
  expect(JSON.parse(days as string)).toHaveLength(7)
  expect(JSON.parse(days as string)[0]).toEqual(day)
})
