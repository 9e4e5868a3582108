import Database from 'libsql'
import { simplify } from '../../src/core/simplify'
import type { Collection, Entity } from '../store'

/** The texts by which a record can be found. Matches in the title count most. */
export interface Words {
  title: string
  text?: string
  /** Names of its files. */
  files?: string
}

export interface FindOptions {
  /** All words must occur in this column. */
  column?: keyof Words
  wanted?: 'files'
  /** Leaves the results unsorted, if the caller sorts them anyway. */
  isUnordered?: boolean
}

/** As all texts are compared. The index takes a mark that stands by itself for the end of a word, as in "か゛". */
const spell = (text: string) => simplify(text).normalize('NFC')

/** The index goes through all records for each word. Whoever searches for a whole text finds it with its first ones. */
const mostWords = 50

/** Each word must be the beginning of a word in the record, in any order. */
function toExpression(query: string, column?: keyof Words) {
  const words = new Set(spell(query).match(/[\p{L}\p{M}\p{N}]+/gu))
  const expression = [...words]
    .slice(0, mostWords)
    .map((word) => `"${word}"*`)
    .join(' ')
  return column && expression ? `{${column}} : (${expression})` : expression
}

/** A full-text index of a collection. It is created by the first search, and updated after every change. */
export class TextIndex<Kind extends Entity & { id: number }> {
  private readonly database = new Database(':memory:')
  private readonly stale = new Set<number>()
  private isFilled = false

  constructor(
    private readonly records: Collection<Kind>,
    /** Returns null for records that can't be found. */
    private readonly describe: (record: Kind) => Words | null,
  ) {
    this.database.exec(
      `CREATE VIRTUAL TABLE words USING fts5
        (title, text, files, tokenize = "unicode61 remove_diacritics 2", prefix = '2 3')`,
    )
    records.follow((id) => (id === null ? this.refill() : this.renew(id)))
  }

  /** Call it when another record has changed that is part of this one's description. */
  renew(id: number) {
    if (this.isFilled) this.stale.add(id)
  }
  refill() {
    this.isFilled = false
  }

  /**
   * The ids of the matches, the best first. Matches in titles count most, or those in file names when searching for
   * files.
   */
  find(query: string, { column, wanted, isUnordered }: FindOptions = {}): number[] {
    const expression = toExpression(query, column)
    if (!expression) return []
    this.update()
    const weights = wanted === 'files' ? '4, 1, 20' : '20, 1, 4'
    const order = isUnordered ? '' : `ORDER BY bm25(words, ${weights}), rowid DESC`
    // All ids in one row: reading thousands of rows takes much longer.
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
