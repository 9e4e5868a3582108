/*
 * Describes a running server as one object type, so that code which is handed it finds storage,
 * sessions, records, live updates and time in one place. Everything here is a type and is gone at
 * run time: the imports load no module, and other code has to build the object. Of the two Fastify
 * instances, `api` alone carries the TypeBox provider, so handlers on `pages` get no types from a
 * TypeBox schema.
 */
import type { TypeBoxTypeProvider } from '@fastify/type-provider-typebox'
import type { FastifyBaseLogger, FastifyInstance, RawServerDefault } from 'fastify'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Live } from './live'
import type { Activities } from './records/activities'
import type { Badges } from './records/badges'
import type { Blog } from './records/blog'
import type { Campaigns } from './records/campaigns'
import type { Chat } from './records/chat'
import type { Discussions } from './records/discussions'
import type { Files } from './records/files'
import type { Links } from './records/links'
import type { Mails } from './records/mailbox'
import type { Missions } from './records/missions'
import type { Notices } from './records/notices'
import type { Organisation } from './records/organisation'
import type { People } from './records/people'
import type { Posts } from './records/posts'
import type { Profiles } from './records/profiles'
import type { Settings } from './records/settings'
import type { Slots } from './records/slots'
import type { Workspaces } from './records/workspaces'
import type { SharedDocuments } from './records/resources'
import type { Sessions } from './session'
import type { Store } from './store'

/** What a route declares to take from bodies gives its handler the types. */
type Api = FastifyInstance<RawServerDefault, IncomingMessage, ServerResponse, FastifyBaseLogger, TypeBoxTypeProvider>

/** Everything that route files and demo data use. */
export interface Server {
  /** For addresses below /api. */
  api: Api
  /** For addresses outside /api: pages that people open directly. */
  pages: FastifyInstance
  store: Store
  people: People
  activities: Activities
  sessions: Sessions
  settings: Settings
  sharedDocuments: SharedDocuments
  live: Live
  notices: Notices
  mails: Mails
  files: Files
  links: Links
  workspaces: Workspaces
  organisation: Organisation
  profiles: Profiles
  badges: Badges
  blog: Blog
  campaigns: Campaigns
  missions: Missions
  chat: Chat
  discussions: Discussions
  posts: Posts
  slots: Slots
  /**
   * Milliseconds since 1970, as from Date.now. Tests pass their own function here, to let an hour
   * or a month go by without waiting. Code that compares times must ask it rather than the system,
   * or such a jump would pass unnoticed.
   */
  clock: () => number
  /** The current time as "YYYY-MM-DD HH:mm:ss". */
  now: () => string
}
