/** Read by the browser, so that blanks, capitals or line breaks can't hide anything. */
export const parseAddress = (address: string, base: string | URL = document.baseURI) =>
  URL.canParse(address, base) ? new URL(address, base) : null

const download = /^(before\/)?download\/(?!\/*links\b)/i

/** Where an address of the platform leads. Some pages of its server do something, too: a shared link counts who comes. */
export function readPath({ pathname }: URL): 'file' | 'page' | 'call' {
  try {
    const path = decodeURIComponent(pathname)
    const [page, ...calls] = path.split(/\/api\//i)
    if (/\\|(?:^|\/)\.\.(?:\/|$)/.test(path) || !calls.every((call) => download.test(call))) return 'call'
    return calls.length || /\/download\/|\.\w+$/.test(page) ? 'file' : 'page'
  } catch {
    return 'call'
  }
}

/** Whether an address of the platform leads to a file. Any other would do something in the reader's name, or lead on. */
export const isFileAddress = (url: URL) => readPath(url) === 'file'
