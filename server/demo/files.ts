import { readdirSync, statSync } from 'node:fs'
import { extname, join } from 'node:path'
import { defineDemo } from './fill'

const types: Record<string, string> = {
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.wav': 'audio/wav',
  '.pdf': 'application/pdf',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.odp': 'application/vnd.oasis.opendocument.presentation',
}

/** The picture that a custom form shows by its address. */
const shownByName = 'boutique-1.webp'

export default defineDemo(15, ({ files }) => {
  const folder = join(import.meta.dirname, 'files')
  for (const id of readdirSync(folder).sort()) {
    const type = types[extname(id)]
    if (!type) continue
    const { size } = statSync(join(folder, id))
    files.uploads.insert({ id, name: id, type, size, personId: 0, picture: id === shownByName, bundled: true })
  }
})
