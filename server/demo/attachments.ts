import { extname } from 'node:path'
import type { Attachment, Files } from '../records/files'

/** Names that records use for documents, and the files behind them. */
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
const film = { name: 'Les bons gestes.mp4', poster: 'gestes-1.webp' }

/** Attaches files to records: pictures by subject, documents by name, and "video" for a film. */
export function fileGiver(files: Files) {
  const given = new Map<string, number>()

  /** Takes another picture each time, so that neighbouring posts in a feed differ. */
  function nextOf(subject: string) {
    const next = (given.get(subject) ?? 0) + 1
    const turn = files.uploads.get(`${subject}-${next}.webp`) ? next : 1
    given.set(subject, turn)
    return files.uploads.get(`${subject}-${turn}.webp`)
  }

  return (names: string[], owner: Pick<Attachment, 'postId' | 'personId' | 'created_at'>): number[] =>
    names.map((name) => {
      const upload = name === 'video' ? files.uploads.get('gestes.mp4') : files.uploads.get(documents[name])
      const found = upload ?? nextOf(name)
      if (!found) throw new Error(`The demo has no picture or document for "${name}"`)
      const shown = { name: upload ? name : `${name}${extname(found.id)}`, ...(name === 'video' && film) }
      return files.attach(found, { ...owner, ...shown, custom_name: shown.name }).id
    })
}
