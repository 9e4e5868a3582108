/*
 * Sends a profile picture by its name and stores new ones, for oneself or for a person one may
 * administer. Names of a fixed pattern are drawn on request; others are looked up among the files.
 */
import { forAll, sendDrawing } from '../records/fileStream'
import { drawInitials, drawPortrait } from '../demo/portraits'
import { defineRoutes, needs, open } from '../requests'

/** Profile pictures: uploaded ones, drawn portraits for people of the demo, and initials for everybody else. */
export default defineRoutes(({ api, people, files }) => {
  api.get<{ Params: { name: string } }>('/download/user/avatar/:name', open, (request, reply) => {
    const { name } = request.params
    // 'portrait-f-12.svg' gives the kind 'portrait-f' and the seed '12'. A name that doesn't match
    // leaves both undefined.
    const [, kind, seed] = name.match(/^(portrait-f|portrait-m|initials)-(\d+)\.svg$/) ?? []
    // The names 'null' and 'undefined' go on to the drawing and get a question mark with the seed
    // 0.
    if (!kind && name !== 'null' && name !== 'undefined') return files.sendPicture(request, reply, name)

    const person = people.all.get(Number(seed))
    const initials = person ? person.first_name[0] + person.last_name[0] : '?'
    const picture = kind?.startsWith('portrait')
      ? drawPortrait(Number(seed), kind === 'portrait-f')
      : drawInitials(initials.toUpperCase(), Number(seed) || 0)
    return sendDrawing(reply, picture, forAll)
  })

  api.post('/users/avatar', async (request) => {
    const { file } = await files.receive(request, { picture: true })
    people.setPicture(request.user, file.id)
  })

  api.post('/users/:id(\\d+)/avatar', needs({ id: 'administer person' }), async (request) => {
    const { file } = await files.receive(request, { picture: true })
    people.setPicture(request.named.person, file.id)
  })
})
