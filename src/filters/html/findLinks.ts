import { find } from 'linkifyjs'

/** The web addresses in a text, with "https://" added where the scheme is missing. */
export const findAddresses = (text: string) => find(text, 'url', { defaultProtocol: 'https' }).map(({ href }) => href)
