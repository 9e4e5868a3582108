/*
 * Exercises grouping, searching, the row that Enter chooses and the notices of a picker, without
 * drawing one. The helper `start` holds the query and types into it, while fake timers and
 * promises settled by hand decide when an answer arrives. The assertions then read the computed
 * values that follow from it.
 */
import { effectScope, nextTick, ref } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { getKey, getText, groupOptions, useOptions, type OptionSource } from './pickerOptions'

describe('groupOptions', () => {
  it('sorts groups by name, keeps the options in their order and counts through all of them', () => {
    const options = ['b2', 'a1', 'b1', 'a2']
    // The first letter is the group, so b2, a1, b1, a2 become a: a1, a2 and b: b2, b1; positions
    // are counted after the groups are sorted.
    const groups = groupOptions(options, (option) => option[0])
    expect(groups.map(({ name, entries }) => [name, ...entries.map(({ option }) => option)])).toEqual([
      ['a', 'a1', 'a2'],
      ['b', 'b2', 'b1'],
    ])
    expect(groups.flatMap(({ entries }) => entries.map(({ position }) => position))).toEqual([0, 1, 2, 3])
  })
})

describe('useOptions', () => {
  beforeEach(() => void vi.useFakeTimers())

  const start = (source: Partial<OptionSource<string>>) => {
    const query = ref('')
    const offered = effectScope().run(() => useOptions<string>(query, { textOf: getText, ...source }))!
    const type = async (text: string) => {
      query.value = text
      // The watcher on the wanted text runs in this tick and starts the asking, so the clock may
      // only move on afterwards.
      await nextTick()
      await vi.advanceTimersByTimeAsync(300)
    }
    return { type, offered }
  }

  it('finds texts without regard to accents and capitals, and offers a new one only where none is the same', async () => {
    const { type, offered } = start({ options: ['Évry', 'Lyon'], create: (text) => text })
    await type('evr')
    // No option equals "evr", so the typed text follows the match as an entry of its own; "EVRY"
    // equals "Évry" once simplified and adds none.
    expect(offered.ordered.value).toEqual(['Évry', 'evr'])
    await type('EVRY')
    expect(offered.ordered.value).toEqual(['Évry'])
  })

  it('asks the server from two characters on and drops an answer that a newer text has overtaken', async () => {
    // Keeps the resolver of each search by its text, so that answers can arrive in another order
    // than the questions.
    const answers: Record<string, (found: string[]) => void> = {}
    const search = vi.fn((text: string) => new Promise<string[]>((resolve) => (answers[text] = resolve)))
    const { type, offered } = start({ search })
    await type('m')
    expect(search).not.toHaveBeenCalled()
    await type('ma')
    await type('mar')
    answers.mar(['Marc'])
    await vi.advanceTimersByTimeAsync(0)
    // The wanted text is "mar" by now, so this late answer is dropped; Emma would appear in the
    // list if it were kept.
    answers.ma(['Emma', 'Marc'])
    await vi.advanceTimersByTimeAsync(0)
    expect(offered.ordered.value).toEqual(['Marc'])
  })

  it('leads Enter only to what fits the typed text, also while the answer is on its way', async () => {
    const local = start({ options: ['Travaux et incidents', 'Boîte à idées', 'Idéal', 'Vie de l’entreprise'] })
    // Without a best row the index is -1, which reads as undefined here.
    const getBest = ({ offered }: typeof local) => offered.ordered.value[offered.best.value]
    const bests = {
      Idé: 'Idéal',
      idée: 'Boîte à idées',
      "l'entr": 'Vie de l’entreprise',
      cid: undefined,
      '': undefined,
    }
    for (const [text, best] of Object.entries(bests)) {
      await local.type(text)
      expect(getBest(local), text).toBe(best)
    }

    const names = start({
      options: ['Julie-Anne Abel', 'Juliette Cousin', 'Julie Fontaine', 'Alain Le Gallec', 'Anne Le Gall'],
    })
    await names.type('julie')
    expect(getBest(names)).toBe('Julie Fontaine')
    await names.type('le gall a')
    expect(getBest(names)).toBe('Anne Le Gall')
    // The typed address also stands within the first option, yet Enter has to take the typed text
    // itself, which `create` offers as a new entry.
    const addresses = start({ options: ['jean.martin@a.test', 'jean@a.test.fr'], create: (text) => text })
    await addresses.type('martin@a.test')
    expect(getBest(addresses)).toBe('martin@a.test')
    await addresses.type('jean')
    expect(getBest(addresses)).toBe('jean.martin@a.test')

    let answer = (_found: string[]) => {}
    const remote = start({ search: () => new Promise((resolve) => (answer = resolve)) })
    await remote.type('ma')
    answer(['Marc', 'Marie'])
    // Moving the clock by nothing still lets the handlers of the settled promise run.
    await vi.advanceTimersByTimeAsync(0)
    expect(getBest(remote)).toBe('Marc')
    await remote.type('mari') // who knows how many of them there are
    // Marc and Marie are still listed from the previous answer, but no row is best while a newer
    // one is awaited.
    expect(getBest(remote)).toBeUndefined()
    answer(['Marie'])
    await vi.advanceTimersByTimeAsync(0)
    expect(getBest(remote)).toBe('Marie')
    await remote.type('lu')
    expect(getBest(remote)).toBeUndefined()
    answer(['l.roy@orival.test'])
    await vi.advanceTimersByTimeAsync(0)
    // An answer from the server lowers the rate a row needs from 1 to 0, so this address can win
    // although "lu" isn't in it.
    expect(getBest(remote)).toBe('l.roy@orival.test')
  })

  it('says that a search has failed, and recovers with the next text', async () => {
    // The rejection is kept as an answer without options, which gives the failed state until the
    // answer for "luc" replaces it.
    const search = vi.fn().mockRejectedValueOnce({ status: 500 }).mockResolvedValueOnce(['Lucie'])
    const { type, offered } = start({ search })
    await type('lu')
    expect(offered.notice.value).toBe('UI_LOAD_FAILED')
    await type('luc')
    expect([offered.notice.value, offered.ordered.value]).toEqual(['', ['Lucie']])
  })
})

it('knows the same record by a number and by a text', () => {
  // Both ids become the text "7"; the name would count only if there were neither id nor value.
  expect(getKey({ id: 7, name: 'x' })).toBe(getKey({ id: '7', name: 'renamed' }))
})
