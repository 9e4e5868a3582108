import type { JoinedFile } from '@/services/files/uploads/joinedFiles'
import type { ProgramFile, SponsorshipProgram } from '@/services/sponsorship/records'

export const toProgramFile = ({ name, custom_name, hard_name }: JoinedFile): ProgramFile => ({
  custom_name: custom_name || name || String(hard_name),
  hard_name: String(hard_name),
})

/** Files that were chosen in the form are held there as uploads, and stored by their names. */
export function withStoredFiles(program: SponsorshipProgram): SponsorshipProgram {
  const toStored = <Value>(value: Value) =>
    value && typeof value === 'object' && 'progress' in value ? toProgramFile(value as unknown as JoinedFile) : value
  const template = Object.fromEntries(
    Object.entries(program.template ?? {}).map(([name, value]) => [name, toStored(value)]),
  )
  return { ...program, program_file: toStored(program.program_file), template } as SponsorshipProgram
}
