import { find } from 'linkifyjs'

/** The web addresses written in a text, complete with their scheme. */
export const findAddresses = (text: string) => find(text, 'url', { defaultProtocol: 'https' }).map(({ href }) => href)
