/*
 * Knows the types of form fields, gathers forms from the workspaces that use them, and saves or
 * imports forms. Other code asks for a type's name or abilities through `getFieldKeyByType`.
 * Gathering turns workspaces that each hold a form into forms that each hold workspaces; saving
 * takes such a form apart again, into the form, its workspaces and the new names of values.
 */
import { beyond } from '@/core/sending/beyond'
import { Http } from '@/core/http'
import { getAllowedExtensions } from '@/services/files/answerExtensions'
import { formShape, type Workspace, type WorkspaceFormInputType } from '@/services/workspaces/records'
import type { EditedForm, GatheredForm } from './records'

/**
 * What the editor knows about a type of field. A missing `allowCondition` counts as no.
 */
interface FieldType {
  name: string
  /** Whether another field may depend on its answer. */
  allowCondition?: boolean
}

/** The editor offers them in this order. */
const fieldTypes: Record<WorkspaceFormInputType, FieldType> = {
  text: { name: 'UI_PLAIN_TEXT' },
  long_text: { name: 'UI_LONG_TEXT' },
  file: { name: 'UI_FILE_ONE' },
  files: { name: 'UI_FILE_SEVERAL' },
  select: { name: 'UI_DROP_DOWN_LIST', allowCondition: true },
  collection: { name: 'UI_COLLECTION', allowCondition: true },
  radio: { name: 'UI_RADIO_BUTTONS', allowCondition: true },
  position: { name: 'UI_LOCATION' },
  email: { name: 'UI_EMAIL' },
  date: { name: 'UI_DATE' },
  numeric: { name: 'UI_NUMBER' },
  title: { name: 'UI_HEADING_LABEL' },
  recipients: { name: 'UI_RECIPIENTS_LABEL' },
  page: { name: 'UI_PAGE_LABEL' },
  separator: { name: 'UI_SEPARATOR_LABEL' },
  line_space: { name: 'UI_LINE_SPACING' },
  image: { name: 'UI_ILLUSTRATION' },
}

/** Enter begins the next choice, also after the last one: writers would find one without words. */
const isWritten = (text?: string | null) => Boolean(text?.trim())

/** The forms in which people write posts. */
class WorkspaceFormsService {
  getFieldTypes() {
    return fieldTypes
  }

  getFieldNameByType(type: string) {
    return this.getFieldKeyByType('name', type)
  }

  /**
   * Types that aren't in the table give undefined. `hasOwn` keeps a type such as "toString" from
   * finding what all objects inherit.
   */
  getFieldKeyByType<Key extends keyof FieldType>(key: Key, type: string): FieldType[Key] | undefined {
    return Object.hasOwn(fieldTypes, type) ? fieldTypes[type as WorkspaceFormInputType][key] : undefined
  }

  /** The extensions to which file fields can be limited. */
  getAllowedExtensions() {
    return getAllowedExtensions()
  }

  /** The server has no list of forms, so they are taken from the workspaces that use them. */
  extractWorkspaceFormsFromWorkspaces(workspaces: Workspace[]): GatheredForm[] {
    // Three workspaces with the forms 7, 3 and 7 give two entries: form 3 with one workspace, and
    // form 7 with two, in the order in which they came.
    const forms = new Map<number, GatheredForm>()
    for (const workspace of workspaces) {
      const { workspace_form: form } = workspace
      if (!form) continue
      // As a number, so that "7" and 7 are one form.
      const id = Number(form.id)
      // The form is copied, so the list of workspaces isn't added to the workspace's own record.
      // Its content comes from the first workspace that has it; later ones add only themselves.
      if (!forms.has(id)) forms.set(id, { ...form, workspaces: [] })
      // The copy goes without its form, which would otherwise be repeated within itself for each
      // workspace.
      forms.get(id)!.workspaces.push({ ...workspace, workspace_form: null })
    }
    return [...forms.values()].sort((one, other) => Number(one.id) - Number(other.id))
  }

  /**
   * Without an id this finds nothing: undefined becomes NaN, which equals no number.
   */
  findForm(workspaces: Workspace[], formId?: number) {
    return this.extractWorkspaceFormsFromWorkspaces(workspaces).find(({ id }) => Number(id) === Number(formId))
  }

  saveAll(form: EditedForm) {
    const fields = form.workspace_form_inputs
    // Works on copies, so blank lines stay in the editor while they are missing from what is sent:
    // ["Toit", " ", ""] goes out as ["Toit"]. `renamed` is taken out of the fields, because it is
    // sent on its own below.
    const workspace_form_inputs = fields.map(({ renamed: _renamed, ...field }) => ({
      ...field,
      ...(field.values && { values: field.values.filter(isWritten) }),
      ...(field.qualifications && { qualifications: field.qualifications.filter(isWritten) }),
    }))
    // A field 3 with { Eau: "Eaux" } gives { inputId: 3, from: "Eau", to: "Eaux" }; fields without
    // new names add nothing.
    const renamedValues = fields.flatMap(({ id: inputId, renamed = {} }) =>
      Object.entries(renamed).map(([from, to]) => ({ inputId, from, to })),
    )
    // The workspaces go beside the form, so they are emptied within it.
    const body = {
      workspaceForm: { ...form, workspace_form_inputs, workspaces: null },
      workspaces: form.workspaces,
      ...beyond({ renamedValues }),
    }
    // A form without an id is new, and gets the same `doubles` as an import; one that has an id
    // gets false.
    return Http.post('/workspaces/forms', body, { doubles: !form.id, reads: formShape })
  }

  importWorkspaceForm(jsonWorkspaceForm: string) {
    return Http.post('/workspaces/forms/import', { jsonWorkspaceForm }, { doubles: true, reads: formShape })
  }
}

export const WorkspaceForms = new WorkspaceFormsService()
