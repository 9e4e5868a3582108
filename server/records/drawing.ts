import { type ChildProcess, fork } from 'node:child_process'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Work } from './drawingProcess'

const longest = 60_000
const loader = pathToFileURL(createRequire(import.meta.url).resolve('tsx')).href

let drawer: ChildProcess | null = null
let last: Promise<unknown> = Promise.resolve()

function start() {
  const child = fork(join(import.meta.dirname, 'drawingProcess.ts'), { execArgv: ['--import', loader] })
  child.once('exit', () => {
    if (drawer === child) drawer = null
  })
  // The process doesn't keep the server running, and ends with it.
  child.unref()
  child.channel?.unref()
  return child
}

/**
 * Draws uploaded files in a separate process, one after the other. A damaged file can crash the program that opens it,
 * and then only that file fails.
 */
export function draw<Name extends keyof Work>(
  name: Name,
  ...args: Parameters<Work[Name]>
): Promise<Awaited<ReturnType<Work[Name]>>> {
  const work = last.then(
    () =>
      new Promise<Awaited<ReturnType<Work[Name]>>>((resolve, reject) => {
        const child = (drawer ??= start())
        const timer = setTimeout(() => child.kill('SIGKILL'), longest)
        const end = () => {
          clearTimeout(timer)
          child.off('message', answer).off('exit', fail)
          child.channel?.unref()
        }
        const answer = ({ result, error }: { result?: unknown; error?: string }) => {
          end()
          if (error) reject(new Error(error))
          else resolve(result as Awaited<ReturnType<Work[Name]>>)
        }
        const fail = () => {
          end()
          reject(new Error('The file cannot be drawn'))
        }
        child.channel?.ref()
        child.on('message', answer).on('exit', fail)
        child.send({ name, args })
      }),
  )
  last = work.catch(() => {})
  return work
}
