/*
 * Follows a chosen record that lacks the detail telling it from a namesake: the search supplies
 * the jobs, and the label then gains one in brackets.
 */
import { effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { User } from '@/core/user/user'
import { getKey, getText } from './pickerOptions'
import { useNamesakes } from './pickerNamesakes'

interface Person {
  id: number
  name: string
  job?: string
}

test('somebody whom a draft brings back is told from others of that name', async () => {
  vi.spyOn(User, 'isInternal').mockReturnValue(true)
  const marie = { id: 1, name: 'Marie Martin' }
  const search = vi.fn(async (): Promise<Person[]> => [
    { ...marie, job: 'Caissière' },
    { ...marie, id: 2, job: 'Comptable' },
  ])
  const chosen = ref<Person[]>([])
  const props = { textOf: getText, keyOf: getKey, search, looksUpChosen: true }
  // The watchers of `useNamesakes` need an owner outside a component; stopping the scope at the
  // end stops them too.
  const scope = effectScope()
  const nameOf = scope.run(() => useNamesakes<Person>(props, ref([]), chosen))!
  chosen.value = [marie]
  await vi.waitFor(() => expect(nameOf(marie)).toBe('Marie Martin (Caissière)'))
  chosen.value = [marie, { ...marie, id: 2 }]
  expect(search).toHaveBeenCalledOnce()
  scope.stop()
})
