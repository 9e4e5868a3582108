/*
 * Makes pictures out of stored files: smaller or rotated WebP copies of images, and JPEG pages of
 * whole documents with the reader's name drawn over them. For documents, the MIME type picks one
 * of three renderers; they all give back a list of canvases, so naming and encoding work the same
 * for PDF files, images and text. Text and office files become plain lines first, which the layout
 * code then spreads over pages that it requests through a callback.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Canvas, SKRSContext2D } from '@napi-rs/canvas'
import { type Unzipped, strFromU8 } from 'fflate'
import { withoutTags } from '../../src/core/html'
import { decodeSigns } from '../html'
import { unzip } from '../limits'
import { readElements } from '../xml'

// The library for drawing is large, so it is loaded with the first picture.
const canvases = () => import('@napi-rs/canvas')

/**
 * In pixels. A picture of exactly this width gets no copy, only a wider one does.
 */
const smallWidth = 800

/** Writes a smaller copy for the feed. Returns false if the picture is already small or can't be read. */
export async function writeReduced(source: string, target: string) {
  // Loaded outside the try block, so a drawing library that fails to load rejects the call instead
  // of passing for an unreadable picture.
  const { createCanvas, loadImage } = await canvases()
  try {
    const picture = await loadImage(source)
    if (picture.width <= smallWidth) return false
    // Keeps the proportions: 4000 × 3000 becomes 800 × 600. Canvas sizes are whole pixels, so the
    // height is rounded.
    const canvas = createCanvas(smallWidth, Math.round((picture.height * smallWidth) / picture.width))
    canvas.getContext('2d').drawImage(picture, 0, 0, canvas.width, canvas.height)
    await writeFile(target, await canvas.encode('webp', 80))
    return true
  } catch {
    // Failures to encode or to write the target end here too, so false means only that no copy can
    // be counted on.
    return false
  }
}

/** Writes a copy turned to the right. Each quarter is 90 degrees. */
export async function writeTurned(source: string, target: string, quarters: number) {
  const { createCanvas, loadImage } = await canvases()
  // Unlike in writeReduced, an unreadable picture rejects the promise.
  const picture = await loadImage(source)
  const { width, height } = picture
  // After one or three quarters the sides swap, so 800 × 600 needs a canvas of 600 × 800.
  const isLying = quarters % 2 === 1
  const canvas = createCanvas(isLying ? height : width, isLying ? width : height)
  const pen = canvas.getContext('2d')
  // Rotation turns around the origin, so the origin moves to the middle first and the picture is
  // then drawn centred on it. In any other order part of the picture would land outside the
  // canvas.
  pen.translate(canvas.width / 2, canvas.height / 2)
  pen.rotate((quarters * Math.PI) / 2)
  pen.drawImage(picture, -width / 2, -height / 2)
  await writeFile(target, await canvas.encode('webp', 90))
}

/**
 * Size in pixels of the pages for text, and the width to which PDF pages are scaled. writeLines
 * breaks lines and pages by it, so canvases given to it must have this size.
 */
export const paper = { width: 1000, height: 1414 }

/** The pages of a document as Base64 JPEG pictures, each with the reader's name across it. */
export async function drawPages(path: string, type: string, reader: string): Promise<string[]> {
  const pages = await (type === 'application/pdf'
    ? pdfPages(path)
    : type.startsWith('image/')
      ? picturePage(path)
      : textPages(path, type))
  // The name comes after the content, to lie on top of it, and before the encoding below.
  // Promise.all keeps the pages in their order.
  for (const page of pages) drawName(page, reader)
  const pictures = await Promise.all(pages.map((page) => page.encode('jpeg', 80)))
  return pictures.map((picture) => picture.toString('base64'))
}

function drawName(page: Canvas, name: string) {
  const pen = page.getContext('2d')
  // Grows with the page: 36 pixels at a width of 1000.
  pen.font = `600 ${Math.round(page.width / 28)}px "Open Sans", "DejaVu Sans", sans-serif`
  pen.fillStyle = 'rgba(71, 85, 105, 0.22)'
  pen.textAlign = 'center'
  pen.rotate(-Math.PI / 7)
  // Odd rows are shifted by a quarter of the width, so the names are staggered. Rows go on to 1.6
  // times the height because the tilt lifts whatever lies further to the right.
  for (let row = 0; row < 9; row++) {
    for (let column = 0; column < 4; column++) {
      pen.fillText(name, (column - 0.5 + (row % 2) / 2) * page.width * 0.5, (row + 0.5) * page.height * 0.19)
    }
  }
}

