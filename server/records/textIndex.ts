import Database from 'libsql'
import type { Collection, Entity } from '../store'

/** What can be found of a record, by how much it tells. */
export interface Words {
  title: string
  text?: string
  /** Names of its files. */
  files?: string
}

export interface FindOptions {
  /** Where all of the words have to be. */
  column?: keyof Words
  wanted?: 'files'
  /** For whoever sorts them in another way. */
  isUnordered?: boolean
}

/** Letters that stand for two are written as two: who types "coeur" means "cœur". */
const spell = (text: string) =>
  text.replace(/œ/g, 'oe').replace(/Œ/g, 'OE').replace(/æ/g, 'ae').replace(/Æ/g, 'AE').replace(/ß/g, 'ss')

/** Each word has to begin a word of the record, in any order. */
function toExpression(query: string, column?: keyof Words) {
  const words = spell(query).match(/[\p{L}\p{M}\p{N}]+/gu) ?? []
  const expression = words.map((word) => `"${word}"*`).join(' ')
  return column && expression ? `{${column}} : (${expression})` : expression
}

/** A full-text index over a collection. It is made by the first search, and follows every change from then on. */
export class TextIndex<Kind extends Entity & { id: number }> {
  private readonly database = new Database(':memory:')
  private readonly stale = new Set<number>()
  private isFilled = false

  constructor(
    private readonly records: Collection<Kind>,
    /** Nothing for what nobody is to find. */
    private readonly describe: (record: Kind) => Words | null,
  ) {
    this.database.exec(
      `CREATE VIRTUAL TABLE words USING fts5
        (title, text, files, tokenize = "unicode61 remove_diacritics 2", prefix = '2 3')`,
    )
    records.follow((id) => (id === null ? this.refill() : this.renew(id)))
  }

  /** For changes of other records that a description is made of. */
  renew(id: number) {
    if (this.isFilled) this.stale.add(id)
  }
  refill() {
    this.isFilled = false
  }

  /** Ids of what matches, the best first. Words of a title, or of a file's name where files are sought, count most. */
  find(query: string, { column, wanted, isUnordered }: FindOptions = {}): number[] {
    const expression = toExpression(query, column)
    if (!expression) return []
    this.update()
    const weights = wanted === 'files' ? '4, 1, 20' : '20, 1, 4'
    const order = isUnordered ? '' : `ORDER BY bm25(words, ${weights}), rowid DESC`
    // One row with all of them: thousands of rows take far longer to read.
    const found = this.database
      .prepare(
        `SELECT json_group_array(id) AS ids FROM
          (SELECT rowid AS id FROM words WHERE words MATCH ? ${order})`,
      )
      .get(expression) as { ids: string }
    return JSON.parse(found.ids)
  }

  private update() {
    if (this.isFilled && !this.stale.size) return
    const put = this.database.prepare('INSERT INTO words (rowid, title, text, files) VALUES (?, ?, ?, ?)')
    const drop = this.database.prepare('DELETE FROM words WHERE rowid = ?')
    const add = (record: Kind) => {
      const words = this.describe(record)
      if (words) put.run(record.id, ...[words.title, words.text ?? '', words.files ?? ''].map(spell))
    }
    this.database.transaction(() => {
      if (!this.isFilled) {
        this.database.exec('DELETE FROM words')
        for (const record of this.records.all()) add(record)
      } else
        for (const id of this.stale) {
          drop.run(id)
          const record = this.records.get(id)
          if (record) add(record)
        }
    })()
    this.stale.clear()
    this.isFilled = true
  }
}
