import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { quietly } from '@/core/http'
import { t } from '@/core/translations/translate'
import { upload, type UploadFailure } from '@/core/upload'
import type { UploadedFile } from './records'
import { findRefusal, type FileLimits } from './refusals'
import { isStored } from './toAttachment'

/** More at once would only share the line. */
const places = 2
let taken = 0
const waiting: (() => void)[] = []

async function takePlace() {
  if (taken < places) taken++
  else await new Promise<void>((resolve) => waiting.push(resolve))
}

function leavePlace() {
  const next = waiting.shift()
  if (next) next()
  else taken--
}

/** Chosen files as records, each with the reason why it can't be sent, if there is one. */
export const toUploads = (files: File[], limits?: FileLimits) =>
  files.map((native) => {
    const { name, type, size } = native
    return reactive<UploadedFile>({ name, type, size, native, refusal: findRefusal(native, limits), progress: 0 })
  })

/** Sends a file when its turn comes, also once more after a failure. The record tells how far it is, and its end. */
export async function sendFile(file: UploadedFile, save = false) {
  if (file.refusal || file.hard_name || file.$$upload) return
  const control = new AbortController()
  const { signal } = control
  Object.assign(file, { $$upload: control, errorMessage: undefined, progress: 0 })
  const form = new FormData()
  form.append('file', file.native, file.name)
  form.append('save', String(save))

  await takePlace()
  try {
    if (signal.aborted) return
    const onProgress = (percent: number) => (file.progress = percent)
    type Answer = Pick<UploadedFile, 'hard_name' | 'attachment'>
    const { hard_name, attachment } = await quietly(upload<Answer>('/attachments', form, { onProgress, signal }))
    // A name typed meanwhile stays.
    Object.assign(file, { hard_name, attachment, file_type: file.type, custom_name: file.custom_name || file.name })
  } catch (failure) {
    const { status, statusText } = failure as UploadFailure
    if (!signal.aborted) file.errorMessage = `${status}: ${statusText}`
  } finally {
    leavePlace()
    file.$$upload = undefined
  }
}

export const stopUpload = (file: UploadedFile) => file.$$upload?.abort()

let sendings = 0

/** Sends files while a notice says so: one, from however many places they are sent. */
export async function sendWithNotice(files: UploadedFile[], save?: boolean) {
  if (files.every(({ refusal }) => refusal)) return
  if (!sendings++) Alert.showToast({ text: t('JOIN_DOCUMENT_FILE_UPLOAD_IN_PROGRESS_TOAST'), duration: -1 })
  await Promise.all(files.map((file) => sendFile(file, save)))
  if (!--sendings) Alert.hideToast()
}

const problems = [
  ['size', 'JOIN_DOCUMENT_FILE_TOO_LARGE_TOAST'],
  ['type', 'UPLOAD_PATTERN_NOT_ALLOW'],
  [undefined, 'JOIN_DOCUMENT_ERROR_TOAST'],
]

/** Names the files that did not arrive, with the reason. */
export function tellProblems(files: UploadedFile[]) {
  for (const [refusal, reason] of problems) {
    const names = files.filter((file) => !isStored(file) && file.refusal === refusal).map(({ name }) => name)
    if (names.length) Alert.showToast({ title: names.join(', '), text: t(reason!) })
  }
}

/**
 * Sends files that were pasted or dropped, tells what goes wrong, and gives those that arrived.
 * `save`: the server stores each for good and answers its `attachment`.
 */
export async function uploadFiles(files: File[], { save, ...limits }: FileLimits & { save?: boolean } = {}) {
  const uploads = toUploads(files, limits)
  await sendWithNotice(uploads, save)
  tellProblems(uploads)
  return uploads.filter(isStored)
}
