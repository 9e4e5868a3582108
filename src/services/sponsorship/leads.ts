/*
 * Reads leads from the server and changes them. The setters for status, owner, takeover and call
 * date go through one private method, which sends the PUT and hands savedRecord the answer
 * together with the lead as changed locally. Choosing a status may need a second step, in which
 * its action asks for a date and saves that too. The service keeps no leads itself, so callers
 * pass in the one to change.
 */
import { Alert } from '@/core/alert/alert'
import { apiPath, Http, quietly, type ErrorBody } from '@/core/http'
import { list, savedRecord } from '@/core/answerShapes'
import { getFailureText, isFinal } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { WriteId } from '@/core/sending/writes'
import {
  sponsorshipLeadNoteShape,
  sponsorshipLeadShape,
  sponsorshipStatsShape,
  type PublicClient,
  type SponsorshipLead,
  type SponsorshipLeadNote,
} from './records'

export interface LeadStatus {
  code: number
  label: string
  /** The CSS class of its colour. */
  class: string
  /** Asks for more information when this status is chosen. Returns the changed lead. */
  action?: (lead: SponsorshipLead) => Promise<SponsorshipLead>
}

/** Who was recommended. */
export const getLeadName = ({ sponsorship_client: client }: SponsorshipLead) =>
  [client?.sponsored_firstname, client?.sponsored_lastname].filter(Boolean).join(' ')

type Holder = { status?: number }

class SponsorshipClientLeadService {
  /**
   * The arrow function keeps `this` on the service even when the action is called on its entry.
   */
  readonly status: LeadStatus[] = [
    { code: 1, label: 'UI_CONTACT', class: 'new' },
    { code: 2, label: 'UI_PROGRESS', class: 'in_progress' },
    { code: 3, label: 'UI_CALL_AGAIN', class: 'take_news', action: (lead) => this.askReContactDate(lead) },
    { code: 4, label: 'UI_LOST', class: 'lost' },
    { code: 5, label: 'UI_WON', class: 'won' },
  ]

  private findStatus({ status }: Holder) {
    // Number lets a status of '3' match code 3. A missing status becomes NaN, which equals no
    // code, so label and class are undefined.
    return this.status.find(({ code }) => code === Number(status))
  }
  getStatusLabel(record: Holder) {
    return this.findStatus(record)?.label
  }
  getStatusClass(record: Holder) {
    return this.findStatus(record)?.class
  }

  /** Its status is set already, and isn't offered a second time: a date that doesn't arrive is asked for again. */
  private async askReContactDate(lead: SponsorshipLead, last?: Date, reason = ''): Promise<SponsorshipLead> {
    // Taken before the prompt opens, so that a failure arriving after a change of person is thrown
    // instead of prompting again.
    const isSame = watchPerson()
    const seconds = await Alert.showPromptDate({
      title: t('UI_DATE_NEXT_CALL'),
      subject: getLeadName(lead),
      text: `${reason} ${t('UI_WHEN_GET_TOUCH_AGAIN')}`.trim(),
      defaultValue: last,
      minDate: new Date(), // in December, January would else be the last one
      button: { label: t('POST_JOIN_DOC_VALIDATE'), classes: ['bold'] },
    })
    // A failure that isn't final asks again, with the chosen date filled in and the failure's text
    // before the question. The prompt answers in seconds and Date takes milliseconds, hence the
    // factor 1000.
    return quietly(this.putReContactDate(lead, seconds)).catch((failure: ErrorBody) => {
      if (isFinal(failure) || !isSame()) throw failure
      return this.askReContactDate(lead, new Date(seconds * 1000), getFailureText(failure))
    })
  }

  /** Sent when the recommended person accepts. */
  postPublic(sponsorshipClient: PublicClient, id: string) {
    return Http.post(apiPath`/sponsorship/public/lead/client/${id}`, { sponsorshipClient }, { doubles: true })
  }
  getByStatus(status: 'new' | 'in_progress' | 'transferred') {
    return Http.get(apiPath`/sponsorship/leads?status=${status}`, { reads: list(sponsorshipLeadShape) })
  }
  getStats() {
    return Http.get('/sponsorship/stats', { reads: sponsorshipStatsShape })
  }
  get(id: number) {
    return Http.get(apiPath`/sponsorship/lead/${id}`, { reads: sponsorshipLeadShape })
  }
  postNote(lead: SponsorshipLead, written: { content: string } & WriteId) {
    // The note as known locally, dated by this device's clock, for savedRecord to use beside the
    // answer. The request holds only the lead and what was written.
    const note = { content: written.content, created_at: new Date().toISOString(), owner: User.getUserObject()! }
    const body = { sponsorshipClientLeadNote: { sponsorship_client_lead: lead, ...written } }
    const answer = Http.post<SponsorshipLeadNote>('/sponsorship/lead/note', body, { doubles: true })
    return savedRecord(answer, note, sponsorshipLeadNoteShape)
  }
  putStatus(lead: SponsorshipLead, status: number) {
    return this.change(lead, 'status', { status }, { status })
  }
  /** Gives the lead to a colleague. */
  putOwner(lead: SponsorshipLead, user: UserRef) {
    return this.change(lead, 'owner', { user }, { owner: user })
  }
  /** Takes the lead over from a colleague. */
  putPreempt(lead: SponsorshipLead, seen?: string) {
    // The body is empty: the new owner stands only in the local changes.
    return this.change(lead, 'preempt', {}, { owner: User.getUserObject()! }, seen)
  }
  /** `date` is in Unix seconds. */
  putReContactDate(lead: SponsorshipLead, date: number) {
    // For 86400 the body holds 86400, while the lead gets 1970-01-02T00:00:00.000Z.
    return this.change(lead, 'recontact', { date }, { re_contact_at: new Date(date * 1000).toISOString() })
  }
  /**
   * `body` is what the server receives, `changes` the same step in the lead's own fields: putOwner
   * sends `user` but sets `owner`. The spread makes a copy, so the caller's lead stays as it was.
   */
  private change(lead: SponsorshipLead, what: string, body: object, changes: Partial<SponsorshipLead>, seen?: string) {
    const answer = Http.put<SponsorshipLead>(apiPath`/sponsorship/lead/${what}/${lead.id}`, body, { seen })
    return savedRecord(answer, { ...lead, ...changes }, sponsorshipLeadShape)
  }
  postMarkAsRead(sponsorshipClientLeads: SponsorshipLead[]) {
    return Http.post('/sponsorship/leads/mark-as-read', { sponsorshipClientLeads }, { mayRepeat: true })
  }
}

export const SponsorshipClientLead = new SponsorshipClientLeadService()
