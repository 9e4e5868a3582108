import { apiPath, Http } from '@/core/http'

export interface RssItem {
  title: string
  link?: string
  description?: string
  content?: string
  date?: string
}

export interface RssFeed {
  title?: string | null
  link?: string | null
  items?: RssItem[]
}

/** News from other sites. The server knows the address of each widget's feed, and loads it. */
class RssService {
  getRssData(widgetId: number) {
    return Http.get<RssFeed>(apiPath`/rss/parse/${widgetId}`)
  }
}

export const Rss = new RssService()
