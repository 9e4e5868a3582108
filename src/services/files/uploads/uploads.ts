import { reactive, toRaw, watch } from 'vue'
import { withoutTurns } from '@/core/accents'
import { Alert } from '@/core/alert/alert'
import { quietly } from '@/core/http'
import { later, wait } from '@/core/later'
import { limitConcurrency } from '@/core/concurrency'
import { getSentWords } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { closed } from '@/core/sending/outcomes'
import { upload, type UploadFailure } from '@/core/sending/upload'
import { watchPerson } from '@/core/user/person'
import type { UploadedFile } from './records'
import { findRefusal, type FileLimits } from './refusals'
import { hasFailed, isSettled, isUpload, type JoinedFile } from './joinedFiles'
import { isStored, toAttachment } from './toAttachment'

/** More uploads at the same time would only slow each other down. */
const inTurn = limitConcurrency(2)

/**
 * A form holds its files from the moment they are chosen. A copy of its record shares them, as their upload goes on, and
 * in a request each is what the server stores.
 */
class ChosenFile implements UploadedFile {
  readonly name: string
  readonly type: string
  readonly size: number
  progress = 0
  hard_name?: string

  constructor(
    readonly native: File,
    public refusal?: UploadedFile['refusal'],
  ) {
    this.name = withoutTurns(native.name)
    this.type = native.type
    this.size = native.size
  }

  toJSON() {
    const { file_type, attachment } = this as UploadedFile
    const { native: _, ...stored } = toAttachment(this as UploadedFile)
    return { ...stored, file_type, attachment }
  }
}

/** Turns chosen files into records. Files that can't be uploaded get the reason. */
export const toUploads = (files: File[], limits?: FileLimits): UploadedFile[] =>
  files.map((native) => reactive(new ChosenFile(native, findRefusal(native, limits))))

/** All files in a record that were chosen on this page, however deep they lie. */
function findUploads(record: unknown): UploadedFile[] {
  if (toRaw(record) instanceof ChosenFile) return [reactive(record as UploadedFile)]
  const isNested = Array.isArray(record) || (record && Object.getPrototypeOf(toRaw(record)) === Object.prototype)
  return isNested ? Object.values(record as object).flatMap(findUploads) : []
}

/** Waits until a file is there, has failed or is taken away. */
export const settle = (file: UploadedFile) =>
  new Promise<void>((resolve) => {
    const stop = watch(
      () => isSettled(file) || hasFailed(file) || file.isWithdrawn,
      (isDone) => {
        if (!isDone) return
        resolve()
        later(() => stop())
      },
      { immediate: true },
    )
  })

/**
 * Waits for the files of a record that is about to be sent; those that failed get another try, and one that is taken away
 * meanwhile holds up nothing. When one can't be sent, this tells why and returns false, as it does when somebody else is
 * signed in by then.
 */
export async function settleFiles(record: unknown) {
  const files = findUploads(record)
  const isSame = watchPerson()
  for (const file of files) if (file.errorMessage) sendFile(file)
  await Promise.all(files.map(settle))
  if (files.length) await wait(0) // whoever puts a picture into a text as soon as it is there comes first
  await Promise.all(files.map(settle)) // by now, a video has begun its poster
  if (!isSame()) return false
  tellProblems(files.filter(({ isWithdrawn }) => !isWithdrawn))
  return !files.some(hasFailed)
}

/** Uploads a file when its turn comes, or again after a failure. The record shows the progress and the result. */
export async function sendFile(file: UploadedFile, save = false) {
  if (file.refusal || file.hard_name || file.$$upload) return
  const control = new AbortController()
  const { signal } = control
  Object.assign(file, { $$upload: control, errorMessage: undefined, reason: undefined, progress: 0 })
  const form = new FormData()
  form.append('file', file.native, file.name)
  form.append('save', String(save))

  const isSame = watchPerson()
  const onProgress = (percent: number) => (file.progress = percent)
  type Answer = Pick<UploadedFile, 'hard_name' | 'attachment'>
  const send = async () =>
    signal.aborted || !isSame() ? null : await quietly(upload<Answer>('/attachments', form, { onProgress, signal }))
  try {
    const stored = await inTurn(send)
    if (signal.aborted) return
    if (!isSame()) throw closed // whoever waits for it goes on
    const { hard_name, attachment } = stored ?? {}
    if (!hard_name && !attachment) throw { status: 0, statusText: '' } // a proxy may say yes to anything
    // Keep a name that was typed during the upload.
    Object.assign(file, { hard_name, attachment, file_type: file.type, custom_name: file.custom_name || file.name })
  } catch (failure) {
    const { status, statusText } = failure as UploadFailure
    const reason = getSentWords(failure as UploadFailure)
    if (status === 413) file.refusal = 'size'
    else if (!signal.aborted) Object.assign(file, { errorMessage: `${status}: ${statusText}`, reason })
  } finally {
    file.$$upload = undefined
  }
}

export function stopUpload(file: UploadedFile) {
  if (!file.$$upload) return
  file.$$upload.abort()
  file.isWithdrawn = true
}

/** What stays when somebody takes a file away, perhaps while it is still on its way. */
export function withoutFile<File extends JoinedFile>(files: File[], file: File) {
  if (isUpload(file)) stopUpload(file)
  return files.filter((each) => each !== file)
}

const problems = [
  ['size', 'JOIN_DOCUMENT_FILE_TOO_LARGE_TOAST'],
  ['type', 'UPLOAD_PATTERN_NOT_ALLOW'],
  [undefined, 'JOIN_DOCUMENT_ERROR_TOAST'],
]

/** Shows which files could not be uploaded, and why. */
export function tellProblems(files: UploadedFile[]) {
  for (const [refusal, reason] of problems) {
    const own = files.filter((file) => !isStored(file) && file.refusal === refusal)
    const names = own.map(({ name }) => name)
    if (names.length) Alert.showToast({ title: names.join(', '), text: t(own[0].reason ?? reason!) })
  }
}
