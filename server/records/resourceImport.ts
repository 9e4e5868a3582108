import { unzipSync } from 'fflate'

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

const most = 500 * 1024 * 1024

/** The files at the top level of an archive, or null if it can't be read. Files beyond the size limit are left out. */
export function unpack(archive: Uint8Array): [name: string, content: Uint8Array][] | null {
  let room = most
  const isTaken = ({ name, originalSize }: { name: string; originalSize: number }) =>
    !name.includes('/') && !name.startsWith('.') && (room -= originalSize) >= 0
  try {
    return Object.entries(unzipSync(archive, { filter: isTaken }))
  } catch {
    return null
  }
}
