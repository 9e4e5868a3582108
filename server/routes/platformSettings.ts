import type { PdfExportConfig } from '../../src/services/posts/exportPDF'
import type { RgpdCampaignConfig } from '../../src/services/campaigns/recruiting/rgpd'
import { pdfExportsOf, type StoredExport } from '../records/pdfExports'
import { defineRoutes, found, needs, only, refuse } from '../requests'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
const toId = (ref: unknown) => Number(typeof ref === 'object' && ref ? (ref as { id: number }).id : ref)

/** Settings for the protection of candidates' data and for PDF exports of posts. */
export default defineRoutes(({ api, store, people, workspaces }) => {
  const protections = store.collection<Omit<RgpdCampaignConfig, 'id'> & { id: string }>('data_protection')
  api.get('/rgpd-config', editors, () => [{ name: 'CANDIDATE_RETENTION_DELAY', value: '730' }])
  api.get('/rgpd-config/campaigns', editors, () => protections.all())
  api.post<{ Body: RgpdCampaignConfig }>('/rgpd-config/campaigns', editors, ({ body }) => {
    const kind = body.type ?? body.campaignType ?? refuse(400)
    protections.insert({ ...protections.get(kind), ...body, id: kind, campaignType: kind })
  })

  const exports = pdfExportsOf(store)
  const toWire = ({ workspaceId, userId, ...config }: StoredExport) => ({
    ...config,
    workspace: workspaces.all.get(workspaceId) ?? null,
    user: people.ref(userId),
  })
  api.get('/exports/pdf', editors, () => exports.all().map(toWire))
  const administering = needs({ id: 'administer pdfExport' })
  api.get('/exports/pdf/:id(\\d+)', administering, ({ named }) => toWire(named.pdfExport))
  api.post<{ Body: PdfExportConfig }>('/export/pdf', editors, ({ body }) => {
    const { id, type = '', workspaces_target = [], workspace, user } = body
    const config = {
      type,
      workspaces_target: workspaces_target.map(toId),
      workspaceId: found(workspaces.all.get(toId(workspace))).id,
      userId: found(people.all.get(toId(user))).id,
    }
    if (!config.workspaces_target.length) refuse(400)
    if (id) found(exports.update(id, config))
    else exports.insert(config)
  })
  api.delete('/exports/pdf/:id(\\d+)', administering, ({ named }) => void exports.remove(named.pdfExport.id))
})
