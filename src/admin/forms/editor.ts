import { reactive, toRaw } from 'vue'
import { joinChanges } from '@/components/ui/editing/joinChanges'
import { saveOrAdd } from '@/components/ui/editing/storeAsNew'
import { findFaults } from '@/components/ui/form/faults'
import { sendForm } from '@/components/ui/form/refused'
import { Alert } from '@/core/alert/alert'
import { ask, isConfirmed, tell, tellFailure, warning } from '@/core/alert/questions'
import { areChangesGivenUp } from '@/core/alert/unsavedChanges'
import { quietly, type ErrorBody } from '@/core/http'
import { t, tHtml } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { sendFresh } from '@/core/sending/writes'
import { act } from '@/services/actions'
import { findChanges } from '@/services/differences'
import { copyRecord } from '@/services/copyRecord'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { takeNumber, toNumbered, leaveNumber } from '@/services/drafts/numbers'
import { asksAnything } from '@/services/composer/answers'
import type { LevelConfig } from '@/services/people/organisation/records'
import {
  copyField,
  findSource,
  lacksValue,
  removeField,
  renumber,
  settleConditions,
} from '@/services/workspaces/forms/fields'
import type { EditedField, EditedForm } from '@/services/workspaces/forms/records'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'
import type { Workspace, WorkspaceForm, WorkspaceFormInputType } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { getConflictLabels } from './conflictLabels'
import { getFieldForm } from './fieldForm'
import { getFieldName } from './names'

const blank = (): EditedForm => ({ name: t('UI_NEW_FORM'), workspaces: [], workspace_form_inputs: [] })

/** A form holds only these members of its workspaces. */
const toLink = ({ id, name, icon_color, icon_name }: Workspace) => ({ id, name, icon_color, icon_name })

/** In the editor, a condition holds only the id of its field. Conditions on deleted fields are dropped. */
function openForm(form: WorkspaceForm): EditedForm {
  const fields = [...(form.workspace_form_inputs ?? [])].sort((one, other) => one.order - other.order)
  return {
    ...copyRecord(form),
    workspaces: (form.workspaces ?? []).map(toLink),
    workspace_form_inputs: fields.map((field) => {
      const source = findSource(fields, field)
      const condition = source
        ? { has_condition: true, input_condition: { id: source.id! }, value_condition: field.value_condition || null }
        : { input_condition: null }
      return { ...copyRecord(field), ...condition }
    }),
  }
}

/** For servers that answer a save with no more than "ok". */
async function findStored({ workspaces: [linked] }: EditedForm) {
  const workspaces = linked ? await WorkspaceAdministration.getAllWorkspaces() : []
  return workspaces.find(({ id }) => Number(id) === Number(linked.id))?.workspace_form ?? undefined
}

/** The form without what somebody has typed in its preview, and without places, which follow from the order. */
const toStored = ({ workspace_form_inputs: fields, ...form }: EditedForm): EditedForm => ({
  ...form,
  workspace_form_inputs: fields.map(({ value: _value, order: _order, ...field }) => field as EditedField),
})

const kind = 'workspaceForm'
export const openDrafts = () => new ChangeDrafts(`${kind}.drafts`)

/** The id of the draft for a new form in this window. One that has arrived is none any more. */
export async function findNewId() {
  const drafts = openDrafts()
  const id = toNumbered('new', await takeNumber(kind, drafts, 'new'))
  await drafts.dropArrived(id)
  return id
}

/** A form while somebody edits it. */
export class FormEditor {
  form: EditedForm
  /** The field whose settings are open. */
  current: EditedField | null = null
  /** Somebody has tried to save: from then on, faults are shown. */
  isChecked = false
  private original: EditedForm
  private drafts: ChangeDrafts | null = openDrafts()
  private saving?: Promise<unknown>
  /** Text of a form that could not be imported. */
  private pasted = ''

  constructor(
    stored: WorkspaceForm | undefined,
    readonly levelConfigs: LevelConfig[],
    /** Of the draft, until the form has an id. */
    private readonly firstId: number | string = stored?.id ?? 'new',
  ) {
    this.original = stored ? openForm(stored) : blank()
    this.form = copyRecord(this.original)
    const resumed = this.drafts?.resume(firstId, toStored(this.form))
    if (!resumed) return
    this.form = resumed.model
    renumber(this.fields)
    // Without a workspace, the form as it was saved is the draft itself.
    this.original = stored || !this.form.id ? resumed.original : copyRecord(this.form)
    if (this.isChanged()) tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
  }

