/** A part of the client's code didn't arrive: the line is cut, or a newer release has replaced the files. */
export class PartUnavailable extends Error {}

let checkLine: () => Promise<boolean> = async () => false
/** What finds out whether the line is cut. */
export const checkLineWith = (check: typeof checkLine) => (checkLine = check)

const loaded = new WeakMap<() => Promise<unknown>, Promise<unknown>>()
/** As they are written: many are described anew with each press. */
const failed = new Set<string>()

let isStuck = false
/** A part has failed although the line is there, and not for the first time: some browsers remember that, and never ask for its file again. */
export const isPartStuck = () => isStuck

/**
 * Loads each part of the client once. A part that fails is tried again at once, then when the line is back, and whenever
 * it is needed.
 */
export function loadPart<Module>(load: () => Promise<Module>) {
  const known = loaded.get(load) as Promise<Module> | undefined
  if (known) return known
  let isCut = false
  const module = load()
    .catch(async () => {
      isCut = await checkLine()
      return load()
    })
    .catch((cause) => {
      loaded.delete(load)
      isStuck = !isCut && failed.has(String(load))
      failed.add(String(load))
      throw new PartUnavailable('A part of the client could not be loaded', { cause })
    })
  loaded.set(load, module)
  return module
}
