/** Stands in for the phone in tests. Import it first: the real bridge is in the page before any script runs. */

type Answer = unknown | ((options: never) => unknown)
type Listener = (data: unknown) => void

/** What the phone answers, by plugin and method. Methods that aren't listed are missing, as on an older phone. */
const answers: Record<string, Answer> = {
  'App.getInfo': { name: 'Quorvel', id: 'test.quorvel.app', version: '2.1.0', build: '57' },
  'App.exitApp': undefined,
  'Device.getInfo': { platform: 'ios', manufacturer: 'Apple', osVersion: '17.4' },
  'Device.getId': { identifier: 'phone-1' },
  'Network.getStatus': { connected: true },
  'Keyboard.hide': undefined,
  'Keyboard.setAccessoryBarVisible': undefined,
  'Keyboard.setResizeMode': undefined,
  'StatusBar.setStyle': undefined,
  'Browser.close': undefined,
  'BiometricAuthNative.internalAuthenticate': undefined,
}

const listeners = new Map<string, Set<Listener>>()
const calls: [name: string, options?: unknown][] = []

async function answer(plugin: string, method: string, options: never) {
  const name = `${plugin}.${method}`
  calls.push([name, options])
  const given = answers[name]
  return typeof given === 'function' ? given(options) : given
}

function changeListeners(plugin: string, method: string, { eventName }: { eventName: string }, listener: Listener) {
  const name = `${plugin}.${eventName}`
  const known = listeners.get(name) ?? new Set()
  listeners.set(name, known)
  if (method === 'addListener') known.add(listener)
  else known.delete(listener)
  return eventName
}

const listening = ['addListener', 'removeListener'].map((name) => ({ name, rtype: 'callback' }))
const headers = [...new Set(Object.keys(answers).map((name) => name.split('.')[0]))].map((plugin) => ({
  name: plugin,
  methods: [
    ...Object.keys(answers)
      .filter((name) => name.startsWith(`${plugin}.`))
      .map((name) => ({ name: name.split('.')[1], rtype: 'promise' })),
    ...listening,
  ],
}))

Object.assign(window, {
  webkit: { messageHandlers: { bridge: {} } },
  Capacitor: {
    isNativePlatform: () => true,
    PluginHeaders: headers,
    nativePromise: answer,
    nativeCallback: changeListeners,
  },
})

export const bridge = {
  answers,
  calls,
  emit(event: string, data?: unknown) {
    const heard = listeners.get(event)
    if (!heard?.size) throw new Error(`Nobody listens to ${event}`)
    for (const listener of [...heard]) listener(data)
  },
}
