/*
 * Links each type of question in a form to the component that takes its answer, and sets the props
 * these components share. Both file types lead to the same component. A type without an entry,
 * such as a page, gives undefined, so whoever looks one up has to allow for that.
 */
import type { Component } from 'vue'
import type { WorkspaceFormInput, WorkspaceFormInputType } from '@/services/workspaces/records'
import Geolocation from '@/components/composer/geolocation/Geolocation.vue'
import ChoiceInput from './ChoiceInput.vue'
import CollectionInput from './CollectionInput.vue'
import DateInput from './DateInput.vue'
import EmailInput from './EmailInput.vue'
import FilesInput from './FilesInput.vue'
import LongTextInput from './LongTextInput.vue'
import NumericInput from './NumericInput.vue'
import RecipientsInput from './RecipientsInput.vue'
import SelectInput from './SelectInput.vue'
import TextInput from './TextInput.vue'

/** What every control of a form takes beside its answer. */
export interface InputProps {
  /**
   * The question itself, with what a control needs beyond its label, such as the values to choose
   * from.
   */
  input: WorkspaceFormInput
  /** What its field shows: label, help and what is wrong. */
  field: { label: string; hint?: string; error?: string; required?: boolean }
}

/** Decorations have none. */
export const controls: Partial<Record<WorkspaceFormInputType, Component>> = {
  text: TextInput,
  long_text: LongTextInput,
  email: EmailInput,
  numeric: NumericInput,
  date: DateInput,
  select: SelectInput,
  radio: ChoiceInput,
  collection: CollectionInput,
  recipients: RecipientsInput,
  position: Geolocation,
  file: FilesInput,
  files: FilesInput,
}
