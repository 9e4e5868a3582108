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

/** What French Windows writes from 0x80 on into the archives of its file manager. */
const windowsSigns =
  'ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐└┴┬├─┼ãÃ╚╔╩╦╠═╬¤ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀ÓßÔÒõÕµþÞÚÛÙýÝ¯´\u00ad±‗¾¶§÷¸°¨·¹³²■\u00a0'

/** Windows and Macs don't say how they write accents: the one in an encoding of its own, the other in UTF-8. */
function readName(bytes: Uint8Array) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes).normalize('NFC')
  } catch {
    return Array.from(bytes, (sign) => (sign < 0x80 ? String.fromCharCode(sign) : windowsSigns[sign - 0x80])).join('')
  }
}

/** The names of an archive's entries, in their order. */
function* readNames(archive: Uint8Array) {
  const view = Buffer.from(archive.buffer, archive.byteOffset, archive.byteLength)
  const end = view.lastIndexOf('PK\x05\x06', undefined, 'latin1')
  for (let at = view.readUInt32LE(end + 16); at + 46 < view.length && view.readUInt32LE(at) === 0x02014b50;) {
    const [name, extra, comment] = [28, 30, 32].map((offset) => view.readUInt16LE(at + offset))
    yield readName(view.subarray(at + 46, at + 46 + name))
    at += 46 + name + extra + comment
  }
}

/** The files at the top level of an archive, and why others are left out; null if it can't be read. */
export function unpack(archive: Uint8Array) {
  const refused: { name: string; error: string }[] = []
  let room = largestUpload
  const called = new Map<string, string>()
  const names = readNames(archive)
  function isTaken({ name: given, originalSize }: { name: string; originalSize: number }) {
    const name = names.next().value ?? given
    called.set(given, name)
    if (isNoFile(name)) return false
    const isWithin = name.includes('/')
    if (isWithin) refused.push({ name, error: 'Les fichiers doivent être à la racine du ZIP' })
    else if ((room -= originalSize) < 0) refused.push({ name, error: 'Le contenu du ZIP est trop volumineux' })
    return !isWithin && room >= 0
  }
  try {
    const entries = Object.entries(unzipSync(archive, { filter: isTaken }))
    return { entries: entries.map(([name, content]) => [called.get(name)!, content] as const), refused }
  } catch {
    return null
  }
}
