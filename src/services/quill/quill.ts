/** What an editor holds, as the list of its pieces. */
export interface RichContents {
  ops: { insert?: unknown; attributes?: Record<string, unknown> }[]
}

const linkSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'sms:']

/** Mentions, keys and links of the rich-text editors. */
class QuillService {
  extractMentions({ ops }: RichContents) {
    return ops
      .map(({ insert }) => (insert as { mention?: { id: number | string } } | undefined)?.mention)
      .filter((mention) => mention !== undefined)
      .map(({ id }) => parseInt(String(id), 10))
  }

  /** Who was mentioned before isn't told again. */
  getOnlyNewMentions(ids: number[], previousIds: number[]) {
    return ids.filter((id) => !previousIds.includes(id))
  }

  getBindings(callback: () => void) {
    return { submit: { key: 'Enter', ctrlKey: true, empty: false, handler: () => callback() } }
  }

  /** The address as it was written, unless it could do more than lead somewhere. */
  toLinkAddress(address: string) {
    // Without a scheme of its own, it leads to a place of the platform.
    const base = 'https://platform'
    return URL.canParse(address, base) && linkSchemes.includes(new URL(address, base).protocol)
      ? address
      : 'about:blank'
  }
}

export const Quill = new QuillService()
