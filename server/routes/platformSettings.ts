/*
 * Stores two kinds of settings for administrators: texts and delays for data protection, one
 * record for each kind of campaign, and configurations of PDF exports. Exports are stored with the
 * ids of their workspace and person, and `toWire` puts the records in their place on the way out.
 */
import type { RgpdCampaignConfig } from '../../src/services/campaigns/recruiting/rgpd'
import { toExportState } from '../../src/services/posts/exportState'
import { AtLeast, Each, Flag, Html, Id, Known, List, Named, Text } from '../bodies'
import { pdfExportsOf, type StoredExport } from '../records/pdfExports'
import { checkSeen, defineRoutes, needs, only, refuse, takes } from '../requests'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
const protection = {
  ...Each(Text, 'type', 'campaignType', 'accept_label', 'decline_label', 'website'),
  ...Each(Html, 'text', 'mention_email', 'mention_candidate', 'mention_coopt', 'mention_share', 'intro_text'),
  active: Flag,
  retentionDelay: AtLeast(0),
}
const pdfExport = {
  id: Known('administer pdfExport'),
  type: Text,
  workspaces_target: List(Id('know workspace')),
  workspace: Named('know workspace'),
  user: Named('know person'),
}

/** Settings for the protection of candidates' data and for PDF exports of posts. */
export default defineRoutes(({ api, store, people, workspaces, campaigns }) => {
  const { protections } = campaigns
  api.get('/rgpd-config', editors, () => [{ name: 'CANDIDATE_RETENTION_DELAY', value: '730' }])
  api.get('/rgpd-config/campaigns', editors, () => protections.all())
  api.post('/rgpd-config/campaigns', takes(protection, editors), ({ body }) => {
    // Either field may name the kind. It serves as the record's id, so without it there is nothing
    // to store under.
    const kind = body.type ?? body.campaignType ?? refuse(400)
    // The order of the spreads matters: stored values, then sent ones, then the kind. Fields left
    // out keep their stored value, and the body cannot set a differing `id`. For a new kind the
    // first spread adds nothing.
    protections.insert({ ...protections.get(kind), ...(body as RgpdCampaignConfig), id: kind, campaignType: kind })
  })

  const exports = pdfExportsOf(store)
  // A workspace that no longer exists becomes null, so an old export can still be listed.
  const toWire = ({ workspaceId, userId, ...config }: StoredExport) => ({
    ...config,
    workspace: workspaces.all.get(workspaceId) ?? null,
    user: people.ref(userId),
  })
  api.get('/exports/pdf', editors, () => exports.all().map(toWire))
  const administering = needs({ id: 'administer pdfExport' })
  api.get('/exports/pdf/:id(\\d+)', administering, ({ named }) => toWire(named.pdfExport))
  api.post('/export/pdf', takes(pdfExport, editors), ({ named: { workspace, person }, body }) => {
    const { id, type, workspaces_target } = body
    if (!workspaces_target?.length) refuse(400)
    const config = { type: type ?? '', workspaces_target, workspaceId: workspace.id, userId: person.id }
    // One address serves both cases: with an id the export is changed, without one it is created.
    if (id) exports.update(id, config)
    else exports.insert(config)
  })
  api.delete('/exports/pdf/:id(\\d+)', administering, ({ named, query }) => {
    // The state is taken from the wire form, because that is what clients were given, not the
    // stored ids.
    checkSeen(query, toExportState(toWire(named.pdfExport)))
    exports.remove(named.pdfExport.id)
  })
})
