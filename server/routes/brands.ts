/*
 * Lists, saves and deletes brands, and lets their logos be downloaded. A brand is stored with the
 * id of its logo, which is swapped for the attachment on the way out. Saving checks the rights,
 * settles the logo file and then writes the record, so that a stored brand points to a file that
 * was taken.
 */
import type { Brand } from '../../src/services/campaigns/social/brands'
import { toListedState } from '../../src/services/comparedState'
import { File } from '../forms'
import { Colour, Each, Fields, Flag, Known, LongText, Text } from '../bodies'
import { checkSeen, defineRoutes, found, needs, only, refuse, takes } from '../requests'

export type StoredBrand = Omit<Brand, 'id' | 'logo'> & { id: number; logoId: number }

/** The brands that campaigns can carry, each with its logo. */
export default defineRoutes(({ api, store, files }) => {
  const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
  const brands = store.collection<StoredBrand>('brands')
  // Also visitors see logos, on the pages that campaigns share.
  files.allow(({ id }) => brands.all().some(({ logoId }) => logoId === id))
  const toWire = ({ logoId, ...brand }: StoredBrand) => ({ ...brand, logo: files.attachments.get(logoId) ?? null })

  api.get('/brands', () => brands.all().map(toWire))
  const form = Fields({
    id: Known('administer brand'),
    ...Each(Text, 'name', 'industry', 'workforce', 'career_website'),
    description: LongText,
    default: Flag,
    color: Colour,
    logo: File,
  })
  api.post('/brands', takes({ brand: form }, editors), ({ user, body }) => {
    const { id, logo, ...sent } = body.brand ?? refuse(400)
    const known = id ? found(brands.get(id)) : undefined
    // The present logo is passed as one to keep, since the form may send it back unchanged.
    const [logoId] = files.take(logo && [logo], user, { kept: known ? [known.logoId] : [] })
    if (!sent.name?.trim() || !logoId) refuse(400)
    const changes = { ...sent, logoId } as StoredBrand
    const saved = known ? brands.update(known.id, changes) : brands.insert(changes)
    return toWire(found(saved))
  })
  api.delete('/brand/:id(\\d+)', needs({ id: 'administer brand' }), ({ named: { brand }, query }) => {
    checkSeen(query, toListedState(brand))
    // The logo's id is read from the record, so this comes before the record is removed.
    files.removeAll([found(brands.get(brand.id)).logoId])
    brands.remove(brand.id)
  })
})
