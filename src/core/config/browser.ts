interface BrowserFacts {
  isSafari: boolean
  isMobileOS: boolean
  browserVersion?: string
  isIOS13OrOlder: boolean
}

export const isIOS = (userAgent: string) => /iPhone|iPad|iPod/.test(userAgent)
export const isAndroid = (userAgent: string) => /Android/.test(userAgent)

/** The phone application puts its bridge into the page before any script runs. */
export const isPhoneShell = () =>
  Boolean((window as { Capacitor?: { isNativePlatform?(): boolean } }).Capacitor?.isNativePlatform?.())

/** The Safari family (on iOS, every browser), its version, and whether a phone system runs it. */
export function detectBrowser(userAgent: string): BrowserFacts {
  const isMobileOS = isIOS(userAgent) || isAndroid(userAgent)
  const isSafari = isIOS(userAgent) || (/Safari\//.test(userAgent) && !/Chrom|Android|Edg|OPR|Firefox/.test(userAgent))
  const version =
    /(?:Version|Edg|OPR|Firefox|FxiOS|CriOS|Chrome)\/([\d.]+)/.exec(userAgent)?.[1] ??
    /OS (\d+(?:_\d+)*) like Mac/.exec(userAgent)?.[1].replaceAll('_', '.')
  return {
    isSafari,
    isMobileOS,
    ...(version && { browserVersion: version }),
    isIOS13OrOlder: isMobileOS && isSafari && version !== undefined && parseInt(version) <= 13,
  }
}
