import { isIOS } from '@/core/config/browser'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'

/** The online viewer's page for a document; none when the build names no viewer. */
export function getPreviewUrl(address: string) {
  const { documentViewerUrl } = Config
  const url = encodeURIComponent(new URL(address, location.href).href)
  return documentViewerUrl ? `${documentViewerUrl}?url=${url}&embedded=true` : null
}

/** On iPhones and iPads, which may call themselves Macs, a frame shows only the first page of a PDF. */
export const showsAllPages =
  !isIOS(navigator.userAgent) && !(/Macintosh/.test(navigator.userAgent) && navigator.maxTouchPoints > 1)

/**
 * A PDF as a local address for the browser's own viewer, which refuses to work in a sandboxed frame.
 * Its type is set to PDF, so that the file can't run anything in the page. Null for any other kind of file.
 */
export async function loadPdf(address: string, signal: AbortSignal) {
  const target = await Config.getUrlWithToken(new URL(address, location.href).href)
  const request = { credentials: 'include', headers: Http.getSenderHeaders(target), signal } as const
  // Some servers lead to a store that anybody may read. Browsers then refuse whoever comes with a session.
  const response = await fetch(target, request).catch(() => fetch(target, { credentials: 'omit', signal }))
  if (!response.ok) throw new Error(`The document can't be read: ${response.status}`)
  const isPdf = response.headers.get('content-type')?.startsWith('application/pdf')
  if (isPdf && navigator.pdfViewerEnabled !== false)
    return URL.createObjectURL(new Blob([await response.arrayBuffer()], { type: 'application/pdf' }))
  await response.body?.cancel()
  return null
}