  get fields() {
    return this.form.workspace_form_inputs
  }
  arrange(fields: EditedField[]) {
    this.form.workspace_form_inputs = renumber(fields)
  }

  // Unsaved changes survive a reload and an ended session. So does a whole form that no workspace uses: the server
  // doesn't give it back.

  private get draftId() {
    return this.form.id ?? this.firstId
  }
  private getChanges(since = this.original, form = this.form) {
    return findChanges(toStored(toRaw(since)), toStored(toRaw(form)))
  }
  isChanged() {
    return Boolean(this.getChanges())
  }
  /** The new form begins with this workspace, which is no change to be asked about. */
  beginFor(workspace: Workspace) {
    for (const form of [this.original, this.form]) form.workspaces = [toLink(workspace)]
  }
  keepDraft(form = this.form) {
    const found = this.original.workspaces.length ? this.original : blank()
    this.drafts?.keep(this.draftId, this.getChanges(found, form))
  }
  private forgetDraft() {
    this.drafts?.remove(this.draftId)
  }
  /** It is left while it is being sent. */
  close() {
    leaveNumber(kind, this.saving)
  }
  leave() {
    this.keepDraft(User.isLoggedIn() ? this.original : this.form)
    this.drafts = null
  }

  // Fields

  edit(field: EditedField) {
    this.current = toRaw(this.current) === toRaw(field) ? null : field
  }

  private insert(field: EditedField, index: number) {
    this.arrange(this.fields.toSpliced(index, 0, field))
    this.current = this.fields[index]
  }

  add(type: WorkspaceFormInputType, isFirst: boolean) {
    const name = t(WorkspaceForms.getFieldNameByType(type)!)
    const label = type === 'image' ? '' : name // there it is the picture's address
    this.insert({ type, label, label_render: name, order: 0 }, isFirst ? 0 : this.fields.length)
  }

  async duplicate(field: EditedField) {
    const isWanted = await isConfirmed({
      title: t('UI_DUPLICATE_FIELD'),
      text: tHtml('UI_DUPLICATE_FIELD_X', { name: getFieldName(field) }),
      button: { label: t('SEARCH_CONFIRM'), classes: ['bold'] },
    })
    if (!isWanted) return
    this.insert(copyField(copyRecord(field)), this.fields.indexOf(field) + 1)
    tell('UI_WIDGET_DUPLICATED')
  }

  async delete(field: EditedField) {
    const isWanted = await isConfirmed({
      title: t('UI_DELETE_FIELD'),
      subject: getFieldName(field),
      text: t('UI_SURE_DELETE_FIELD_NOT_UNDONE'),
      button: warning('UI_DELETE_LABEL'),
    })
    if (!isWanted) return
    if (toRaw(this.current) === toRaw(field)) this.current = null
    this.arrange(removeField(this.fields, field))
  }

  // Saving

  getFaults(field: EditedField) {
    return this.isChecked ? findFaults(getFieldForm(this, field), field) : {}
  }
  /** Opens the first field in which something is wrong. Returns whether there is none. */
  check() {
    this.isChecked = true
    const faulty = this.fields.find((field) => Object.keys(this.getFaults(field)).length)
    if (faulty) this.current = faulty
    const isEmpty = !asksAnything(this.fields)
    if (isEmpty) tell('UI_ADD_ANY_FIELD')
    return !faulty && !isEmpty && Boolean(this.form.name?.trim())
  }

  /** A colleague has renamed or deleted the only value with which a field would show: says so, above the form as it is by now. */
  private tellLostCondition(joined: EditedForm, now: WorkspaceForm | undefined) {
    const fields = joined.workspace_form_inputs
    if (!now || !fields.some((field) => lacksValue(fields, field))) return false
    this.original = openForm(now)
    Object.assign(this.form, joined)
    this.check()
    tell('UI_VALUE_GONE')
    return true
  }

