import type { Server } from '../server'
import type { Person } from './people'
import type { StoredWidget } from './widgets'

type Color = 'transparent' | 'grey' | 'tomato'
type Needed = 'missions' | 'posts' | 'store' | 'now'

const kinds: Record<string, 'missions' | 'realizations' | 'essentials'> = {
  openMissions: 'missions',
  openRealizations: 'realizations',
  openEssentials: 'essentials',
}

/** The dots on a custom navigation bar: red for new tasks, grey for tasks that the person has seen but not done. */
export class BarDots {
  constructor(private readonly server: Pick<Server, Needed>) {}

  private get seen() {
    return this.server.store.collection<{ id: string; at: string }>('seen_badges')
  }
  /** Stores that the person has seen the tasks behind a button. `reset` marks them as new again. */
  clean(person: Person, route: string, reset = false) {
    const id = `${person.id}/${route}`
    if (reset) this.seen.remove(id)
    else this.seen.insert({ id, at: this.server.now() })
  }

  private colorOf(person: Person, route: string): Color {
    const dates = this.datesOf(person, route)
    if (!dates.length) return 'transparent'
    const seenAt = this.seen.get(`${person.id}/${route}`)?.at ?? ''
    return dates.some((date) => date > seenAt) ? 'tomato' : 'grey'
  }

  /** The dates of all tasks that the person still has to do. */
  private datesOf(person: Person, route: string): string[] {
    const { missions, posts } = this.server
    if (route === 'openRealizations')
      return missions.realizations
        .filter(({ levelId }) => missions.reviews(person, levelId))
        .flatMap(({ history }) => history.slice(-1))
        .flatMap(({ status, created_at }) => (status === 'WAITING_FOR_REVIEW' ? created_at : []))
    if (route === 'openEssentials') {
      const essential = posts.tagsFor(person).flatMap((tag) => (tag.isEssential ? tag.id : []))
      const isEssential = ({ tagIds }: { tagIds: number[] }) => tagIds.some((id) => essential.includes(id))
      return posts
        .unreadPosts(person)
        .filter(isEssential)
        .map(({ created_at }) => created_at)
    }
    const level = missions.levelOf(person)
    if (!level) return []
    return missions.all
      .filter((mission) => missions.isStarted(mission) && missions.isFor(mission, level.id))
      .filter((mission) => [null, 'TO_BE_IMPROVED'].includes(missions.statusOf(mission, level.id)))
      .map((mission) => missions.realizationOf(mission.id, level.id).history.at(-1)?.created_at ?? mission.created_at)
  }

  /** The colour of a button, or the colours of all buttons in a menu. */
  extraDataOf(widget: StoredWidget, person: Person) {
    const read = (fields: { key: string; value?: unknown }[], key: string) =>
      String(fields.find((field) => field.key === key)?.value)
    if (widget.type === 'button') {
      const action = read(widget.fields, 'action')
      return kinds[action] ? { color: this.colorOf(person, action) } : null
    }
    if (widget.type !== 'dropdown') return null
    const rows = widget.fields.find(({ key }) => key === 'children')?.value
    const actions = (Array.isArray(rows) ? rows : [])
      .filter((row) => read(row, 'repeaterType') === 'button')
      .map((row) => read(row, 'repeater-button-action'))
      .filter((action) => kinds[action])
    return Object.fromEntries(actions.map((action) => [kinds[action], { color: this.colorOf(person, action) }]))
  }
}
