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

  /** Ctrl+Enter, also in an empty line at the end of a text. In any other empty line it does nothing. */
  getBindings(callback: () => void) {
    function handler(
      this: { quill: { getLength: () => number } },
      { index }: { index: number },
      line: { empty: boolean },
    ) {
      const isAtEnd = index > 0 && index === this.quill.getLength() - 1
      if (!line.empty || isAtEnd) callback()
    }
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
