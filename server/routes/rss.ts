import { companySite } from '../demo/links'
import type { StoredWidget } from '../records/widgets'
import { defineRoutes, found } from '../requests'
import type * as Wire from '../wire'

export interface NewsFeed extends Wire.RssFeed {
  id: number
  /** Where a widget's settings say that it is. */
  url: string
}

/** News of other sites. Nothing is fetched: only the feeds that this server holds have some. */
export default defineRoutes(({ api, store }) => {
  const feeds = store.collection<NewsFeed>('news_feeds')
  const widgets = store.collection<StoredWidget>('widgets')

  api.get<{ Params: { id: number } }>('/rss/parse/:id(\\d+)', ({ params, protocol, host }): Wire.RssFeed => {
    const address = found(widgets.get(params.id)).fields.find(({ key }) => key === 'link')?.value
    const { title, link, items = [] } = feeds.find(({ url }) => url === address) ?? {}
    const leadHere = (url?: string | null) => url?.replace(companySite, `${protocol}://${host}`)
    return { title, link: leadHere(link), items: items.map((item) => ({ ...item, link: leadHere(item.link) })) }
  })
})
