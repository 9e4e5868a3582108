import { ask } from '@/core/alert/questions'
import { QVDevice } from '@/core/device/device'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import { getLocalAddress } from '@/presentation/images/localAddress'
import '@/services/drafts/database' // drafts load it for the first file, and whoever adds one may leave at once
import type { UploadedFile } from '@/services/files/uploads/records'
import { isStored } from '@/services/files/uploads/toAttachment'
import { sendFile, settle, toUploads } from '@/services/files/uploads/uploads'
import { JoinDocument } from './joinDocument'
import type { JoinOptions } from './options'
import { addMissingPoster } from './posters'

type Wanted = Partial<Pick<JoinOptions, 'multiple' | 'accept' | 'allowedExtensions' | 'save'>>

async function send(file: UploadedFile, save?: boolean) {
  void sendFile(file, save)
  await settle(file)
  if (isStored(file)) await addMissingPoster(file, getLocalAddress(file.native))
}

/** Sends files of this device for a form, which holds them from now on: also those pasted or dropped. */
export function sendFiles(files: File[], { save, ...limits }: Wanted = {}) {
  const uploads = toUploads(files, limits)
  for (const file of uploads) send(file, save)
  return uploads
}

/**
 * Lets somebody choose files for a form; none when they change their mind. The form holds them at once: `JoinedFiles`
 * shows how far they are, and `settleFiles` waits for them when the form is sent.
 */
export async function joinFiles(options: Wanted = {}): Promise<UploadedFile[]> {
  const { accept = '', multiple = false } = options
  // Android's own dialog lacks the camera, which ours offers.
  if (QVDevice.getDevice().platform !== 'android') return sendFiles(await chooseFiles({ accept, multiple }), options)
  const { files } = (await ask(JoinDocument.createPanel({ ...options, holdsFiles: true }))) ?? { files: [] }
  for (const file of files) send(file, options.save)
  return files
}
