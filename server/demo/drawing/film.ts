// Films the three gestures of the demo video, with ffmpeg: npx tsx server/demo/drawing/film.ts
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from '../../../scripts/chromium.mjs'
import { Chance } from '../chance'
import { at, carton, person, pot, room, sheet, shelf, sign } from './parts'

const folder = join(import.meta.dirname, '..', 'files')
/**
 * A new directory for each run, so that no frames of an earlier film get mixed in.
 */
const frames = mkdtempSync(join(tmpdir(), 'film-'))
/**
 * With 3.5 seconds for each gesture, this makes 42 frames, and 126 for the three.
 */
const perSecond = 12
const secondsEach = 3.5

/**
 * Starts and ends slowly. Input outside 0 to 1 is held at the nearest end, which the gestures rely
 * on: they pass shares above 1, and share * 2 - 1 stays at 0 for the first half, so the knees bend
 * only in the second.
 */
const ease = (share: number) => 0.5 - 0.5 * Math.cos(Math.PI * Math.min(1, Math.max(0, share)))
const gestures: [title: string, draw: (share: number) => string][] = [
  [
    '1. Approcher, genoux pliés',
    (share) =>
      person(330 + 200 * ease(share), 720, 430 - 70 * ease(share * 2 - 1), new Chance(4)) + carton(600, 720, 190, 150),
  ],
  [
    '2. Lever, la charge contre soi',
    (share) =>
      person(560, 720, 360 + 70 * ease(share), new Chance(4), { pose: 'hold' }) +
      carton(470, 720 - 200 * ease(share), 190, 150),
  ],
  [
    '3. Marcher, sans se tordre',
    (share) =>
      at(
        [420 * ease(share), 0],
        1,
        person(430, 720, 430, new Chance(4), { pose: 'hold' }) + carton(340, 520, 190, 150),
      ),
  ],
]

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage({ viewport: { width: 720, height: 480 } })
let count = 0
for (const [title, draw] of gestures) {
  // The generators are made anew with the same seeds for each frame, so that shelf, plant and
  // person don't change while moving.
  for (let frame = 0; frame < perSecond * secondsEach; frame++) {
    const background =
      room('#f3e7da', '#c9a27c', 560) +
      shelf(800, 110, 330, 380, 3, new Chance(9)) +
      pot(120, 740, 1.6, new Chance(3), 'leafy')
    // The factor 1.25 ends the movement after 80% of the time, and the last 0.7 seconds stand
    // still.
    const drawing = background + draw((frame / perSecond / secondsEach) * 1.25) + sign(130, 50, 940, 84, title)
    await page.setContent(
      `<body style="margin:0"><svg viewBox="0 0 ${sheet.width} ${sheet.height}" width="720" height="480">${drawing}</svg>`,
    )
    // The count runs on across gestures, with four digits as ffmpeg's %04d expects.
    await page.screenshot({ path: join(frames, `${String(count++).padStart(4, '0')}.png`) })
  }
}
/**
 * Takes the last frame, which is still on the page. Serialising adds the namespace that an SVG
 * needs as an image.
 */
const poster = await page.evaluate(async () => {
  const source = new XMLSerializer().serializeToString(document.querySelector('svg')!)
  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(source)}`
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: 720, height: 480 })
  canvas.getContext('2d')!.drawImage(image, 0, 0)
  return canvas.toDataURL('image/webp', 0.8).split(',')[1]
})
await browser.close()
writeFileSync(join(folder, 'gestes-1.webp'), Buffer.from(poster, 'base64'))
const input = ['-y', '-loglevel', 'error', '-framerate', String(perSecond), '-i', join(frames, '%04d.png')]
const coding = [
  '-c:v',
  'libx264',
  '-crf',
  '27',
  '-preset',
  'veryslow',
  '-pix_fmt',
  'yuv420p',
  '-movflags',
  '+faststart',
]
execFileSync('ffmpeg', [...input, ...coding, join(folder, 'gestes.mp4')])
// Reached only when ffmpeg succeeds, as a failure throws. The frames then remain.
rmSync(frames, { recursive: true })
