import { readFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * The texts of the demo posts, one file for several workspaces:
 *
 *     == workspace                 whose texts follow
 *     -- 3-5 @serre +plan.pdf      a post: its months, pictures, documents, and name=value details
 *     Words with {two|three} versions, and {ville} of the author.
 *     > a tip, for forms that ask for one
 *     | a comment
 *     || the author's answer to it
 */
export interface Text {
  months: [from: number, to: number] | null
  pictures: string[]
  documents: string[]
  details: Record<string, string>
  words: string
  tip: string
  /** Each comment with the answers to it. */
  threads: string[][]
  /** How often the text was used, counted here. */
  uses: number
}

const folder = join(import.meta.dirname, 'texts')
const linesOf = (name: string) => readFileSync(join(folder, name), 'utf8').trim().split('\n')

/** Comments that fit nearly every post. */
export const readRemarks = () => linesOf('reponses.txt')

export function readTexts() {
  const texts: Record<string, Text[]> = {}
  let list: Text[] = []
  for (const line of ['entreprise.txt', 'metiers.txt', 'formulaires.txt'].flatMap(linesOf)) {
    const [, mark, rest] = line.match(/^(==|--|\|\||\||>)(.*)$/) ?? []
    const text = list.at(-1)
    if (mark === '==') list = texts[rest.trim()] = []
    else if (mark === '--') list.push(readHead(rest.trim()))
    else if (!text) throw new Error(`Words without a post: ${line}`)
    else if (mark === '>') text.tip = rest.trim()
    else if (mark === '|') text.threads.push([rest.trim()])
    else if (mark === '||') text.threads.at(-1)!.push(rest.trim())
    else text.words += (text.words && '\n') + line
  }
  return texts
}

function readHead(head: string): Text {
  const text: Text = {
    months: null,
    pictures: [],
    documents: [],
    details: {},
    words: '',
    tip: '',
    threads: [],
    uses: 0,
  }
  for (const word of head.split(' ').filter(Boolean)) {
    const [, first, last] = word.match(/^(\d+)-(\d+)$/) ?? []
    const [, name, value] = word.match(/^(#|\w+[=:])(.+)$/) ?? []
    if (first) text.months = [Number(first), Number(last)]
    else if (word[0] === '@') text.pictures.push(word.slice(1))
    else if (word[0] === '+') text.documents.push(word.slice(1))
    else text.details[name.replace(/[=:]$/, '')] = value.replaceAll('_', ' ')
  }
  return text
}

/** The comments on a post, and whether each is an answer by its author. */
export const commentsOf = ({ threads }: Text) =>
  threads.flatMap((thread) => thread.map((words, depth) => ({ words, isAnswer: depth > 0 })))

/** How many comments a post has at most. */
export const longestTalk = 3

/**
 * Texts of one kind can replace each other: they have the same number of files, the same details and the same people.
 */
export function kindOf(text: Text) {
  const { event, theme, ...details } = text.details
  const answers = commentsOf(text).flatMap(({ isAnswer }, index) => (isAnswer && index < longestTalk ? index : []))
  const files = [text.pictures.length, text.pictures.includes('video'), text.documents]
  return JSON.stringify([files, Boolean(event), details, answers])
}

export function isInSeason({ months }: Text, month: number) {
  if (!months) return true
  const [from, to] = months
  return from <= to ? month >= from && month <= to : month >= from || month <= to
}

/** Fills in the placeholders. Each use of a text chooses other versions, so that no post appears twice in a row. */
export function phrase(words: string, uses: number, values: Record<string, string>) {
  let gap = 0
  return words.replace(/\{([^{}]+)\}/g, (_all, inside: string) => {
    if (!inside.includes('|')) return values[inside] ?? inside
    const versions = inside.split('|')
    gap += 1
    return versions[(uses + gap * Math.floor(uses / 3)) % versions.length]
  })
}

/** Paragraphs, and **bold** words. */
export const toHtml = (words: string) =>
  words
    .split('\n')
    .map((line) => `<p>${line.replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')}</p>`)
    .join('')
