/*
 * Keeps widgets with their audiences, decides which of them a person sees, and counts clicks.
 * `save` derives the audience from the settings of a widget, and `listFor` later compares it with
 * the person's groups, after `list` has chosen and sorted the widgets of a place. The styling of a
 * place is stored apart from its widgets. Clicks are kept one by one and summed when somebody
 * asks, by the clock that the constructor receives.
 */
import type { PickedItem } from '../../src/services/widgets/settings/records'
import { isTargeted } from '../../src/services/widgets/targeting'
import type { Entity, New, Store } from '../store'
import type * as Wire from '../wire'
import type { Organisation } from './organisation'
import type { Person } from './people'

type WidgetPage = 'homepage' | 'navbar'
type KeyValue = { key: string; value?: unknown }
type Unit = { id: number; name: string }

export interface StoredWidget extends Entity {
  id: number
  page: WidgetPage
  position: number
  /**
   * Ascending within a page and position; equal numbers fall back to the id.
   */
  order: number
  type: string
  name?: string
  fields: KeyValue[]
  styling: KeyValue[]
  /**
   * Empty means everybody, so a group that has gone must not simply be removed from here.
   */
  organizational_units: Unit[]
  excluded_organizational_units: Unit[]
}

interface Click {
  id: number
  widgetId: number
  personId: number
  /** Milliseconds since 1970. */
  at: number
}

const day = 24 * 60 * 60 * 1000

/** Whoever was praised has become anonymous, and nobody has been chosen since. */
const isWithoutAmbassador = ({ type, fields }: StoredWidget) =>
  type === 'ambassador' && !fields.some(({ key, value }) => key === 'ambassador' && value)

/** Rows of a list can be for some groups alone, as whole widgets are. */
function withRowsFor(units: number[], field: KeyValue): KeyValue {
  // Other fields, and shortcuts whose value isn't a list, pass unchanged.
  const rows = field.key === 'shortcuts' && Array.isArray(field.value) ? (field.value as KeyValue[][]) : null
  if (!rows) return field
  const read = (row: KeyValue[], key: string) => row.find((one) => one.key === key)?.value as PickedItem[] | undefined
  const isFor = (row: KeyValue[]) =>
    isTargeted(units, read(row, 'organizationUnits'), read(row, 'excludedOrganizationUnits'))
  // Returns a copy, because the stored field must keep its rows for other people.
  return { ...field, value: rows.filter(isFor) }
}

/** The widgets of the springboard, of the feed's columns and of custom navigation bars, and the clicks on them. */
export class Widgets {
  constructor(
    private readonly store: Store,
    private readonly organisation: Organisation,
    private readonly clock: () => number,
  ) {}

  get all() {
    return this.store.collection<StoredWidget>('widgets')
  }
  private get pages() {
    return this.store.collection<{ id: string; position: number; styling: KeyValue[] }>('widget_pages')
  }
  private get clicks() {
    return this.store.collection<Click>('widget_clicks')
  }

  configOf(page: WidgetPage, position: number) {
    // A place whose styling was never saved gets an empty one.
    return { position, styling: this.pages.get(`${page}-${position}`)?.styling ?? [] } satisfies Wire.SpringboardConfig
  }
  configsOf(page: WidgetPage) {
    return this.pages.filter(({ id }) => id.startsWith(`${page}-`)).map(({ position }) => this.configOf(page, position))
  }
  saveConfig(page: WidgetPage, position: number, styling: KeyValue[]) {
    // The id combines page and position, so saving again replaces the styling of that place.
    this.pages.insert({ id: `${page}-${position}`, position, styling })
  }

  list(page: WidgetPage, position: number) {
    return this.all
      .filter((widget) => widget.page === page && widget.position === position)
      .sort((one, other) => one.order - other.order || one.id - other.id)
  }

  /** The widgets that a person can see. People without a group see those that are meant for everybody. */
  listFor(person: Person, page: WidgetPage, position: number) {
    const units = person.organizational_units.map(({ id }) => id)
    // Exclusion wins: somebody in groups 3 and 5 doesn't see a widget for 3 that excludes 5.
    // Without groups this is false for any list, so a widget that merely excludes some groups is
    // still shown.
    const isIn = (listed: Unit[]) => listed.some(({ id }) => units.includes(id))
    const shown = this.list(page, position).filter(
      (widget) =>
        (!widget.organizational_units.length || isIn(widget.organizational_units)) &&
        !isIn(widget.excluded_organizational_units) &&
        !isWithoutAmbassador(widget),
    )
    return shown.map((widget) => ({ ...widget, fields: widget.fields.map((field) => withRowsFor(units, field)) }))
  }

  /** A new widget is added at the end. Its settings contain its audience. */
  save(page: WidgetPage, { id, type, name, position, fields = [], styling = [] }: Wire.WidgetConfig) {
    // The stored widget supplies what the request may leave out: its position, and its place in
    // the order.
    const known = this.all.get(id)
    const newPosition = position ?? known?.position ?? 1
    // A setting that is missing or isn't a list gives no groups. The current name of a group goes
    // before the one sent along, which remains for groups that no longer exist.
    const unitsOf = (key: string) => {
      const picked = fields.find((field) => field.key === key)?.value
      // One that is gone stays: without it, the widget would be for everybody.
      return (Array.isArray(picked) ? picked : []).map(({ value, name = '' }: { value: number; name?: string }) => ({
        id: Number(value),
        name: this.organisation.units.get(Number(value))?.name ?? name,
      }))
    }
    // Replaces the whole widget, so fields and styling that weren't sent become empty. An unknown
    // id is dropped and the widget counts as new. Its order follows the highest one: after 1 and 9
    // comes 10, and in an empty place 1.
    return this.all.insert({
      ...(known && { id: known.id }),
      page,
      type,
      name,
      position: newPosition,
      order: known?.order ?? Math.max(0, ...this.list(page, newPosition).map(({ order }) => order)) + 1,
      fields,
      styling,
      organizational_units: unitsOf('organizationUnits'),
      excluded_organizational_units: unitsOf('excludedOrganizationUnits'),
    } satisfies New<StoredWidget>)
  }

  noteClick(widgetId: number, person: Person) {
    this.clicks.insert({ widgetId, personId: person.id, at: this.clock() })
  }

  countClicks(widgetId: number): Wire.WidgetHistoryStats {
    const count = (days: number) => {
      // Counts back from this moment, not from midnight: one day is the last 24 hours. Two clicks
      // by one person today and one by another three days ago give 2 and 1 for a day, 3 and 2 for
      // a week, as total and unique.
      const since = this.clock() - days * day
      const clicks = this.clicks.filter((click) => click.widgetId === widgetId && click.at >= since)
      return { total: clicks.length, unique: new Set(clicks.map(({ personId }) => personId)).size }
    }
    const [one, seven, thirty] = [1, 7, 30].map(count)
    return {
      uniqueCount1: one.unique,
      uniqueCount7: seven.unique,
      uniqueCount30: thirty.unique,
      totalCount1: one.total,
      totalCount7: seven.total,
      totalCount30: thirty.total,
    }
  }
}
