/*
 * Registers each bundled demo file of a known type as an upload, with its size read from disk, and
 * marks one of them as a picture.
 */
import { readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { typeOf } from '../fileTypes'
import { defineDemo } from './fill'

/** A custom form shows this picture by its address. */
const shownByName = 'boutique-1.webp'

/**
 * Sorting keeps the insertion order independent of the folder listing.
 */
export default defineDemo(15, ({ files }) => {
  const folder = join(import.meta.dirname, 'files')
  for (const id of readdirSync(folder).sort()) {
    const type = typeOf(id)
    if (!type) continue
    const { size } = statSync(join(folder, id))
    files.uploads.insert({ id, name: id, type, size, personId: 0, picture: id === shownByName, bundled: true })
  }
})
