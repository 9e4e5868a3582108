import { readdirSync, statSync } from 'node:fs'
import { extname, join } from 'node:path'
import type { Attachment, Files } from '../records/files'
import { defineDemo } from './fill'

const types: Record<string, string> = {
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.odp': 'application/vnd.oasis.opendocument.presentation',
}

/** What the documents are called by the posts that carry them. */
const documents: Record<string, string> = {
  'bilan.pdf': 'rapport.pdf',
  'procedure-caisse.pdf': 'rapport.pdf',
  'tarifs-fournisseurs.pdf': 'rapport.pdf',
  'budget.xlsx': 'tableau.xlsx',
  'stocks.xlsx': 'tableau.xlsx',
  'guide-compost.docx': 'guide.docx',
  'fiche-securite.docx': 'guide.docx',
  'presentation-produits.odp': 'nouveautes.odp',
}

/** The picture that a custom form shows by its address. */
const shownByName = 'boutique-1.webp'

/** Gives posts their pictures (by subject) and documents (by name). */
export function fileGiver(files: Files) {
  const pictures = new Map<string, string[]>()
  const given = new Map<string, number>()
  for (const { id } of files.uploads.filter((upload) => Boolean(upload.bundled))) {
    const subject = id.replace(/-\d+\.webp$/, '')
    pictures.set(subject, [...(pictures.get(subject) ?? []), id])
  }

  /** The next picture of the subject, so that neighbours in a feed differ. */
  function nextOf(subject: string) {
    const names = pictures.get(subject) ?? []
    const count = given.get(subject) ?? 0
    given.set(subject, count + 1)
    return names[count % names.length]
  }

  return (name: string, owner: Pick<Attachment, 'postId' | 'personId' | 'created_at'>): number[] => {
    const isVideo = name === 'video'
    const id = isVideo ? 'gestes.mp4' : (documents[name] ?? nextOf(name))
    const upload = files.uploads.get(id)
    if (!upload) return []
    const shown = documents[name] ? name : isVideo ? 'Les bons gestes.mp4' : `${name}${extname(id)}`
    return [
      files.attach(upload, { ...owner, name: shown, custom_name: shown, ...(isVideo && { poster: 'gestes-1.webp' }) })
        .id,
    ]
  }
}

export default defineDemo(15, ({ files }) => {
  const folder = join(import.meta.dirname, 'files')
  for (const id of readdirSync(folder).sort()) {
    const type = types[extname(id)]
    if (!type) continue
    const { size } = statSync(join(folder, id))
    files.uploads.insert({ id, name: id, type, size, personId: 0, picture: id === shownByName, bundled: true })
  }
})
