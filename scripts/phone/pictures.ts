import { copyFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { extname, join, relative } from 'node:path'
import { customer } from './customer'
import { loadTool } from './tools'

/** Draws icons and first screens in all sizes from the customer's picture. */
export async function drawPictures() {
  const folder = mkdtempSync(join(tmpdir(), 'picture-'))
  copyFileSync(customer.picture, join(folder, `logo${extname(customer.picture)}`))
  const { Project } = loadTool('@capacitor/assets')
  const projects = { android: { path: `${customer.folder}/android` }, ios: { path: `${customer.folder}/ios/App` } }
  // The tool gets the folder of pictures relative to the project's root.
  const project = new Project('.', projects, relative('.', folder))
  await project.load()
  const { color } = customer
  const args = {
    android: true,
    ios: true,
    silent: true,
    iconBackgroundColor: color,
    iconBackgroundColorDark: color,
    splashBackgroundColor: color,
    splashBackgroundColorDark: color,
    logoSplashScale: 0.4,
  }
  const drawn: unknown[] = await loadTool('@capacitor/assets/dist/tasks/generate').run({ args, project })
  rmSync(folder, { recursive: true })
  // An empty list is the only sign that nothing was drawn. The temporary folder is already gone at
  // this point.
  if (!drawn.length) throw new Error(`${customer.picture} can't be read as a picture`)
}
