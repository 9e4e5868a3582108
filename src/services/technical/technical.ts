import { count, list, listIfSent, mapById, maybe, number, records, shape, text } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { encodeText } from '@/core/encoders'
import { Http } from '@/core/http'
import { AppSettings } from '@/core/settings/settings'
import { Attachment } from '@/services/files/attachment/attachment'

/** The running build of the client or the server. */
export interface BuildVersion {
  job_started_at?: string
  job_id?: number | string
  commit_hash?: string
  /** The project's path on the server that hosts the code. */
  project_path?: string
  /** The address of that server. Only the back end sends it. */
  server_url?: string
}

interface ServerHealth {
  env?: string
  date?: { php?: string; php_timezone?: string; db?: string }
  loadavg?: unknown
  disk?: { total: string; used: string; available: string; usage: number }
  php?: Record<string, string>
  extensions?: string[]
  backend?: { version?: BuildVersion }
}

export type ResultRow = Record<string, unknown>

const note = 'SUPER_ADMIN_SNIPPETS'
const errorLogs = '/super-admin/logs'

/** Requests for super-administrators, about the server itself. */
export const Technical = {
  getLogs: (tab: string) =>
    Http.get<unknown[]>(tab === 'user_actions' ? '/super-admin/user/actions/logs' : errorLogs, { reads: records }),
  downloadLogs: () => Attachment.download(`${Config.staticUrl}super-admin/logs/download`),

  getParameters: () => Http.get<Record<string, unknown>>('/super-admin/parameters'),
  getServerHealth: () =>
    Http.get<ServerHealth>('/super-admin/server/health', {
      reads: shape({ disk: shape({ usage: number }), php: maybe(mapById(text)), extensions: listIfSent(text) }),
    }),
  getSearchHealth: () =>
    Http.get<{ indexes?: Record<string, { numberOfDocuments: number }> }>('/super-admin/server/meilisearch/health', {
      reads: shape({ indexes: maybe(mapById(shape({ numberOfDocuments: count }))) }),
    }),

  /** The version of the client, or null if there is no such file beside the page. */
  async getVersion(): Promise<BuildVersion | null> {
    if (!Config.origin) return null
    const answer = await fetch(`${Config.origin}/version.json?t=${Date.now()}`)
    return answer.ok ? answer.json().catch(() => null) : null
  },

  /** A note that all super-administrators share. */
  async getSnippets() {
    const value = (await AppSettings.getTextConfig(note))?.value
    return typeof value === 'string' && value ? String(readText(value) ?? '') : ''
  },
  saveSnippets: (html: string) => AppSettings.saveTextConfig({ name: note, value: JSON.stringify(html ?? '') }),

  runQuery: (query: string, secret: string) =>
    Http.post<ResultRow[]>(
      '/super-admin/request',
      { query: encodeText(query), secret },
      { doubles: false, reads: records },
    ),
  getCommands: () => Http.get<string[]>('/super-admin/commands', { reads: list(text) }),
  runCommand: (command: string, user?: number) =>
    Http.post<unknown>('/super-admin/command', { command, user }, { doubles: true, trustsStatus: true }),
}

/** The setting may be JSON, or already parsed. */
function readText(value: string) {
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}
