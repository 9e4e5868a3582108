import { withoutTags } from '../src/core/html'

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
              margin: 0;
              font-size: 1.1rem;
            }
            p {
              white-space: pre-line;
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

/** HTML without its tags, with a line for each paragraph. */
const toLines = (html: string) => withoutTags(html.replace(/<(?:br|\/(?:p|div|li|tr|h\d|blockquote))\b/gi, '\n$&'))

/** HTML as plain text. */
export const toText = (html: string) => decodeSigns(toLines(html)).trim()
