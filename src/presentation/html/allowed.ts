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
  data-anchor data-reload data-row data-target data-type data-value`)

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
