import type { Collection, Store } from '../store'
import type { Person } from './people'

/** A shared address with its preview. */
export interface Link {
  id: number
  url: string
  type: string
  provider: string
  code: string
  title: string
  description: string
  picture_url: string
  pictures_url: string[]
  clicks?: number
  /** Who has shared it. Links of the demo's own pages have nobody. */
  personId?: number
}

type ReadRule = (linkId: number, person: Person) => boolean

/** Links stand in posts, comments, messages and campaigns, and are for the readers of these. */
export class Links {
  private readonly readRules: ReadRule[] = []

  constructor(private readonly store: Store) {}

  get all() {
    return this.store.collection<Link>('links')
  }

  /** Each kind of record that carries links says who can read one of its records. */
  allow<Record extends { id: number; linkId?: number | null }>(
    records: Collection<Record>,
    mayRead: (record: Record, person: Person) => boolean,
  ) {
    const recordsWith = records.groupedBy(({ linkId }) => linkId)
    this.readRules.push((id, person) => recordsWith(id).some((record) => mayRead(record, person)))
  }

  mayRead({ id, personId }: Link, person: Person) {
    return personId === person.id || this.readRules.some((rule) => rule(id, person))
  }

  record(id: number | null | undefined) {
    const link = this.all.get(id)
    if (!link) return null
    const { personId: _, ...fields } = link
    return fields
  }

  /**
   * Returns the id of a link in a form. `kept` belongs to the record already. The link of another person's record is
   * copied if one can read it.
   */
  take(sent: { id?: number | null } | null | undefined, person: Person, kept?: number | null): number | null {
    const link = this.all.get(sent?.id)
    if (!link || link.id === kept || link.personId === person.id) return link?.id ?? null
    return this.mayRead(link, person) ? this.all.insert({ ...link, id: undefined, personId: person.id }).id : null
  }
}
