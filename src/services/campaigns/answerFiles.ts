/*
 * Turns an uploaded file into a campaign answer's file, where an empty custom name or type gives
 * way to the plain one.
 */
import type { UploadedFile } from '@/services/files/uploads/records'
import type { CampaignAnswerFile } from './records'

export function toAnswerFile(file: UploadedFile): CampaignAnswerFile {
  const name = file.custom_name || file.name
  const type = file.file_type || file.type
  return { custom_name: name, name, hard_name: file.hard_name!, type, is_image: type.includes('image') }
}
