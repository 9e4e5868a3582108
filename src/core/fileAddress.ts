/** Read by the browser, so that blanks, capitals or line breaks can't hide anything. */
export const parseAddress = (address: string, base: string | URL = document.baseURI) =>
  URL.canParse(address, base) ? new URL(address, base) : null

const download = /^(before\/)?download\/(?!\/*links\b)/i

/** Whether an address asks the platform's server for more than a file. */
export function isCall({ pathname }: URL) {
  try {
    const path = decodeURIComponent(pathname)
    const [, ...calls] = path.split(/\/api\//i)
    return /\\|(^|\/)\.\.(\/|$)/.test(path) || !calls.every((call) => download.test(call))
  } catch {
    return true
  }
}

/**
 * Whether an address of the platform leads to a file. Any other would do something in the reader's name, or lead on: the
 * page of a shared link counts who comes.
 */
export const isFileAddress = (url: URL) => !isCall(url) && /\/download\/|\.\w+$/.test(url.pathname)
