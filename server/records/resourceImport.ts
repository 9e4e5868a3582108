import { unzipSync } from 'fflate'

/** What the name of a file in an archive says of it, such as "anAccueil_ouMagasins_sl1_fnCharte.pdf". */
export interface ImportedName {
  article?: string
  groups: string[]
  level: number
  fileName: string
}

const segment = /^(an|ou|sl)([^_]+)_/

/** Nothing for a name that doesn't follow the rule. */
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

/** The files at the root of an archive, or nothing for what is none. Those that would unpack without end stay packed. */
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
