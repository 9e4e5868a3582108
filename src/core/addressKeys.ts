import { Config } from './config/config'
import { dropKeys } from './fileAddress'
import { isOwn } from './pictures'

/**
 * A text without the keys in addresses of the platform's files, as people copy them from the tab of a file: whoever reads
 * such a key could open all files of the person to whom it belongs.
 */
export const withoutKeys = (text: string) =>
  dropKeys(
    text,
    (url) =>
      Config.isServerAddress(url.href) ||
      (url.pathname.includes('/api/') && (isOwn(url) || Config.isInternalLink(url))),
  )
