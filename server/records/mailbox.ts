import type { Store } from '../store'

interface Mail {
  id: number
  to: string
  subject: string
  text: string
  /** Links to this server, shown as buttons below the text. */
  links: { label: string; address: string }[]
  sent_at: string
}

/** E-mails are never sent: they can be read at /mailbox. Each has its words where `mails.send` is called. */
export class Mails {
  constructor(
    private readonly store: Store,
    private readonly now: () => string,
  ) {}

  get all() {
    return this.store.collection<Mail>('mails')
  }

  send(mail: Omit<Mail, 'id' | 'sent_at' | 'links'> & { links?: Mail['links'] }) {
    return this.all.insert({ links: [], ...mail, sent_at: this.now() })
  }
}
