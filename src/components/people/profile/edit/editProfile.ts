import { refuseAs } from '@/core/refusals'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import type { PlatformLanguage } from '@/core/settings/records'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { tell } from '@/core/alert/questions'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { Profile } from '@/services/people/profile/profile'
import type { ProfileContent } from '@/services/people/profile/records'

/** What one may write in one's own record, with its label. */
const ownFields = {
  job: 'JOB',
  company: 'COMPANY',
  city: 'CITY',
  show_email_in_directory: 'MAKE_EMAIL_READABLE',
  mobile_phone_number: 'MOBILE_PHONE_NUMBER',
  phone_number: 'PHONE_NUMBER',
  birth_date: 'LOGIN_BIRTH_DATE_PLACEHOLDER',
  lang: 'LANGUAGE',
} as const

type OwnField = keyof typeof ownFields
type ReadOnly = 'id' | 'first_name' | 'last_name' | 'email'
export interface OwnProfile extends Pick<UserRecord, OwnField | ReadOnly> {
  /** The answers to the platform's own questions. */
  contents: ProfileContent[]
  /** What was typed in fields that have been deleted since. It is never sent. */
  lost?: { title: string; text: string }[]
}

function toProfile(user: UserRecord, contents: ProfileContent[]) {
  const names = [...(Object.keys(ownFields) as OwnField[]), 'id', 'first_name', 'last_name', 'email'] as const
  return { ...Object.fromEntries(names.map((name) => [name, user[name]])), contents } as OwnProfile
}

async function saveProfile({ contents, lost: _lost, ...profile }: OwnProfile) {
  await Promise.all([User.updateUser(profile), Profile.updateProfileContents(contents)])
}

interface Known {
  contents: ProfileContent[]
  languages: PlatformLanguage[]
}

async function loadProfile() {
  return toProfile(...(await Promise.all([User.readUser(), Profile.getProfileContents()])))
}

/** The profile as it is by now. If what was typed has lost its field, its writer can copy it before anything is sent. */
async function readAgain(profile: OwnProfile, known: ProfileContent[]) {
  const now = await loadProfile()
  const isTyped = ({ id, value }: ProfileContent) =>
    Boolean(value) && value !== known.find((content) => content.id === id)?.value
  const gone = profile.contents.filter((content) => !now.contents.some(({ id }) => id === content.id))
  const lost = gone.filter(isTyped).map(({ field_name: title, value }) => ({ title, text: String(value) }))
  if (!lost.length) return now
  profile.contents = profile.contents.filter((content) => !gone.includes(content))
  profile.lost = [...(profile.lost ?? []), ...lost]
  throw refuseAs('UI_QUESTIONS_CHANGED')
}

/** The dialog in which one changes one's own record. */
class EditProfileService extends EditPanel<OwnProfile, unknown, Known> {
  constructor() {
    super({
      name: 'edit-profile',
      onlyExisting: true,
      load: (profile, { contents }) => readAgain(profile, contents),
      save: saveProfile,
      done: 'PROFILE_HAS_BEEN_UPDATED',
      labels: ({ contents }) => ({
        ...Object.fromEntries(Object.entries(ownFields).map(([name, key]) => [name, t(key)])),
        ...Object.fromEntries(contents.map(({ id, field_name }) => [`contents/${id}/value`, field_name])),
      }),
    })
  }

  /** Parts that can't be loaded are left out of the form. */
  async show(contents: Promise<ProfileContent[]>, languages: Promise<PlatformLanguage[]>) {
    const [known, offered] = await Promise.allSettled([contents, languages])
    const about = {
      contents: known.status === 'fulfilled' ? known.value : [],
      languages: offered.status === 'fulfilled' ? offered.value : [],
    }
    const profile = toProfile(User.getUserObject()!, about.contents)
    return this.edit(profile, { about, savedCallback: whileHere(reloadState) })
  }

  async save() {
    if (!this.model?.first_name || !this.model.last_name) return tell('PROFILE_EMPTY_NAME')
    await super.save()
  }
}

export const EditProfile = new EditProfileService()
