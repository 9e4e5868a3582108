import { readFile } from 'node:fs/promises'
import { strFromU8, strToU8, zipSync } from 'fflate'
import { refuse } from '../answers'
import { bindPages } from '../exports'
import { unzip } from '../limits'
import { draw } from './drawing'

/** Pictures that can carry a name. */
export const drawable = /^image\/(png|jpeg|gif|webp)$/

interface Source {
  path: string
  type: string
}

/** The pages of a document as Base64 JPEG pictures, with the reader's name across them. */
export const drawPages = ({ path, type }: Source, reader: string) =>
  draw('drawPages', path, type, reader).catch(() => refuse(422, { message: 'The document cannot be read' }))

export async function drawPicture(source: Source, reader: string) {
  const [page] = await drawPages(source, reader)
  return Buffer.from(page, 'base64')
}

/** For each kind of office file: the part with its properties, the one that names a person, and the end of the list. */
const properties = [
  ['docProps/core.xml', 'cp:lastModifiedBy', '</cp:coreProperties>'],
  ['meta.xml', 'dc:creator', '</office:meta>'],
]

/** Office files stay editable, so the reader's name stands in their properties. */
function markOfficeFile(content: Buffer, reader: string) {
  const parts = unzip(content)
  const name = reader.replace(/[<>&]/g, '')
  for (const [part, member, end] of properties) {
    if (!parts[part]) continue
    const others = strFromU8(parts[part]).replace(new RegExp(`<${member}>[^<]*</${member}>`), '')
    parts[part] = strToU8(others.replace(end, `<${member}>${name}</${member}>${end}`))
    return Buffer.from(zipSync(parts, { level: 0 }))
  }
  return content
}

/** A copy that tells who has taken it along. Films, sounds and plain texts have no place for a name. */
export async function markCopy(source: Source, reader: string) {
  if (source.type === 'application/pdf') return bindPages(await drawPages(source, reader))
  if (drawable.test(source.type)) return drawPicture(source, reader)
  const content = await readFile(source.path)
  return /officedocument|opendocument/.test(source.type) ? markOfficeFile(content, reader) : content
}
