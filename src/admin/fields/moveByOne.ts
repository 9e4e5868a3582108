import { keepArrow } from '@/components/ui/controls/keepArrow'
import { act } from '@/services/actions'
import { byPosition } from '@/services/byPosition'
import { inTurn } from '@/services/choices'

interface Positioned {
  id?: number
  position?: number | null
}

const latest = new WeakMap<object, object>()

/**
 * Some lists the server puts in order itself: it moves an entry by one place, "up" towards the end. Each press counts and
 * shows at once. After the last one, `load` brings the list as it is by then.
 */
export async function moveByOne<Item extends Positioned>(
  item: Item,
  way: 'up' | 'down',
  { list, siblings, send, load }: { list: object; siblings: Item[]; send: () => Promise<unknown>; load: () => unknown },
) {
  const press = {}
  latest.set(list, press)
  const sorted = siblings.toSorted(byPosition)
  const index = sorted.findIndex(({ id }) => id === item.id)
  const next = index < 0 ? undefined : sorted[index + (way === 'up' ? 1 : -1)]
  if (next) void keepArrow(() => ([item.position, next.position] = [next.position, item.position]))
  await inTurn(list, () => act(press, 'move', { send }))
  if (latest.get(list) === press) load()
}
