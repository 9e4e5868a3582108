import { EditPanel } from '@/components/ui/editing/editPanel'
import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import { quietly } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { savedRecord, type Shape } from '@/core/answerShapes'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { sendFresh } from '@/core/sending/writes'
import { Accounts } from '@/services/people/accounts/accounts'
import {
  toAccountForm,
  toBody,
  toNewBody,
  type AccountForm,
  type WorkspaceRight,
} from '@/services/people/accounts/accountForm'
import { loadRights } from '@/services/people/accounts/rights'
import { Directory } from '@/services/people/directory/directory'
import { listedUserShape } from '@/services/people/directory/records'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Search } from '@/services/search/search'
import { confirmRights } from '@/services/workspaces/newReaders'
import { audiences, campaignKinds } from './campaigns'
import { getReports } from './identityFields'

/** Units and rights are not part of a listed account. */
async function addDetails(listed: AccountForm | Promise<AccountForm>, id: number): Promise<AccountForm> {
  const [account, units, rights] = await Promise.all([
    listed,
    OrganizationalUnits.getOrganizationalUnitsByUser(id),
    loadRights(id),
  ])
  return {
    ...account,
    organizationalUnitsAlreadySelected: units.linkedToUser ?? [],
    manualOrganizationalUnitsSelected: units.manual ?? [],
    remainingOrganizationalUnits: units.remaining ?? [],
    rights,
  }
}

const mostPages = 5

/** The server lists accounts, but gives none alone. Others may have turned it on or off since. */
async function findNamed({ id, enabled }: AccountForm, name: Pick<AccountForm, 'first_name' | 'last_name'>) {
  for (const onlyDisabled of [!enabled, Boolean(enabled)])
    for (let page = 1, pages = 1; page <= Math.min(pages, mostPages); page++) {
      const filter = { fromAdmin: true, onlyDisabled }
      const answer = await Search.getUsers(`${name.first_name} ${name.last_name}`, page, filter)
      const user = answer.users.find((each) => Number(each.id) === Number(id))
      if (user) return toAccountForm(user)
      pages = Number(answer.paging?.nb_pages) || 0
    }
}

/** Others may have renamed it, too. */
async function findAccount(listed: AccountForm) {
  const known = await findNamed(listed, listed)
  if (known) return known
  const renamed = await quietly(Directory.getUserProfile(Number(listed.id))).catch(() => null)
  return (renamed && (await findNamed(listed, renamed))) ?? listed
}

/** Where two people have changed the same field. */
function getLabels(): FieldLabels {
  const showReport = (value: unknown) => getReports().find((report) => report.value === Number(value))?.name ?? ''
  return {
    activity_report_interval: { text: t('ADMIN_USERS_DIALOG_RAPPORT_LABEL'), show: showReport },
    employee: t('ADMIN_USERS_DIALOG_EMPLOYEE_INFORMATIONS'),
    api_key: t('UI_API_KEY'),
    ...Object.fromEntries(
      campaignKinds.map(({ name, label }) => [
        `ROLE_${name}`,
        { text: t(label), show: (code: unknown) => t(audiences[String(code)] ?? '') },
      ]),
    ),
  }
}

type Fields = Record<string, unknown>
/** Splits what is kept under "name" into fields of their own, such as "rights/12/is_readable". */
const nameInside = (name: string, members: Fields) =>
  Object.fromEntries(Object.entries(members).map(([key, value]) => [`${name}/${key}`, value]))

/** As the list shows it. */
const toListed = ({ held: roles, rights: _rights, ...account }: AccountForm) => ({ ...account, roles })

/** It is opened about the account as the list has it. */
class AccountPanel extends EditPanel<AccountForm, UserRecord, AccountForm> {
  constructor() {
    super({
      name: 'add_edit_user',
      onlyExisting: true,
      secrets: ['password', 'api_key'],
      load: (_account, listed) => addDetails(findAccount(listed), Number(listed.id)),
      async save(account) {
        if (!account.id) return (await Accounts.createUser(toNewBody(account))) as UserRecord
        const levels = account.missions_manager_levels?.length ? await Levels.getLevels() : []
        const body = toBody(account, levels)
        return (await sendFresh(() => Accounts.updateUserByAdmin(body as { id: number }))) as UserRecord
      },
      confirm: confirmRights,
      labels: getLabels,
      done: ({ id }) => (id ? 'ADMIN_USERS_DIALOG_USER_UPDATED_CONFIRM' : 'ADMIN_USERS_USER_CREATED_CONFIRM'),
      failed: ({ id }) => (id ? 'ADMIN_USERS_DIALOG_USER_UPDATED_ERROR' : 'ADMIN_USERS_USER_CREATED_ERROR'),
    })
  }

  protected readStored(answer: Promise<UserRecord>, account: AccountForm, before?: AccountForm | null) {
    const shape = listedUserShape as Shape<UserRecord>
    return savedRecord(answer, toListed(account), shape, toListed(before ?? account))
  }

  /** Two people may give different rights in the same data feed, and different kinds of campaigns to run. */
  protected toFields({ rights, campaign_restricted_targets, ...account }: AccountForm) {
    const given = rights.flatMap(({ id, ...flags }) =>
      Object.entries(flags).flatMap(([flag, isGiven]) => (isGiven ? [[`${id}/${flag}`, true]] : [])),
    )
    return {
      ...account,
      ...nameInside('rights', Object.fromEntries(given)),
      ...nameInside('audience', campaign_restricted_targets ?? {}),
    }
  }
  protected fromFields(fields: object) {
    const account: Fields = {}
    const rights = new Map<number, WorkspaceRight>()
    const campaign_restricted_targets: Record<string, string> = {}
    for (const [key, value] of Object.entries(fields)) {
      const [name, part, flag] = key.split('/')
      if (name === 'rights')
        rights.set(Number(part), { ...rights.get(Number(part)), id: Number(part), [flag]: Boolean(value) })
      else if (name === 'audience') campaign_restricted_targets[part] = value as string
      else account[key] = value
    }
    return { ...account, rights: [...rights.values()], campaign_restricted_targets } as unknown as AccountForm
  }

  /** The server has taken all rights away. What else was changed here is still to be saved, or given up. */
  forgetRights(account: AccountForm) {
    if (this.model !== account) return // the dialog shows another account by now
    account.rights = []
    this.complete({ rights: [] })
    void Modal.dismiss(this.modalName)
  }

  /** Loads the whole account first: a draft holds only changes, such as those to its rights. */
  edit(given: AccountForm) {
    const about = given.id ? toAccountForm(given) : given
    return super.edit(about.id ? () => addDetails(about, Number(about.id)) : about, { about })
  }
}

export const accountPanel = new AccountPanel()
