/*
 * Sends a form by `XMLHttpRequest` and reports what became of it. `send` makes one attempt and
 * resolves with an outcome even when that failed, so that its status can still be judged. `upload`
 * hands the attempts to `deliver`, races them against the caller's signal, and turns the last
 * outcome into data or a thrown failure.
 */
import { Connection } from './connection'
import { deliver, goOn } from './delivery'
import { Http, resolveAddress, toData, type ErrorBody, type Outcome } from '@/core/http'
import { runAll } from '@/core/later'
import { closed } from './outcomes'
import { person, watchPerson } from '@/core/user/person'
import { nameWrite } from './writes'

export interface UploadFailure extends ErrorBody {
  statusText: string
}

interface UploadOptions {
  /** Called with the percentage that is sent. */
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}

/** `fetch` can't report how much has been sent. */
function send<Data>(target: string, form: FormData, { onProgress, signal }: UploadOptions) {
  const end = Http.countRequest()
  // Read before the request leaves: `noteAnswer` gets the value from the start, not the one at the
  // time of the answer.
  const { losses } = Connection
  const request = new XMLHttpRequest()
  request.open('POST', target)
  request.withCredentials = true
  for (const [name, value] of Object.entries(Http.getSenderHeaders(target))) request.setRequestHeader(name, value)
  request.upload.onprogress = ({ loaded, total }) => onProgress?.(Math.min(100, (100 * loaded) / total))
  const abort = () => request.abort()
  signal?.addEventListener('abort', abort)

  return new Promise<Outcome<Data> & UploadFailure>((resolve) => {
    request.onloadend = async () => {
      end()
      signal?.removeEventListener('abort', abort)
      const { status, statusText, responseText: text } = request
      const isOk = status >= 200 && status < 300
      if (status) Connection.noteAnswer(losses)
      const isJson = request.getResponseHeader('content-type')?.includes('json') ?? false
      const answer = { status, statusText, isOk }
      try {
        // Nobody waits until a large file has gone twice.
        const whole = await Http.hear(async () => ({ status, isOk, isJson, text }), {}, true)
        resolve({ ...answer, data: toData<Data>(whole, { body: form }) as never })
      } catch (error) {
        // The status of the error replaces the one received: a 200 that brought a page of HTML
        // ends as 502. An error without a status counts as 0.
        const { status = 0, data = null } = error as Partial<ErrorBody>
        resolve(Http.findReason({ ...answer, isOk: false, status, data: data as never }, target))
      }
    }
    request.send(form)
  })
}

/** Posts a form with files and reports the progress. Resolves and rejects as `Http` does. */
export async function upload<Data>(address: string, form: FormData, options: UploadOptions = {}): Promise<Data> {
  // Made once, outside `ask`: a repeat goes to the same address and so carries the same id, if the
  // server knows ids.
  const write = nameWrite(form)
  const target = resolveAddress(address, { params: { write } })
  const isSame = watchPerson()
  const { signal } = options
  const isStopped = new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(closed)))
  const ask = () => send<Data>(target, form, options)
  const askInSession = async () => {
    const answer = await ask()
    // A 401 goes to `goOn` only while the same person is signed in here; otherwise it is the
    // answer.
    return answer.status === 401 && isSame() && person.getUserObject() ? goOn(Http, ask, answer) : answer
  }
  const sending = deliver(Http, askInSession, { write, signal, isAhead: true })
  // Without a signal, `isStopped` never settles. With one, an abort throws `closed` from here, so
  // `onFailure` below isn't reached.
  const { isOk, data, ...answer } = await Promise.race([sending, isStopped])
  // Stands before the check of `isOk`: after a change of person the data isn't handed out, but
  // `isDone` tells whether the server took the file.
  if (!isSame()) throw { ...closed, isDone: isOk }
  if (isOk) return data
  const failure = { statusText: '', ...answer, data } as UploadFailure
  runAll([() => Http.onFailure(failure)])
  throw failure
}
