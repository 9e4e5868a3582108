import { companySite } from '../demo/links'
import { BarDots } from '../records/barDots'
import type { StoredWidget } from '../records/widgets'
import { Widgets } from '../records/widgets'
import { defineRoutes, found, needs, only, refuse } from '../requests'
import type * as Wire from '../wire'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/** The widgets of the springboard, of the feed's columns and of custom navigation bars. */
export default defineRoutes((server) => {
  const { api, store, organisation, clock } = server
  const widgets = new Widgets(store, organisation, clock)
  const dots = new BarDots(server)

  for (const page of ['homepage', 'navbar'] as const) {
    type Query = { Querystring: { position?: string } }
    const positionOf = (query: Query['Querystring']) => Number(query.position ?? 1)
    const get = (id: number) => {
      const widget = widgets.all.get(id)
      return found(widget?.page === page ? widget : null)
    }

    api.get<Query>(`/${page}/configs`, ({ query }) => widgets.configOf(page, positionOf(query)))
    api.get(`/${page}/all/configs`, () => widgets.configsOf(page))
    api.post<{ Body: Wire.SpringboardConfig }>(`/${page}s/configs`, editors, ({ body }) => {
      if (!body.position || !Array.isArray(body.styling)) refuse(400)
      widgets.saveConfig(page, Number(body.position), body.styling)
    })

    api.get<Query>(`/${page}/widget/configs`, editors, ({ query }) => widgets.list(page, positionOf(query)))
    api.get<Query>(`/${page}/widget/user/configs`, ({ query, user, protocol, host }): Wire.WidgetConfig[] => {
      const position = positionOf(query)
      const applying = widgets.listFor(user, page, position)
      if (page === 'homepage') return applying.map((widget) => leadHere(widget, `${protocol}://${host}`))
      const navbar_config = widgets.configOf(page, position)
      return applying.map((widget, index) => ({
        ...widget,
        extra_data: dots.extraDataOf(widget, user),
        ...(!index && { navbar_config }),
      }))
    })

    api.post<{ Body: Wire.WidgetConfig }>(`/${page}s/widgets/configs`, editors, ({ body }) => {
      if (!body.type) refuse(400)
      if (body.id) get(body.id)
      return widgets.save(page, body)
    })
    api.post<{ Body: { orders?: { id: number; order: number }[] } }>(
      `/${page}s/widgets/orders`,
      editors,
      ({ body }) => {
        // A widget may have been deleted by somebody else.
        for (const { id, order } of body.orders ?? [])
          if (widgets.all.get(id)?.page === page) widgets.all.update(id, { order })
      },
    )
    const administering = needs({ id: 'administer widget' })
    api.delete(`/${page}s/:id(\\d+)/widget/configs`, administering, ({ named }) => {
      widgets.all.remove(get(named.widget.id).id)
    })
    api.get(`/${page}/widgets/history/:id(\\d+)`, administering, ({ named }) =>
      widgets.countClicks(get(named.widget.id).id),
    )
  }

  api.post<{ Body: { widgetId?: number } }>('/widgets/history', ({ body, user }) => {
    widgets.noteClick(found(widgets.all.get(body.widgetId)).id, user)
  })

  api.post<{ Body: { route?: string; reset?: boolean } }>('/navbars/clean/badge', ({ body, user }) => {
    if (!body.route) refuse(400)
    dots.clean(user, body.route, body.reset)
  })
})

/** Lets widgets embed pages of the demo company's website, which this server provides. */
function leadHere(widget: StoredWidget, origin: string) {
  if (widget.type !== 'iframe') return widget
  const fields = widget.fields.map((field) =>
    field.key === 'link' ? { ...field, value: String(field.value ?? '').replace(companySite, origin) } : field,
  )
  return { ...widget, fields }
}
