import { defineRoutes, refuse } from '../requests'

interface Widget {
  id: number
  page: 'homepage' | 'navbar'
  position: number
  order: number
  type: string
  name: string
  fields: { key: string; value: unknown }[]
  styling: { key: string; value: unknown }[]
  organizational_units: { id: number }[]
  excluded_organizational_units: { id: number }[]
}

interface WidgetPage {
  id: string
  position: number
  styling: { key: string; value: unknown }[]
}

/** Widgets of the springboard and of the composed navigation bar, as each person sees them. */
export default defineRoutes(({ api, store, now }) => {
  const widgets = store.collection<Widget>('widgets')
  const pages = store.collection<WidgetPage>('widget_pages')
  const seen = store.collection<{ id: string; at: string }>('seen_badges')

  for (const page of ['homepage', 'navbar'] as const) {
    const configOf = (position: number) => {
      const styling = pages.get(`${page}-${position}`)?.styling ?? []
      return { position, styling }
    }
    type Query = { Querystring: { position?: string } }

    api.get<Query>(`/${page}/configs`, ({ query }) => configOf(Number(query.position ?? 1)))
    api.get<Query>(`/${page}/widget/user/configs`, ({ query, user }) => {
      const position = Number(query.position ?? 1)
      const units = user.organizational_units.map(({ id }) => id)
      const isIn = (listed: { id: number }[]) => listed.some(({ id }) => units.includes(id))
      const applying = widgets
        .filter((widget) => widget.page === page && widget.position === position)
        .filter((widget) => !widget.organizational_units.length || isIn(widget.organizational_units))
        .filter((widget) => !isIn(widget.excluded_organizational_units))
        .sort((one, other) => one.order - other.order)
      if (page === 'homepage') return applying
      return applying.map((widget, index) => (index ? widget : { ...widget, navbar_config: configOf(position) }))
    })
  }

  api.post<{ Body: { route?: string } }>('/navbars/clean/badge', ({ body, user }) => {
    if (!body.route) refuse(400)
    seen.insert({ id: `${user.id}/${body.route}`, at: now() })
  })
})
