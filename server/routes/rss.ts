import { companySite } from '../demo/links'
import { defineRoutes, needs } from '../requests'
import type * as Wire from '../wire'

export interface NewsFeed extends Wire.RssFeed {
  id: number
  /** The address in the widget's settings. */
  url: string
}

/** News of other sites. This server never loads other sites: it only has the feeds in its own data. */
export default defineRoutes(({ api, store }) => {
  const feeds = store.collection<NewsFeed>('news_feeds')

  api.get('/rss/parse/:id(\\d+)', needs({ id: 'read widget' }), ({ named, protocol, host }): Wire.RssFeed => {
    const address = named.widget.fields.find(({ key }) => key === 'link')?.value
    const { title, link, items = [] } = feeds.find(({ url }) => url === address) ?? {}
    const leadHere = (url?: string | null) => url?.replace(companySite, `${protocol}://${host}`)
    return { title, link: leadHere(link), items: items.map((item) => ({ ...item, link: leadHere(item.link) })) }
  })
})
