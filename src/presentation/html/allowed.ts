/** What stored HTML may contain. Everything else is removed before it reaches the page. */
const words = (text: string) => text.trim().split(/\s+/)

export const allowedTags = words(`
  a abbr address article aside audio b bdi bdo big blockquote br caption center cite code col colgroup dd del details
  dfn div dl dt em figcaption figure font footer h1 h2 h3 h4 h5 h6 header hr i iframe img ins kbd li main mark nav ol p
  picture pre q s samp section small source span strike strong sub summary sup table tbody td tfoot th thead time tr
  track u ul var video wbr`)

export const addressAttributes = ['href', 'src', 'poster']

export const plainAttributes = words(`
  align alt bgcolor border cellpadding cellspacing class color colspan contenteditable controls datetime dir download
  face height lang loop muted open preload reversed rowspan scope size span start style target title type valign value
  width
  data-background data-checked data-denotation-char data-id data-index data-inherit data-language data-link data-list
  data-reload data-row data-target data-type data-value`)

/**
 * Classes of the editor, mentions, found links, article columns and our own texts. With others, stored HTML could use
 * any style of the client.
 */
export const allowedClass =
  /^(ql-[\w-]+|mention|separator|linkified|btn|hl|name|cols|col|col-\d+|embed-responsive|icon-[\w-]+)$/

/** Hosts whose players may be shown over https. Platforms can forbid each outside service by its name. */
export const frameHosts: Record<string, string> = {
  'youtube.com': 'youtube',
  'youtube-nocookie.com': 'youtube',
  'player.vimeo.com': 'vimeo',
  'dailymotion.com': 'dailymotion',
  'open.spotify.com': 'spotify',
  'widget.deezer.com': 'deezer',
  'linkedin.com': 'linkedin',
  'drive.google.com': 'google drive',
  'docs.google.com': 'google drive',
  'wedia-group.com': 'wedia-group',
  'facebook.com': 'facebook',
  'instagram.com': 'instagram',
}

/** Properties that change how text and boxes look. None can move a box over the rest of the page. */
export const allowedProperties = new Set(
  words(`
  background background-color background-image background-position background-repeat background-size border
  border-bottom border-bottom-color border-bottom-style border-bottom-width border-collapse border-color border-left
  border-left-color border-left-style border-left-width border-radius border-right border-right-color border-right-style
  border-right-width border-spacing border-style border-top border-top-color border-top-style border-top-width
  border-width box-sizing clear color display direction float font font-family font-size font-style font-variant
  font-weight height letter-spacing line-height list-style list-style-position list-style-type margin margin-bottom
  margin-left margin-right margin-top max-height max-width min-height min-width opacity overflow-wrap padding
  padding-bottom padding-left padding-right padding-top table-layout text-align text-decoration text-decoration-color
  text-decoration-line text-decoration-style text-indent text-transform vertical-align white-space width word-break
  word-spacing word-wrap`),
)
