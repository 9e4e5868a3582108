import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { minute } from '../dates'
import type { Server } from '../server'
import type { Copy } from '../store'
import { fileGiver } from './attachments'
import { calendarFrom } from './calendar'

/** Functions for writing demo data, which give the same results every day. */
function helpersFor({ people, files, clock }: Server) {
  return {
    ...calendarFrom(clock()),
    /** Finds a person by full name or e-mail address, or a demo account: `person('employee')`. */
    person: (name: string) =>
      people.byName(name.includes('@') ? name : `${name}@demo.test`) ??
      people.all.find(({ full_name }) => full_name === name) ??
      missing(name),
    /** `attach(['serre', 'bilan.pdf'], { postId, personId, created_at })` gives the ids of the files. */
    attach: fileGiver(files),
  }
}
function missing(name: string): never {
  throw new Error(`The demo knows nobody called ${name}`)
}
export type Demo = ReturnType<typeof helpersFor>

/**
 * A file with demo data. Files with a lower order run first: 10 for people and their organisation, 20 for workspaces,
 * 30 for their content, and 40 for data that refers to it.
 */
interface DemoData {
  order: number
  fill: (server: Server, demo: Demo) => void | Promise<void>
}
export const defineDemo = (order: number, fill: DemoData['fill']): DemoData => ({ order, fill })

/** Every file in demo/ with a default export runs once for each data folder, even if the file is added later. */
export async function fillWithDemoData(server: Server) {
  if (server.store.isKept) return fill(server)
  // Tests start hundreds of servers in memory, so the demo data is created once and copied.
  const time = Math.floor(server.clock() / fresh)
  if (made?.time === time) return server.store.restore(made.copy)
  await fill(server)
  made = { time, copy: server.store.copy() }
}
const fresh = 10 * minute
let made: { time: number; copy: Copy } | null = null

async function fill(server: Server) {
  const filled = server.store.collection<{ id: string }>('demo')
  const names = readdirSync(import.meta.dirname).filter((name) => /(?<!\.test)\.ts$/.test(name) && !filled.get(name))
  const modules = await Promise.all(
    names.map(async (name) => {
      const module = await import(pathToFileURL(join(import.meta.dirname, name)).href)
      return { name, data: module.default as DemoData | undefined }
    }),
  )
  const files = modules.flatMap(({ name, data }) => (data ? [{ name, ...data }] : []))
  const demo = helpersFor(server)
  for (const { name, fill } of files.sort((one, other) => one.order - other.order)) {
    await fill(server, demo)
    filled.insert({ id: name })
  }
}
