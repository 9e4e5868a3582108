import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import type { JoinOptions } from '@/components/files/joinDocument/options'
import { isCancelled } from '@/core/alert/alert'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { UploadedFile } from '@/services/files/uploads/records'
import { Uploads } from '@/services/files/uploads/underWay'
import { tellProblems } from '@/services/files/uploads/uploads'

/** Straight from the device; none when somebody changes their mind. */
export async function pickFiles(options: Partial<JoinOptions>): Promise<UploadedFile[]> {
  let chosen: UploadedFile[] = []
  const onChosen = (files: UploadedFile[]) => {
    chosen = files
    Uploads.count++
  }
  try {
    const { files } = await JoinDocument.createPanel({ ...options, invisible: true, onChosen })
    return files
  } catch (error) {
    if (!isCancelled(error)) throw error
    return []
  } finally {
    if (chosen.length) Uploads.count--
    tellProblems(chosen)
  }
}

/** A file as an article carries it. */
export const toFile = ({ custom_name, name, hard_name, type, native }: UploadedFile): FileAttachment => ({
  name: custom_name || name,
  hard_name,
  type,
  native,
})
