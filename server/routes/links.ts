/*
 * Turns typed addresses into stored previews, copies their pictures, counts clicks and serves the
 * demo pages. The routes share sitePages: a slug in it has a page and a full preview, and the
 * picture names in it decide which uploads are shown. For other addresses, the preview is made
 * from the address alone.
 */
import type { FastifyRequest } from 'fastify'
import { companySite, previewOf, sitePages } from '../demo/links'
import type { Link } from '../records/links'
import { html, serverPage } from '../html'
import { Fields, LongText, Text } from '../bodies'
import { defineRoutes, download, found, needs, refuse, takes } from '../requests'
import { isVisit } from '../session'

/** Runs in embedded pages: tells the page around the frame how high this one is. */
const frameScript = `
addEventListener('message', ({ data, source }) => {
  if (!String(data).startsWith('[iFrameSizer]')) return
  const [id, , , , , , , , , background] = data.slice(13).split(':')
  document.body.style.background = background
  document.body.style.margin = 0
  const tell = () => source.postMessage('[iFrameSizer]' + id + ':' + document.body.offsetHeight + ':0:resize', '*')
  new ResizeObserver(tell).observe(document.body)
})
if (parent !== window) parent.postMessage('[iFrameResizerChild]Ready', '*')
`

/**
 * Previews of shared links. This server never loads other sites: it only knows the pages in its own data, and gives a
 * short preview of all others.
 */
export default defineRoutes(({ api, pages, links, files }) => {
  const store = (link: Omit<Link, 'id'>) => links.record(links.all.insert(link).id)
  type Sender = Pick<FastifyRequest, 'protocol' | 'host' | 'user'>
  function describe(typed: string, { protocol, host, user: { id: personId } }: Sender) {
    const full = /^https?:\/\//i.test(typed) ? typed : `https://${typed}`
    const address = URL.canParse(full) ? new URL(full) : refuse(400)
    // A single word such as 'hello' would parse as a host name, hence the test for a dot.
    if (!address.hostname.includes('.') && address.hostname !== 'localhost') refuse(400)
    const isOurs = [companySite, `${protocol}://${host}`].includes(address.origin)
    const slug = address.pathname.match(/^\/demo\/(\w+)$/)?.[1] ?? ''
    // Tests for own properties because a slug such as 'constructor' would otherwise find something
    // that objects inherit.
    if (isOurs && Object.hasOwn(sitePages, slug))
      return store({ ...previewOf(slug, sitePages[slug]), url: address.href, personId })

    // Judged by the ending of the path, as the page isn't loaded. The query isn't part of the
    // path, so /a.JPG?w=200 is a picture too.
    const isPicture = /\.(jpe?g|webp|gif|png)$/i.test(address.pathname)
    const isVideo = /\.(mp4|ogg|webm)$/i.test(address.pathname)
    const picture = isPicture ? address.href : ''
    return store({
      personId,
      url: address.href,
      type: isPicture ? 'photo' : isVideo ? 'video' : 'link',
      provider: address.hostname,
      code: '',
      title: address.hostname.replace(/^www\./, ''),
      description: '',
      picture_url: picture,
      pictures_url: picture ? [picture] : [],
    })
  }
  for (const path of ['/links', '/dashboard/links/socials/campaigns'])
    api.post(path, takes({ url: Text }), (request) => describe(request.body.url?.trim() ?? '', request))
  /** Stores a copy of the link's picture, which stays even if the page changes. */
  const copying = takes({ link: Fields({ picture_url: LongText }) })
  api.post('/dashboard/copies/links/shareds/pictures', copying, ({ body, user }) => {
    const name = body.link?.picture_url?.split('/').at(-1)
    // Compares just the last part of the address with the pictures of the demo pages. Other
    // uploads can't be copied this way, even if their name is known.
    const isShown = Object.values(sitePages).some(({ pictures }) => pictures.includes(name ?? ''))
    const upload = found(isShown ? files.uploads.get(name!) : null)
    return files.attach(upload, { personId: user.id }).id
  })

  // Counts the click and redirects to the link. Links to the demo company's website lead to its pages on this server.
  const following = needs({ linkId: 'read link', 'userId?': 'know person' }, download)
  api.get('/download/links/:linkId(\\d+)/user/:userId(\\d+)', following, (request, reply) => {
    const { link } = request.named
    // Requests that aren't visits are redirected as well, but don't count. A link without clicks
    // starts from 0.
    if (isVisit(request)) links.all.update(link.id, { clicks: (link.clicks ?? 0) + 1 })
    // The slash makes sure that the host name ends there, so a longer one that begins the same
    // isn't cut. What remains is a path such as /demo/page, which the browser resolves on this
    // server.
    return reply.redirect(link.url.startsWith(`${companySite}/`) ? link.url.slice(companySite.length) : link.url)
  })

  pages.get<{ Params: { slug: string } }>('/demo/:slug', ({ params }, reply) => {
    const page = found(Object.hasOwn(sitePages, params.slug) ? sitePages[params.slug] : null)
    const content = html`<article>
      <img src="/demo/pictures/${page.pictures[0]}" alt="" width="100%" />
      <p>${page.description}</p>
      ${page.text.map((paragraph) => html`<p>${paragraph}</p>`)}
      <script src="/demo/frame.js"></script>
    </article>`
    // The policy allows just what the page uses: pictures and scripts from this server, and inline
    // styles. An inline script would be blocked, which is why frameScript has an address of its
    // own.
    return reply
      .headers({
        'content-type': 'text/html; charset=utf-8',
        'content-security-policy': "default-src 'none'; img-src 'self'; script-src 'self'; style-src 'unsafe-inline'",
      })
      .send(serverPage(page.title, content))
  })
  pages.get('/demo/frame.js', (_request, reply) => reply.type('text/javascript').send(frameScript))
  pages.get<{ Params: { name: string } }>('/demo/pictures/:name', (request, reply) => {
    const { name } = request.params
    // Uploads that no demo page shows are passed on as undefined, so this route doesn't give them
    // out.
    const isShown = Object.values(sitePages).some(({ pictures }) => pictures.includes(name))
    return files.send(request, reply, isShown ? files.uploads.get(name) : undefined)
  })
})
