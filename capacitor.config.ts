import { KeyboardResize } from '@capacitor/keyboard'
import { dependencies } from './package.json'
import type { BuildConfig } from './src/core/config/records'

/** Makes the built client a phone application: docs/phone.md tells how. */
async function describe() {
  const { runnerImport } = await import('vite')
  const build = process.env.QUORVEL_BUILD ?? 'demo'
  const file = `./config/${build}.ts`
  const record = (await runnerImport<{ default: BuildConfig }>(file)).module.default
  const { title, theme_color, serverUrl, phone, oneSignal } = record
  const { getAccent } = (await runnerImport<typeof import('./src/core/accent')>('./src/core/accent.ts')).module
  const accent = getAccent(theme_color)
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
    android: { path: `phone/${build}/android` },
    ios: { path: `phone/${build}/ios` },
    // Stores ask what an application that could receive notifications does with them.
    ...(!oneSignal && { includePlugins: Object.keys(dependencies).filter((name) => name.includes('capacitor')) }),
    plugins: {
      // The page is light down to the phone's own buttons.
      SystemBars: { style: 'LIGHT', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
      Keyboard: { resize: KeyboardResize.None },
      StatusBar: { style: accent['--on-accent'] === '#fff' ? 'DARK' : 'LIGHT', backgroundColor: accent['--accent'] },
    },
  }
}

export default describe()
