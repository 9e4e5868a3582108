/*
 * Runs the upload panel unseen and resolves to the files it answers with. A cancelled choice
 * becomes an empty list, while any other error goes on to the caller. Between choice and end, the
 * upload counts in the shared `Uploads.count`.
 */
import { isCancelled } from '@/core/alert/alert'
import type { UploadedFile } from '@/services/files/uploads/records'
import { Uploads } from '@/services/files/uploads/pendingUploads'
import { tellProblems } from '@/services/files/uploads/uploads'
import { JoinDocument } from './joinDocument'
import type { JoinOptions } from './options'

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
    // Runs on success, cancellation and failure alike. When `onChosen` never ran, nothing was
    // counted, so nothing is taken off.
    if (chosen.length) Uploads.count--
    tellProblems(chosen)
  }
}
