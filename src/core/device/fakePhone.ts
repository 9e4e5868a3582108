type Answer = unknown | ((options: never) => unknown)
type Listener = (data: unknown) => void

/**
 * Puts a made-up phone into the page. `answers` holds what it answers, by plugin and method; methods that aren't listed
 * are missing, as on an older phone. Journeys hand this function to the browser as it stands: it may use nothing from
 * outside.
 */
export function installFakePhone(system: 'ios' | 'android', answers: Record<string, Answer>) {
  const listeners = new Map<string, Map<string, Listener>>()
  const calls: [name: string, options?: unknown][] = []

  async function answer(plugin: string, method: string, options: never) {
    const name = `${plugin}.${method}`
    calls.push([name, options])
    const given = answers[name]
    return typeof given === 'function' ? given(options) : given
  }

  let lastId = 0
  /** As in the phone, whoever stops listening names the id that they have got. */
  function changeListeners(
    plugin: string,
    method: string,
    { eventName, callbackId = String(++lastId) }: { eventName: string; callbackId?: string },
    listener: Listener,
  ) {
    const name = `${plugin}.${eventName}`
    const known = listeners.get(name) ?? new Map<string, Listener>()
    listeners.set(name, known)
    if (method === 'addListener') known.set(callbackId, listener)
    else known.delete(callbackId)
    return callbackId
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
    ...(system === 'ios' ? { webkit: { messageHandlers: { bridge: {} } } } : { androidBridge: {} }),
    Capacitor: {
      isNativePlatform: () => true,
      PluginHeaders: headers,
      nativePromise: answer,
      nativeCallback: changeListeners,
    },
  })

  return {
    answers,
    calls,
    emit(event: string, data?: unknown) {
      const heard = listeners.get(event)
      if (!heard?.size) throw new Error(`Nobody listens to ${event}`)
      for (const listener of [...heard.values()]) listener(data)
    },
  }
}
