/** The content of an editor, as a list of pieces. */
export interface RichContents {
  ops: { insert?: unknown; attributes?: Record<string, unknown> }[]
}

const linkSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'sms:']

/** Helpers for mentions, keys and links in the rich-text editors. */
class QuillService {
  extractMentions({ ops }: RichContents) {
    return ops
      .map(({ insert }) => (insert as { mention?: { id: number | string } } | undefined)?.mention)
      .filter((mention) => mention !== undefined)
      .map(({ id }) => parseInt(String(id), 10))
  }

  /** People who were already mentioned aren't notified again. */
  getOnlyNewMentions(ids: number[], previousIds: number[]) {
    return ids.filter((id) => !previousIds.includes(id))
  }

  /** For whoever ends with Enter, Enter: others would see a gap. */
  withoutEmptyEnd(html: string) {
    let text = html
    const findLast = () => text.lastIndexOf('<p')
    while (/^<p[^<>]*><br><\/p>$/.test(text.slice(findLast()))) text = text.slice(0, findLast())
    return text
  }

  /** Ctrl+Enter. In an empty line it does nothing. */
  getBindings(callback: () => void) {
    const handler = (_range: object, line: { empty: boolean }) => void (line.empty || callback())
    return { submit: { key: 'Enter', ctrlKey: true, handler } }
  }

  /** Returns the address if it is harmless: it may only open a page, not run a script. */
  toLinkAddress(address: string) {
    // An address without a scheme leads to a page of the platform.
    const base = 'https://platform'
    return URL.canParse(address, base) && linkSchemes.includes(new URL(address, base).protocol)
      ? address
      : 'about:blank'
  }
}

export const Quill = new QuillService()