  /** Puts this person's changes into the record as it is by now, so that others' changes stay. */
  private async join(workspaces: Workspace[]) {
    const now = WorkspaceForms.findForm(workspaces, this.form.id)
    if (!now) return toStored(copyRecord(this.form)) // new, or no workspace uses it any more
    return joinChanges(`workspaceForm ${now.id}`, toStored(openForm(now)), this.getChanges(), () =>
      getConflictLabels(this),
    )
  }

  async save() {
    const { form, drafts, draftId } = this
    const store = (sent: EditedForm) => WorkspaceForms.saveAll(sent)
    // The workspaces hold figures that change by themselves.
    const chosen = { ...this.getChanges()?.after, workspaces: form.workspaces.map(({ id }) => id) }
    const add = (sent: EditedForm) => {
      this.keepDraft() // one that is stored later would count as changed since
      return drafts!.sendOnce(draftId, sent, store, { isReplaceable: true, chosen })
    }
    const index = this.current ? this.fields.indexOf(this.current) : -1
    this.saving = act(form, 'save', {
      send: () =>
        sendForm(form, async () => {
          const workspaces = await WorkspaceAdministration.getAllWorkspaces()
          const joined = await this.join(workspaces)
          if (!joined) return
          settleConditions(renumber(joined.workspace_form_inputs))
          const now = WorkspaceForms.findForm(workspaces, form.id)
          if (this.tellLostCondition(joined, now)) return
          const linked = joined.workspaces.flatMap(
            ({ id }) => workspaces.find((each) => Number(each.id) === Number(id)) ?? [],
          )
          const body = { ...joined, workspaces: linked.map((workspace) => ({ ...workspace, workspace_form: null })) }
          const saved = await saveOrAdd(body, (sent) => (sent.id ? sendFresh(() => store(sent)) : add(sent)))
          if (!saved) return
          const stored = { ...copyRecord(joined), id: saved.record.id }
          return { joined: stored, answer: saved.answer?.id ? saved.answer : await findStored(stored) }
        }),
      settle: (saved) => saved && this.settle(saved.joined, saved.answer, index),
      done: (saved) => saved && ['UI_FORM_X_SAVED', { name: saved.joined.name }],
    })
    await this.saving
  }

  private settle(joined: EditedForm, answer: WorkspaceForm | undefined, openIndex: number) {
    this.forgetDraft()
    const { id = joined.id, workspace_form_inputs: stored = [] } = answer ?? {}
    joined.id = id
    joined.workspace_form_inputs.forEach((field, index) => {
      delete field.renamed
      const answer = stored[index]
      if (!answer?.id || answer.type !== field.type) return
      field.id = answer.id
      if (field.level_config) field.values = answer.values // the names of the level, which the server knows
    })
    this.original = copyRecord(joined)
    const { id: openId } = this.current ?? {}
    Object.assign(this.form, joined)
    this.current =
      this.fields.find((field) => openId && Number(field.id) === Number(openId)) ?? this.fields[openIndex] ?? null
  }

  /** Replaces the form on the screen with an exported one that is pasted as text. */
  async importWorkspaceForm() {
    if (this.isChanged() && !(await areChangesGivenUp())) return
    const area = { label: t('UI_PASTE_EXPORT_FORM'), value: this.pasted, required: true }
    const answer = await ask(
      Alert.showTextArea({
        title: t('UI_IMPORT_FORM'),
        textAreas: [area],
        button: { label: t('UI_IMPORT'), classes: ['bold'] },
      }),
    )
    if (!answer) return
    this.pasted = answer[0].value ?? ''
    try {
      const form = await quietly(WorkspaceForms.importWorkspaceForm(this.pasted))
      this.forgetDraft()
      this.original = openForm(form)
      Object.assign(this, { form: copyRecord(this.original), current: null, isChecked: false, pasted: '' })
      tell('UI_FORM_IMPORTED')
    } catch (failure) {
      tellFailure(failure as ErrorBody, 'UI_SOMETHING_WENT_WRONG_PLEASE_TRY_AGAIN')
    }
  }
}

export const openEditor = (...given: ConstructorParameters<typeof FormEditor>) =>
  reactive(new FormEditor(...given)) as FormEditor
