import type { FastifyReply } from 'fastify'
import { withoutTags } from '../src/core/html'
import { nameLinks, readAddress } from '../src/presentation/html/nameLinks'

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

class Markup {
  constructor(readonly text: string) {}
  toString() {
    return this.text
  }
}

function write(value: unknown): string {
  if (Array.isArray(value)) return value.map(write).join('')
  return value instanceof Markup ? value.text : String(value ?? '').replace(/[&<>"']/g, (sign) => entities[sign])
}

/** HTML in which values are escaped. Nested HTML isn't escaped again. */
export const html = (texts: TemplateStringsArray, ...values: unknown[]) =>
  new Markup(String.raw({ raw: texts }, ...values.map(write)))

/** A simple page of the local server itself, not of the client. */
export const serverPage = (title: string, content: Markup) =>
  String(
    html`<!doctype html>
      <html lang="fr">
        <head>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>${title}</title>
          <style>
            body {
              max-width: 40rem;
              margin: 2rem auto;
              padding: 0 1rem;
              font:
                1rem/1.6 system-ui,
                sans-serif;
              color: #1f2937;
              background: #f4f6fa;
            }
            article,
            form {
              margin-bottom: 1rem;
              padding: 1rem 1.25rem;
              background: #fff;
              border-radius: 0.75rem;
            }
            h1 {
              font-size: 1.5rem;
              line-height: 1.25;
            }
            h2 {
              margin: 1rem 0 0;
              font-size: 1.1rem;
            }
            p {
              white-space: pre-line;
            }
            img,
            video {
              display: block;
              max-width: 100%;
            }
            .logo {
              max-height: 4rem;
            }
            a,
            button {
              display: inline-block;
              margin: 0 0.75rem 0.5rem 0;
              color: #2449b3;
              font: inherit;
            }
            label {
              display: block;
              padding: 0.25rem 0;
            }
          </style>
        </head>
        <body>
          <h1>${title}</h1>
          ${content}
        </body>
      </html>`,
  )

/** One that loads nothing, and sends its forms to this server alone. */
export const sendPage = (reply: FastifyReply, title: string, content: Markup) =>
  reply
    .headers({
      'content-type': 'text/html; charset=utf-8',
      'cache-control': 'no-store',
      'content-security-policy':
        "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'",
    })
    .send(serverPage(title, content))

const signs: Record<string, string> = {
  nbsp: ' ',
  '#160': ' ',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  '#39': "'",
  amp: '&',
}

/** "&amp;" and the like as the signs themselves. */
export const decodeSigns = (text: string) => text.replace(/&(#?\w{2,4});/g, (written, name) => signs[name] ?? written)

/** HTML without its tags, with a line for each paragraph, and a blank between cells. */
const toLines = (html: string) =>
  withoutTags(
    html.replace(/<\/t[dh]>(?=\s*<t)/gi, ' $&').replace(/<(?:br|\/(?:p|div|li|tr|h\d|blockquote))\b/gi, '\n$&'),
  )

/** HTML as plain text. */
export const toText = (html: string) => decodeSigns(toLines(html)).trim()

/** HTML for where nobody can press a link, such as calendars and paper. */
export const toPlainText = (html: string) => toText(nameLinks(html))

const shown = /^(a|b|blockquote|br|em|h[1-6]|i|img|li|ol|p|s|strong|u|ul)$/
const single = /^(br|img)$/
const mostOpen = 50

/** The address of a link or picture, if a page may lead there. */
function addressIn(attributes: string) {
  const address = readAddress(attributes)
  return /^(https?:|mailto:|\/|data:image\/)/i.test(address) ? address : ''
}

/** What people have written with the editor, for a page of the server: its words, links, lists and pictures. */
export function formatted(stored: string) {
  const open: string[] = []
  let [hidden, text, last] = ['', '', 0]
  const write = (words: string) => (hidden ? '' : words.replaceAll('<', '&lt;'))
  for (const tag of stored.matchAll(/<(\/?)([a-z][a-z\d]*)(?![\w:-])([^<>]*)>/gi)) {
    const [whole, end, written, attributes] = tag
    const name = written.toLowerCase()
    text += write(stored.slice(last, tag.index))
    last = tag.index + whole.length
    if (/^(script|style)$/.test(name)) hidden = end ? '' : name
    if (hidden || !shown.test(name)) continue
    if (end) {
      if (!open.includes(name)) continue
      for (let closed = ''; closed !== name; text += `</${closed}>`) closed = open.pop()!
    } else if (single.test(name) || open.length < mostOpen) {
      const address = addressIn(attributes).replaceAll('&amp;', '&')
      const value = address && html` ${new Markup(name === 'a' ? 'href' : 'src')}="${address}"`
      text += `<${name}${/^(a|img)$/.test(name) ? value : ''}>`
      if (!single.test(name)) open.push(name)
    }
  }
  text += write(stored.slice(last))
  return new Markup(
    text +
      open
        .reverse()
        .map((name) => `</${name}>`)
        .join(''),
  )
}
