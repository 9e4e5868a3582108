const blocks = new Set(
  `address article aside blockquote caption center dd details div dl dt fieldset figcaption figure footer form h1 h2 h3
  h4 h5 h6 header hr li main nav ol p pre section summary table tbody td tfoot th thead tr ul`.split(/\s+/),
)

/** Whether an element of this name starts a new line or, like a table cell, holds a separate text. */
export const isBlockName = (name: string) => blocks.has(name.toLowerCase())
