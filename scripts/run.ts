import { join } from 'node:path'
import { type ServerOptions, createServer } from '../server/app'
import { demoAccounts, demoPassword } from '../server/demo/people'

// The demo's people live in France, whatever the time zone of its server.
process.env.TZ ??= 'Europe/Paris'

export const root = join(import.meta.dirname, '..')

/** Starts the local server on PORT (8080) and says where to find what. */
export async function run(options: ServerOptions) {
  const port = Number(process.env.PORT ?? 8080)
  const { HOST: host, ADDRESS: address } = process.env
  const dataDir = join(root, '.data')
  const server = await createServer({ port, host, address, dataDir, ...options }).catch((failure) => {
    if (failure.code !== 'EADDRINUSE') throw failure
    console.error(`Port ${port} is taken. Choose another one: PORT=${port + 1} npm start`)
    process.exit(1)
  })

  const { origin } = server.campaigns // the links that people copy lead there
  const accounts = demoAccounts.map(({ email, role }) => `  ${email.padEnd(20)} ${role}`).join('\n')
  console.log(`
Quorvel   ${origin}
Mailbox   ${origin}/mailbox

Sign in with the password ${demoPassword} as
${accounts}
`)

  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, async () => {
      await server.close()
      process.exit()
    })
  }
}
