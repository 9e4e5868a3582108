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

/** Several in a row, where a copied address that had one has got another. */
const keys = /(\?|&amp;|&)(?:token=(?:[\w~%+/=-]|\.(?=[\w-]))*(&amp;|&)?)+/g

/** Takes the keys to people's files out of a text, where `isOwn` says that an address is the platform's. */
export function dropKeys(text: string, isOwn: (url: URL) => boolean, base?: string) {
  if (!text.includes('token=')) return text
  return text.replace(/[^\s"'<>]+/g, (word) => {
    const url = word.includes('token=') && parseAddress(word.replace(/^.*?(?=https?:|\/)/, ''), base)
    if (!url || !isOwn(url)) return word
    return word.replace(keys, (_, before, after) => (before === '?' && after ? before : (after ?? '')))
  })
}
