import { unzipSync } from 'fflate'
import { largestUpload } from '../limits'

/**
 * The information in the name of an imported file, such as "anAccueil_ouMagasins_sl1_fnCharte.pdf": binder, user group,
 * security level and file name.
 */
interface ImportedName {
  article?: string
  groups: string[]
  level: number
  fileName: string
}

const segment = /^(an|ou|sl)([^_]+)_/

/** Returns null if the name doesn't have this format. */
export function readImportedName(name: string): ImportedName | null {
  const found: ImportedName = { groups: [], level: 0, fileName: '' }
  let rest = name
  for (let match = segment.exec(rest); match; match = segment.exec(rest)) {
    const [all, kind, value] = match
    if (kind === 'an') found.article = value
    else if (kind === 'ou') found.groups.push(value)
    else if (/^[0-3]$/.test(value)) found.level = Number(value)
    else return null
    rest = rest.slice(all.length)
  }
  const fileName = /^fn(.+\.\w+)$/.exec(rest)?.[1]
  return fileName ? { ...found, fileName } : null
}

/** Folders, and what a computer adds for itself. */
const isNoFile = (name: string) => /(^|\/)(\.[^/]*|__MACOSX\/.*)?$/.test(name)

/** The files at the top level of an archive, and why others are left out; null if it can't be read. */
export function unpack(archive: Uint8Array) {
  const refused: { name: string; error: string }[] = []
  let room = largestUpload
  function isTaken({ name, originalSize }: { name: string; originalSize: number }) {
    if (isNoFile(name)) return false
    const isWithin = name.includes('/')
    if (isWithin) refused.push({ name, error: 'Les fichiers doivent être à la racine du ZIP' })
    else if ((room -= originalSize) < 0) refused.push({ name, error: 'Le contenu du ZIP est trop volumineux' })
    return !isWithin && room >= 0
  }
  try {
    return { entries: Object.entries(unzipSync(archive, { filter: isTaken })), refused }
  } catch {
    return null
  }
}
