/*
 * Registers the routes for widgets on two pages, homepage and navbar, whose addresses and handlers
 * come from one loop. Routes that take a widget by its id pass the record through `here`, which
 * ties it to the page in the address. What a person sees starts from `listFor`; then the homepage
 * adapts links, while the navbar adds data from `BarDots` and the bar's own settings. Clicks and
 * the cleaning of badges don't depend on the page, so their routes stand outside the loop.
 */
import { Type } from 'typebox'
import type { KeyValue } from '../../src/services/widgets/settings/records'
import { toWidgetState } from '../../src/services/widgets/settings/comparedState'
import { Anything, Fields, Figure, Flag, Id, Known, List, Named, OneOf, Text } from '../bodies'
import { companySite } from '../demo/links'
import { BarDots } from '../records/barDots'
import type { StoredWidget } from '../records/widgets'
import { Widgets } from '../records/widgets'
import { checkSeen, defineRoutes, found, needs, only, refuse, takes } from '../requests'
import type * as Wire from '../wire'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

const settings = List(Type.Unsafe<KeyValue>(Fields({ key: Text, value: Anything })))
const form = {
  id: Known('administer widget'),
  type: Text,
  name: Text,
  position: Figure,
  fields: settings,
  styling: settings,
}
const orderFields = { orders: List(Fields({ id: Id('administer widget'), order: Figure })) }

/** The widgets of the springboard, of the feed's columns and of custom navigation bars. */
export default defineRoutes((server) => {
  const { api, store, organisation, clock } = server
  const widgets = new Widgets(store, organisation, clock)
  const dots = new BarDots(server)

  for (const page of ['homepage', 'navbar'] as const) {
    type Query = { Querystring: { position?: string } }
    // A query without a position means 1, and a text such as "2" becomes the number 2.
    const positionOf = (query: Query['Querystring']) => Number(query.position ?? 1)
    // A widget of the other page is handed to `found` as null, like one that doesn't exist. So a
    // navbar widget can't be changed or deleted through a homepage address.
    const here = (widget: StoredWidget) => found(widget.page === page ? widget : null)

    api.get<Query>(`/${page}/configs`, ({ query }) => widgets.configOf(page, positionOf(query)))
    api.get(`/${page}/all/configs`, () => widgets.configsOf(page))
    api.post(`/${page}s/configs`, takes({ position: Figure, styling: settings }, editors), ({ body }) => {
      // Position 0 is refused like a missing one, whereas an empty list of styling is accepted and
      // saved.
      widgets.saveConfig(page, body.position || refuse(400), body.styling ?? refuse(400))
    })

    api.get<Query>(`/${page}/widget/configs`, editors, ({ query }) => widgets.list(page, positionOf(query)))
    api.get<Query>(`/${page}/widget/user/configs`, ({ query, user, protocol, host }): Wire.WidgetConfig[] => {
      const position = positionOf(query)
      const applying = widgets.listFor(user, page, position)
      if (page === 'homepage') return applying.map((widget) => leadHere(widget, `${protocol}://${host}`))
      const navbar_config = widgets.configOf(page, position)
      // The settings of the bar travel on the first widget only, because spreading `false` adds
      // nothing at the other indexes. If no widget applies to the person, they aren't sent at all.
      return applying.map((widget, index) => ({
        ...widget,
        extra_data: dots.extraDataOf(widget, user),
        ...(!index && { navbar_config }),
      }))
    })

    api.post(`/${page}s/widgets/configs`, takes(form, editors), ({ named, body }) => {
      // A widget without an id is new, so there is no page to compare yet.
      if (body.id) here(named.widget)
      return widgets.save(page, { ...body, type: body.type || refuse(400) } as Wire.WidgetConfig)
    })
    api.post(`/${page}s/widgets/orders`, takes(orderFields, editors), ({ body }) => {
      // Entries whose widget is unknown or belongs to the other page are skipped without an error,
      // and a missing order is saved as 0.
      for (const { id, order } of body.orders ?? [])
        if (widgets.all.get(id)?.page === page) widgets.all.update(id!, { order: order ?? 0 })
    })
    const administering = needs({ id: 'administer widget' })
    api.delete(`/${page}s/:id(\\d+)/widget/configs`, administering, ({ named, query }) => {
      const widget = here(named.widget)
      // This has to come before the removal, because it needs the state of the widget as it is
      // still stored.
      checkSeen(query, toWidgetState(widget))
      widgets.all.remove(widget.id)
    })
    api.get(`/${page}/widgets/history/:id(\\d+)`, administering, ({ named }) =>
      widgets.countClicks(here(named.widget).id),
    )
  }

  api.post('/widgets/history', takes({ widgetId: Named('read widget') }), ({ named, user }) => {
    widgets.noteClick(named.widget.id, user)
  })

  const button = OneOf('openMissions', 'openRealizations', 'openEssentials')
  api.post('/navbars/clean/badge', takes({ route: button, reset: Flag }), ({ body: { route, reset }, user }) => {
    dots.clean(user, route || refuse(400), Boolean(reset))
  })
})

/** Lets widgets embed pages of the demo company's website, which this server provides. */
function leadHere(widget: StoredWidget, origin: string) {
  if (widget.type !== 'iframe') return widget
  // Builds new field objects, so the widget passed in keeps its original link. A link without a
  // value becomes an empty text.
  const fields = widget.fields.map((field) =>
    field.key === 'link' ? { ...field, value: String(field.value ?? '').replace(companySite, origin) } : field,
  )
  return { ...widget, fields }
}
