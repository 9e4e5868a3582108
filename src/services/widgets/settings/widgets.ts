/*
 * Builds the catalogue of widget kinds for the home page when its single instance is constructed.
 * Every kind gets a title, the shared target fields and then its own fields, with its styling
 * beside them. Fields and styles are cloned on the way out, which keeps the imported tables
 * unchanged.
 */
import { BaseWidgets } from './baseWidgets'
import { targets, text } from './definitions'
import { homepageFields } from './homepageFields'
import { homepageStyles, homepageStyling } from './homepageStyles'
import type { WidgetFieldDefinition, WidgetKind } from './records'

type Entry = Pick<WidgetKind, 'name' | 'type'>

/** The widgets of the springboard and of the feed's columns. */
class WidgetsService extends BaseWidgets {
  readonly position = { left: 1, right: 2, mobile: 3 }

  constructor() {
    // `getConfigs` asks for position 3, which is `mobile` above.
    super('homepage', 3)
    this.prepareWidgets()
  }

  prepareWidgets() {
    this.widgets = Object.entries(homepageFields).map(([type, { name }]) => {
      const entry = { name, type }
      return { ...entry, fields: this.getFieldsForWidget(entry), styling: this.getStyleForWidget(entry) }
    })
  }

  /** Returns a copy, which the caller may change. */
  getFieldsForWidget({ name, type }: Entry): WidgetFieldDefinition[] {
    // The default title is the name of the kind itself, so a `posts` widget starts out with
    // `UI_POSTS_LABEL`.
    const title = text('title', 'UI_TITLE_BLOCK', { value: name })
    // The order here is the order in which merged widgets list their fields. `targets` is shared
    // by all kinds, so without the clone a change to one would show in the others.
    return structuredClone([title, ...targets, ...(homepageFields[type]?.fields ?? [])])
  }

  getStyleForWidget({ type }: Entry): WidgetFieldDefinition[] {
    return structuredClone(homepageStyles[type] ?? [])
  }

  getSpringboardFieldsConfigs(): WidgetFieldDefinition[] {
    return structuredClone(homepageStyling)
  }
}

export const Widgets = new WidgetsService()
