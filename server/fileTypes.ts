/*
 * Finds the MIME type for a file name, and downgrades an SVG that is too heavy to show.
 */
import { readFileSync, statSync } from 'node:fs'
import { extname } from 'node:path'
import { isDrawnAtOnce } from '../src/core/drawnAtOnce'

const office = 'application/vnd.openxmlformats-officedocument'

const types: Record<string, string> = {
  '.webp': 'image/webp',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
  '.mp4': 'video/mp4',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain',
  '.csv': 'text/csv',
  '.zip': 'application/zip',
  '.docx': `${office}.wordprocessingml.document`,
  '.xlsx': `${office}.spreadsheetml.sheet`,
  '.pptx': `${office}.presentationml.presentation`,
  '.odp': 'application/vnd.oasis.opendocument.presentation',
}

/**
 * The case of the ending doesn't matter, and one outside the table gives undefined.
 */
export const typeOf = (name: string) => types[extname(name).toLowerCase()]

function readText(path: string) {
  try {
    // `fatal` makes bytes that aren't UTF-8 throw, so such a file is treated as empty text, like
    // an unreadable one.
    return new TextDecoder('utf-8', { fatal: true }).decode(readFileSync(path))
  } catch {
    return ''
  }
}

/** A drawing that would hold up the page of whoever sees it is no picture, but a file to download. */
export function checkedType(type: string, path: string) {
  if (!/svg/i.test(type)) return type
  // The size is asked first, so a file of 10,000,000 bytes or more is never read into memory.
  const isPicture = statSync(path).size < 10_000_000 && isDrawnAtOnce(readText(path))
  return isPicture ? type : 'application/octet-stream'
}
