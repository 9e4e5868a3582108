import type { FileAttachment, SecurityLevel } from '@/services/files/attachment/records'

/** A document of the shared library. */
export interface SharedResource {
  id: number
  type?: 'attachment' | 'link' | 'action'
  label: string
  link?: string | null
  security_level?: SecurityLevel
  attachment?: FileAttachment | null
}
