/*
 * Turns a lost answer into a title and plain text: dates are formatted, all else goes through
 * toWords, which calls itself for lists and records.
 */
import { dateFormat, type DateInput } from '@/presentation/dates'
import { nameLinks } from '@/presentation/html/nameLinks'
import { striptags } from '@/presentation/text'
import type { LostAnswer } from '@/services/composer/renewedForm'

/** Choices, people, files and addresses are known by their names. */
function toWords(value: unknown): string {
  if (Array.isArray(value)) return value.map(toWords).filter(Boolean).join(', ')
  if (!value || typeof value !== 'object') return striptags(nameLinks(String(value ?? '')))
  const { value: chosen, name, address, attachments } = value as Record<string, unknown>
  // The first that isn't null counts: attachments named plan.pdf and menu.pdf give "plan.pdf,
  // menu.pdf".
  return toWords(chosen ?? name ?? address ?? attachments)
}

export const describeLost = ({ label = '', type, value }: LostAnswer) => ({
  title: label,
  text: type === 'date' ? dateFormat(value as DateInput, 'simple') : toWords(value),
})
