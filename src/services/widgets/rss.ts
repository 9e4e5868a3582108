import { listIfSent, shape, text } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'

export interface RssItem {
  title: string
  link?: string
  description?: string
  content?: string
  date?: string
}

const rssItemShape = shape<RssItem>({ title: text })

export interface RssFeed {
  title?: string | null
  link?: string | null
  items?: RssItem[]
}

const rssFeedShape = shape<RssFeed>({ items: listIfSent(rssItemShape) })

/** News from other sites. The server knows the address of each widget's feed, and loads it. */
class RssService {
  getRssData(widgetId: number) {
    return Http.get(apiPath`/rss/parse/${widgetId}`, { reads: rssFeedShape })
  }
}

export const Rss = new RssService()
