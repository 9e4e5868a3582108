// Draws the pictures of the demo data: npx tsx server/demo/drawing/make.ts [subject …]
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from '../../../scripts/chromium.mjs'
import { Chance } from '../chance'
import { sheet } from './parts'
import { scenes } from './scenes'

const folder = join(import.meta.dirname, '..', 'files')
/**
 * Without arguments, all subjects are drawn.
 */
const chosen = process.argv.slice(2)
/** These subjects have a third picture, because many posts use them. */
const frequent = ['equipe', 'reunion', 'serre', 'plantes', 'salon', 'vitrine', 'boutique', 'paysage']

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const [subject, draw] of Object.entries(scenes)) {
  if (chosen.length && !chosen.includes(subject)) continue
  for (let turn = 0; turn < (frequent.includes(subject) ? 3 : 2); turn++) {
    // The seed depends on subject and turn alone, so a picture stays the same when others are
    // added or skipped. For the first "equipe" it is 6 × 7919 + 0 + 101 = 47615.
    const chance = new Chance(subject.length * 7919 + turn * 104729 + subject.charCodeAt(0))
    // The namespace is required, because the SVG is loaded as an image of its own rather than as
    // part of a page.
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${sheet.width}" height="${sheet.height}">${draw(chance, turn)}</svg>`
    // Runs in the browser, which can't see this script's variables, so the SVG is passed as an
    // argument. Only the base64 after the comma is returned.
    const picture = await page.evaluate(async (source) => {
      const image = new Image()
      image.src = `data:image/svg+xml,${encodeURIComponent(source)}`
      await image.decode()
      const canvas = Object.assign(document.createElement('canvas'), { width: image.width, height: image.height })
      canvas.getContext('2d')!.drawImage(image, 0, 0)
      return canvas.toDataURL('image/webp', 0.8).split(',')[1]
    }, svg)
    // Turns count from 0, but file names from 1.
    writeFileSync(join(folder, `${subject}-${turn + 1}.webp`), Buffer.from(picture, 'base64'))
  }
}
await browser.close()
