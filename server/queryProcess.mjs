// Answers one SQL query in a separate process. A running query can't be stopped, but its process can.
import { json } from 'node:stream/consumers'
import Database from 'libsql'

/** Tables have the columns id and record. They are a copy, so a query can't change the server's records. */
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
    // Other statements, such as ATTACH and VACUUM INTO, could write files on this machine.
    if (!statement.reader) throw new Error('Seules les requêtes de lecture sont permises.')
    return { rows: statement.all() }
  } catch ({ message }) {
    return { message }
  }
}
process.stdout.write(JSON.stringify(run()))
