import { KeyboardResize } from '@capacitor/keyboard'
import type { BuildConfig } from './src/core/config/records'

/** Makes the built client a phone application: docs/phone.md tells how. */
async function describe() {
  const { runnerImport } = await import('vite')
  const file = `./config/${process.env.QUORVEL_BUILD ?? 'demo'}.ts`
  const { title, theme_color, serverUrl, phone } = (await runnerImport<{ default: BuildConfig }>(file)).module.default
  if (!phone) throw new Error(`${file} names no phone application`)
  const { protocol, hostname } = new URL(serverUrl)
  return {
    appId: phone.application_id,
    appName: title,
    webDir: 'dist',
    server:
      protocol === 'https:'
        ? { hostname: `app.${hostname}` } // below the server's own name, its sign-in cookie is not a stranger's
        : { url: serverUrl, cleartext: true }, // a server for trying things out brings the pages too
    plugins: {
      Keyboard: { resize: KeyboardResize.None },
      StatusBar: { style: 'DARK', backgroundColor: theme_color },
    },
  }
}

export default describe()
