import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Server } from '../server'

/**
 * One file of demo data. Lower numbers come first: people and their organisation 10, workspaces 20, what lies in
 * them 30, what refers to that 40.
 */
export interface DemoData {
  order: number
  fill: (server: Server) => void | Promise<void>
}
export const defineDemo = (order: number, fill: DemoData['fill']): DemoData => ({ order, fill })

/** Every file in demo/ with a default export runs once for each data folder, also when it is added later. */
export async function fillWithDemoData(server: Server) {
  const filled = server.store.collection<{ id: string }>('demo')
  const names = readdirSync(import.meta.dirname).filter((name) => name.endsWith('.ts') && !filled.get(name))
  const modules = await Promise.all(
    names.map(async (name) => {
      const module = await import(pathToFileURL(join(import.meta.dirname, name)).href)
      return { name, data: module.default as DemoData | undefined }
    }),
  )
  const files = modules.flatMap(({ name, data }) => (data ? [{ name, ...data }] : []))
  for (const { name, fill } of files.sort((one, other) => one.order - other.order)) {
    await fill(server)
    filled.insert({ id: name })
  }
}
