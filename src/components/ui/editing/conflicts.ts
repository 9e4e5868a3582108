import { Panel } from '@/core/modal/panel'

export type Side = 'own' | 'theirs'
/** A field that two people have changed, with the text of both. */
interface Conflict extends Record<Side, string> {
  label: string
}

/** Shows both versions of each field, one field after the other. Resolves with what was chosen. */
class ConflictsService extends Panel<Side[]> {
  conflicts: Conflict[] = []
  chosen: Side[] = []

  createPanel(conflicts: Conflict[]) {
    Object.assign(this, { conflicts, chosen: [] })
    return this.ask()
  }

  choose(side: Side) {
    this.chosen.push(side)
    if (this.chosen.length === this.conflicts.length) this.send(this.chosen)
  }
}

export const Conflicts = new ConflictsService('edit_conflicts')
