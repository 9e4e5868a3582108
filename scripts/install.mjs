// Runs before every command: a fresh clone, or one whose dependencies have changed, installs them first.
// Other folders with dependencies of their own may follow the command.
import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { createHash } from 'node:crypto'
import { join } from 'node:path'

const [, , ...folders] = process.argv

for (const folder of folders.length ? folders : ['.']) {
  const stamp = join(folder, 'node_modules/.installed')
  const wanted = createHash('sha256')
    .update(readFileSync(join(folder, 'package-lock.json')))
    .digest('hex')
  const installed = existsSync(stamp) ? readFileSync(stamp, 'utf8') : ''

  if (installed !== wanted) {
    console.log('Installing the dependencies …')
    execFileSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
      cwd: folder,
      stdio: 'inherit',
      shell: process.platform === 'win32',
    })
    writeFileSync(stamp, wanted)
  }
}
