import { benchCampaignManagement } from './campaignManagement'
import { benchChat, benchConversations } from './chat'
import { benchDataFeeds } from './dataFeeds'
import { benchFigures } from './figures'
import { benchList, benchSearch, benchSlowLine, benchStart, benchWriting } from './feed'
import { benchLoad } from './load'
import type { Tell } from './measures'
import { benchPeople } from './people'
import { benchPresses } from './presses'
import { benchRanking } from './ranking'
import type { Bench } from './server'
import { benchSettings } from './settings'
import { benchSpringboard } from './springboard'
import { benchComments, benchViews } from './views'
import { benchArticle, benchLanding } from './visitors'
import { benchWidgets } from './widgets'

/** Each part has a server of its own, so that it measures the same alone and after the others. */
export const parts: Record<string, (bench: Bench, tell: Tell) => Promise<void>> = {
  start: benchStart,
  slow: benchSlowLine,
  list: benchList,
  writing: benchWriting,
  search: benchSearch,
  views: benchViews,
  comments: benchComments,
  presses: benchPresses,
  ranking: benchRanking,
  figures: benchFigures,
  article: benchArticle,
  landing: benchLanding,
  chat: benchChat,
  conversations: benchConversations,
  springboard: benchSpringboard,
  dataFeeds: benchDataFeeds,
  campaignManagement: benchCampaignManagement,
  widgets: benchWidgets,
  settings: benchSettings,
  people: benchPeople,
  load: benchLoad,
}
