/*
 * Turns records into names and draws lines as a list for the cells of a table.
 */
import { h } from 'vue'

interface Named {
  name?: string
}

/**
 * A record without a name still yields a line, an empty one.
 */
export const toNames = (records?: Named[] | null) => (records ?? []).map(({ name }) => name ?? '')

/** One below the other. */
export const drawLines = (lines: string[], emptyText: string) =>
  lines.length
    ? h(
        'ul',
        lines.map((line) => h('li', line)),
      )
    : h('span', { class: 'quiet' }, emptyText)
