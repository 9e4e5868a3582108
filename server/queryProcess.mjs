// Answers one query in a process of its own: a running statement hears nothing, but a process can be ended.
import { json } from 'node:stream/consumers'
import Database from 'libsql'

/** Tables have the columns id and record. Nothing in them leads back to the server's records. */
const { query, tables } = await json(process.stdin)
const copy = new Database(':memory:')
for (const [name, records] of tables) {
  copy.exec(`CREATE TABLE "${name}" (id, record TEXT)`)
  copy.prepare(`INSERT INTO "${name}" SELECT value ->> 'id', value FROM json_each(?)`).run([JSON.stringify(records)])
}
copy.exec('PRAGMA query_only = ON')

function run() {
  try {
    const statement = copy.prepare(query)
    // Others could still write files on this machine, as ATTACH and VACUUM INTO do.
    if (!statement.reader) throw new Error('Seules les requêtes de lecture sont permises.')
    return { rows: statement.all() }
  } catch ({ message }) {
    return { message }
  }
}
process.stdout.write(JSON.stringify(run()))