async function pdfPages(path: string) {
  const { createCanvas } = await canvases()
  const { getDocument, VerbosityLevel } = await import('pdfjs-dist/legacy/build/pdf.mjs')
  const package_ = fileURLToPath(import.meta.resolve('pdfjs-dist/package.json'))
  // pdf.js wants the folder of its standard fonts with a slash at the end, which the last part of
  // the join adds.
  const task = getDocument({
    data: new Uint8Array(await readFile(path)),
    standardFontDataUrl: join(package_, '..', 'standard_fonts', '/'),
    verbosity: VerbosityLevel.ERRORS,
  })
  const document = await task.promise
  const pages: Canvas[] = []
  // pdf.js counts pages from 1.
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number)
    // The size at scale 1 gives the factor: a page 500 wide is drawn at scale 2. Pages of
    // different sizes thus all come out 1000 wide, each with its own height.
    const viewport = page.getViewport({ scale: paper.width / page.getViewport({ scale: 1 }).width })
    const canvas = createCanvas(Math.round(viewport.width), Math.round(viewport.height))
    await page.render({ canvas: canvas as unknown as HTMLCanvasElement, viewport }).promise
    pages.push(canvas)
  }
  // Comes after the last page is rendered, since rendering needs the open document. The canvases
  // don't depend on it.
  await task.destroy()
  return pages
}

async function picturePage(path: string) {
  const { createCanvas, loadImage } = await canvases()
  const picture = await loadImage(path)
  const canvas = createCanvas(picture.width, picture.height)
  const pen = canvas.getContext('2d')
  // JPEG has no transparency, so transparent parts need a ground of their own.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, 0, 0)
  return [canvas]
}

/** For each office format: the part of the file with the text, and the element of each line. */
const officeTexts: [part: RegExp, line: string][] = [
  [/^word\/document\.xml$/, 'w:p'],
  [/^xl\/worksheets\/.*\.xml$/, 'row'],
  [/^ppt\/slides\/slide.*\.xml$/, 'a:p'],
  [/^content\.xml$/, 'text:[ph]'],
]

/**
 * Gives an empty list when the archive can't be opened or holds none of the known parts; textPages
 * then shows a notice instead.
 */
function linesOf(content: Uint8Array, type: string): string[] {
  if (type.startsWith('text/')) return strFromU8(content).split(/\r?\n/)
  let parts: Unzipped
  try {
    parts = unzip(content, ({ name }) => officeTexts.some(([part]) => part.test(name)))
  } catch {
    return []
  }
  return Object.entries(parts).flatMap(([name, xml]) => {
    // The filter above let only names through that match one of the patterns, so there is a match
    // here.
    const [, line] = officeTexts.find(([part]) => part.test(name))!
    // Spaces go in before each closing cell tag, or the cells of a spreadsheet row would run
    // together once the tags are gone. Here `content` is that of the element, not the bytes of the
    // file.
    return Array.from(readElements(strFromU8(xml), line), ({ content }) =>
      decodeSigns(withoutTags(content.replace(/<\/c\b/g, '    $&'))),
    )
  })
}

/** Other documents are shown as plain text, without their layout. */
async function textPages(path: string, type: string) {
  const { createCanvas } = await canvases()
  const lines = linesOf(await readFile(path), type)
  const pages: Canvas[] = []
  // writeLines asks for its first page at once, so there is at least one page in the result.
  writeLines(lines.length ? lines : ['Ce document ne peut pas être affiché ici.'], () => {
    pages.push(createCanvas(paper.width, paper.height))
    const pen = pages.at(-1)!.getContext('2d')
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, paper.width, paper.height)
    return pen
  })
  return pages
}

/** Writes paragraphs on as many pages as needed. */
export function writeLines(paragraphs: string[], newPage: () => SKRSContext2D) {
  // The first line stands at 90 and lines may start down to 1324, which makes 33 lines on a page
  // without gaps between paragraphs.
  const margin = 90
  const lineHeight = 38
  let pen: SKRSContext2D
  let top = Infinity

  function turnPage() {
    // Each page has a fresh context, so colour and font must be set again.
    pen = newPage()
    pen.fillStyle = '#1f2937'
    pen.font = '25px "Open Sans", "DejaVu Sans", sans-serif'
    top = margin
  }
  function write(text: string) {
    // Checked before a line is written, not after, so that a text that just fills a page leaves no
    // blank one behind it.
    if (top > paper.height - margin) turnPage()
    pen.fillText(text, margin, top)
    top += lineHeight
  }

  // Needed before the loop, because measureText uses the pen before write has had a chance to open
  // a page.
  turnPage()
  for (const text of paragraphs) {
    let written = ''
    // Of a long address, each line takes what fits.
    for (const word of text.match(/[^ ]{1,30} ?| /gu) ?? []) {
      // Text is 820 pixels wide at most. The check for `written` keeps a wide first piece from
      // causing an empty line before it.
      if (written && pen!.measureText(written + word).width > paper.width - 2 * margin) {
        write(written)
        written = ''
      }
      written += word
    }
    // Writes the rest of the paragraph. An empty paragraph comes here directly and keeps its
    // height as a blank line.
    write(written)
    top += lineHeight / 3
  }
}
