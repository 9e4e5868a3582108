/*
 * Adds two unrelated records for the back office: the consent text and labels used in recruiting,
 * and one stored export of a workspace's instructions. The export belongs to the manager account
 * and names the same workspace as its target and its home, so that account must exist before this
 * runs.
 */
import { defineDemo } from './fill'
import { demoWorkspaces } from './workspaces'

/** Data protection and exports, for the back office. */
export default defineDemo(46, ({ store, campaigns }, { person }) => {
  campaigns.protections.insert({
    id: 'recruiting',
    campaignType: 'recruiting',
    active: true,
    retentionDelay: 30,
    text: '<p>Bonjour,</p><p>Une personne de nos équipes vous recommande. Pouvons-nous vous contacter ?</p><p>[[accept]] [[decline]]</p>',
    accept_label: 'Oui, contactez-moi',
    decline_label: 'Non, effacez mes données',
    mention_email: 'Vos données ne servent qu’à ce recrutement.',
    mention_candidate: '',
    mention_coopt: 'Demandez son accord à la personne avant de la recommander.',
    mention_share: '',
    intro_text: '',
    website: 'https://recrutement.exemple.fr',
  })
  store
    .collection<{ id: number; type: string; workspaces_target: number[]; workspaceId: number; userId: number }>(
      'pdf_exports',
    )
    .insert({
      type: 'instructions',
      workspaces_target: [demoWorkspaces.windows],
      workspaceId: demoWorkspaces.windows,
      userId: person('manager').id,
    })
})
