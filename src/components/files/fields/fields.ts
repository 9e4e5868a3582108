/*
 * Builds form fields for files on top of the general `field`, differing in the component and in
 * what the file dialog accepts. The model type passes through, so `more` stays typed for the form.
 */
import type { JoinOptions } from '@/components/files/joinDocument/options'
import { field, type FormField } from '@/components/ui/form/fields'
import FileField from './FileField.vue'
import FilesField from './FilesField.vue'

interface FileProps {
  options?: Partial<JoinOptions>
  addLabel?: string
  emptyText?: string
}

/** One file of a form. */
export const file = <Model extends object>(
  name: string,
  label: string,
  more: Partial<FormField<Model>> & { props?: FileProps } = {},
) => field<Model>(name, label, FileField, more)

export const picture = <Model extends object>(
  name: string,
  label: string,
  { props, ...more }: Partial<FormField<Model>> & { props?: FileProps } = {},
) => file<Model>(name, label, { ...more, props: { ...props, options: { accept: 'image/*', ...props?.options } } })

/** Several files, each with its name. */
export const files = <Model extends object>(name: string, label: string, more: Partial<FormField<Model>> = {}) =>
  field<Model>(name, label, FilesField, more)
