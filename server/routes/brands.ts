import type { Brand } from '../../src/services/campaigns/social/brands'
import type { SentFile } from '../records/files'
import { defineRoutes, found, needs, only, refuse } from '../requests'

export type StoredBrand = Omit<Brand, 'id' | 'logo'> & { id: number; logoId: number }

/** The brands that campaigns can carry, each with its logo. */
export default defineRoutes(({ api, store, files }) => {
  const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
  const brands = store.collection<StoredBrand>('brands')
  files.allow(({ id }, person) => Boolean(person) && brands.all().some(({ logoId }) => logoId === id))
  const toWire = ({ logoId, ...brand }: StoredBrand) => ({ ...brand, logo: files.attachments.get(logoId) ?? null })

  api.get('/brands', () => brands.all().map(toWire))
  api.post<{ Body: { brand?: Omit<Brand, 'logo'> & { logo?: SentFile } } }>('/brands', editors, ({ user, body }) => {
    const { id, logo, ...sent } = body.brand ?? refuse(400)
    const known = id ? found(brands.get(id)) : undefined
    const [logoId] = files.take(logo && [logo], user, { kept: known ? [known.logoId] : [] })
    if (!sent.name?.trim() || !logoId) refuse(400)
    const saved = known ? brands.update(known.id, { ...sent, logoId }) : brands.insert({ ...sent, logoId })
    return toWire(found(saved))
  })
  api.delete('/brand/:id(\\d+)', needs({ id: 'administer brand' }), ({ named: { brand } }) => {
    files.removeAll([found(brands.get(brand.id)).logoId])
    brands.remove(brand.id)
  })
})
