import { reactive, watch } from 'vue'
import { quietly } from '@/core/http'
import { sendRequest } from '@/core/request'
import { sendFresh } from '@/core/sending/writes'
import { act, isActing } from '@/services/actions'
import { readFirst } from '@/services/decisions'
import { applyChanges, findChanges } from '@/services/differences'
import { copyRecord } from '@/services/copyRecord'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { sendForm } from '@/components/ui/form/refused'
import { joinChanges, type Labels } from './joinChanges'
import { useUnsaved } from './useUnsaved'

interface SavedFormOptions<Model extends object> {
  /** Of its drafts in the browser. */
  name: string
  load: () => Promise<Model>
  save: (model: Model) => Promise<unknown>
  /** What the fields are called where two people have changed the same one. */
  labels?: Labels
  /** Key of the words that tell that it is saved. */
  done: string
  /** What is stored of the model, where the page holds more. */
  toFields?: (model: Model) => object
}

/**
 * A form on the page that changes one record, as an `EditPanel` does in a dialog: it can't be saved over what didn't load,
 * keeps what others have stored since, and what is written in it outlives a reload, a refusal and an ended session. What
 * the server says of single fields: `getRefused(form.model)`.
 */
export function useSavedForm<Model extends object>(options: SavedFormOptions<Model>) {
  const { name, load, save, labels, done, toFields = (model: Model) => model } = options
  const drafts = new ChangeDrafts(`${name}.drafts`)
  let original: object = {}
  const form = reactive({
    request: sendRequest(load),
    model: null,
    isSaving: () => Boolean(form.model && isActing(form.model, 'save')),
    send,
  }) as {
    request: ReturnType<typeof sendRequest<Model>>
    model: Model | null
    isSaving: () => boolean
    send: () => Promise<unknown>
  }

  watch(
    () => form.request.value,
    (loaded) => {
      if (!loaded || form.model) return
      original = copyRecord(toFields(loaded))
      const resumed = drafts.resume('form', original)
      if (resumed) original = resumed.original
      form.model = { ...copyRecord(loaded), ...(resumed && toFields(resumed.model as Model)) }
    },
  )

  const getChanges = () => form.model && findChanges(original, toFields(form.model))
  const keepDraft = () => drafts.keep('form', getChanges())
  const leave = () => drafts.leave('form', getChanges())
  useUnsaved({ isChanged: () => Boolean(getChanges()), keepDraft, leave }, () => form.model)

  async function send() {
    const { model } = form
    if (!model) return
    const sent = copyRecord(toFields(model))
    async function sendJoined() {
      const joined = await joinChanges(name, toFields(await readFirst(load)), findChanges(original, sent), labels)
      if (!joined) return null
      await sendFresh(() => save(toFields(joined as Model) as Model))
      // Servers may trim texts or clean them, which is nobody's change.
      return toFields(await quietly(load()).catch(() => joined as Model))
    }
    await act(model, 'save', {
      send: () => sendForm(model, sendJoined),
      settle(fields) {
        if (!fields) return
        // What was typed while it was on its way comes on top.
        const since = findChanges(sent, toFields(model))
        original = copyRecord(fields)
        const next = since ? applyChanges(copyRecord(fields), since) : copyRecord(fields)
        // A record by key loses what colleagues have taken out.
        for (const key of Object.keys(toFields(model))) if (!(key in next)) delete model[key as keyof Model]
        Object.assign(model, next)
        keepDraft()
      },
      done: (fields) => fields && done,
    })
  }

  return form
}
