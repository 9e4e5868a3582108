import { reactive } from 'vue'
import { tell } from '@/core/alert/questions'
import { Modal } from '@/core/modal/modal'
import { reloadState } from '@/core/router/router'
import type { PlatformLanguage } from '@/core/settings/records'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import { Profile } from '@/services/people/profile/profile'
import type { ProfileContent } from '@/services/people/profile/records'

/** What the person may write in their own record. */
export const ownFields = [
  'job',
  'company',
  'city',
  'show_email_in_directory',
  'mobile_phone_number',
  'phone_number',
  'birth_date',
  'lang',
] as const

interface Draft {
  fields: Partial<UserRecord>
  answers: Record<number, ProfileContent['value']>
}

const modalName = 'edit-profile'
const draftId = 'own'

/** The dialog in which one changes one's own record: a copy of it, until it is saved. */
class EditProfileService {
  user: UserRecord | null = null
  contents: ProfileContent[] = []
  languages: PlatformLanguage[] = []
  private drafts: Drafts<Draft> | null = null

  /** What hasn't come, the form does without. */
  async open(contents: Promise<ProfileContent[]>, languages: Promise<PlatformLanguage[]>) {
    const [known, offered] = await Promise.allSettled([contents, languages])
    this.contents = known.status === 'fulfilled' ? structuredClone(known.value) : []
    this.languages = offered.status === 'fulfilled' ? offered.value : []
    this.user = JSON.parse(JSON.stringify(User.getUserObject()))
    this.drafts = new Drafts('profile.drafts')
    this.restore()
    Modal.open(modalName)
  }

  /** Survives a reload and an ended session, not a closed dialog. */
  keep() {
    if (!this.user) return
    const fields = Object.fromEntries(ownFields.map((name) => [name, this.user![name]]))
    this.drafts?.set(draftId, {
      fields,
      answers: Object.fromEntries(this.contents.map(({ id, value }) => [id, value])),
    })
  }

  forget() {
    this.drafts?.remove(draftId)
    this.user = null
  }

  cancel() {
    Modal.close(modalName)
  }

  async save() {
    const { user, contents } = this
    if (!user) return
    if (!user.first_name || !user.last_name) return tell('PROFILE_EMPTY_NAME')
    const send = () => Promise.all([User.updateUser(user), Profile.updateProfileContents(contents)])
    if (!(await act(this, 'save', { send, done: 'PROFILE_HAS_BEEN_UPDATED' }))) return
    this.cancel()
    reloadState()
  }

  private restore() {
    const draft = this.drafts?.get(draftId)
    if (!draft) return
    Object.assign(this.user!, draft.fields)
    for (const content of this.contents) if (content.id in draft.answers) content.value = draft.answers[content.id]
  }
}

export const EditProfile = reactive(new EditProfileService()) as EditProfileService
