import { randomUUID } from 'node:crypto'
import { dateText, day } from '../dates'
import { toPlainText } from '../html'
import type { Server } from '../server'
import type { StoredCampaign, Submit } from './campaigns'
import { allFiles, storeAnswers } from './postAnswers'

/** Candidates whom a colleague has recommended are asked by e-mail, and forgotten when they say no or nothing. */
export class Consents {
  constructor(private readonly server: Pick<Server, 'campaigns' | 'files' | 'mails' | 'posts' | 'clock'>) {}

  /** Until they have agreed, nobody reads anything about them. */
  ask(submit: Submit, campaign: StoredCampaign) {
    const protection = this.server.campaigns.protectionOf(campaign.type)
    const email = submit.application?.email
    if (!protection || !email) return
    const consentKey = randomUUID()
    this.server.campaigns.submits.update(submit.id, { isAwaited: true, consentKey })
    const text = toPlainText((protection.text ?? '').replace(/\[\[(?:accept|decline)\]\]/g, ''))
    const address = `/consent/${consentKey}`
    this.server.mails.send({
      to: email,
      subject: campaign.title,
      text: [text, toPlainText(protection.mention_email ?? '')].filter(Boolean).join('\n\n'),
      links: [
        { label: protection.accept_label || 'Accepter', address: `${address}/accept` },
        { label: protection.decline_label || 'Refuser et supprimer', address: `${address}/decline` },
      ],
    })
  }

  find(consentKey: string) {
    this.forgetDue()
    return this.server.campaigns.submits.find((submit) => submit.consentKey === consentKey)
  }

  accept({ id }: Submit) {
    this.server.campaigns.submits.update(id, { isAwaited: false })
  }

  /**
   * Their data and files go, and the posts that named them. That a colleague has recommended somebody, and got points for
   * it, stays true.
   */
  forget({ id, attachmentIds = [], postIds = [] }: Submit) {
    const { campaigns, files, posts, clock } = this.server
    const deleted_at = dateText(new Date(clock()))
    for (const post of postIds.flatMap((postId) => posts.all.get(postId) ?? [])) {
      files.removeAll(allFiles(post))
      posts.all.update(post.id, { deleted_at, content: '', answers: storeAnswers([]) })
    }
    for (const attachmentId of attachmentIds) {
      const attachment = files.attachments.get(attachmentId)
      if (attachment) files.remove(attachment)
    }
    campaigns.submits.update(id, {
      application: undefined,
      attachmentIds: [],
      consentKey: undefined,
      isForgotten: true,
    })
  }

  /** Handles those who haven't answered in time, also those who were asked before this was switched off. */
  forgetDue() {
    const { campaigns, clock } = this.server
    const delay = campaigns.protections.get('recruiting')?.retentionDelay
    if (!delay) return
    const limit = dateText(new Date(clock() - delay * day))
    const isDue = ({ isAwaited, isForgotten, created_at }: Submit) => isAwaited && !isForgotten && created_at <= limit
    for (const submit of campaigns.submits.filter((one) => Boolean(isDue(one)))) this.forget(submit)
  }
}
