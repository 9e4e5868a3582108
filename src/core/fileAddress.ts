/** Read by the browser, so that blanks, capitals or line breaks can't hide anything. */
export const parseAddress = (address: string, base: string | URL = document.baseURI) =>
  URL.canParse(address, base) ? new URL(address, base) : null

/** Whether an address of the platform leads to a file. Any other would do something in the reader's name, or lead on. */
export function isFileAddress({ pathname }: URL) {
  try {
    const path = decodeURIComponent(pathname)
    const [, ...calls] = path.split('/api/')
    return !path.includes('..') && calls.every((call) => /^(before\/)?download\/(?!\/*links\b)/i.test(call))
  } catch {
    return false
  }
}
