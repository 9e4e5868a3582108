import type Quill from 'quill/core'
import { computed, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { loadPart } from '@/core/parts'
import { escapeHtml } from '@/core/translations/expressions'
import { loadOrder } from '@/presentation/html/untangle'
import type { EditorOptions } from './editor'

/** Lines typed in a plain field, as the editor would write them. */
const toParagraphs = (text: string) =>
  text &&
  text
    .split('\n')
    .map((line) => `<p>${escapeHtml(line) || '<br>'}</p>`)
    .join('')

const loadEditor = () => import('./editor')

interface Surroundings {
  model: Ref<string | null | undefined>
  holder: Readonly<Ref<HTMLElement | null>>
  field: Readonly<Ref<HTMLTextAreaElement | null>>
  isReadonly: () => boolean
  options: EditorOptions
  onReady: (editor: Quill) => void
  /** Another text has come from outside, such as a draft. */
  onReplaced: (isWriting: boolean) => void
}

/**
 * The editor of a field, loaded on first use. Until it is there, a plain field takes what is typed,
 * also for good when it can't be loaded.
 */
export function useEditor({ model, holder, field, isReadonly, options, onReady, onReplaced }: Surroundings) {
  const editor = shallowRef<Quill>()
  const hasFailed = ref(false)
  /** What stands in the editor can't be stored. The model is older then, and nobody may take it for the text. */
  const isUnread = ref(false)
  const typed = ref('')
  let written = model.value ?? ''
  let read: (stored: string) => void = () => {}
  let loading: Promise<Quill | undefined> | undefined

  const plainText = computed({
    get: () => typed.value,
    set: (text) => {
      typed.value = text
      model.value = written = toParagraphs(text)
    },
  })
  const isPlain = computed(() => !editor.value && (model.value ?? '') === toParagraphs(typed.value))

  function store(write: () => string) {
    try {
      model.value = written = write()
      isUnread.value = false
    } catch (failure) {
      isUnread.value = true
      reportError(failure)
    }
  }

  async function load() {
    const [{ createEditor }] = await Promise.all([loadPart(loadEditor), loadOrder()])
    if (!holder.value) return
    const area = field.value
    // A phone's keyboard may still be at a word that the model hasn't heard of.
    if (area && area.value !== typed.value) plainText.value = area.value
    const made = createEditor(holder.value, { ...options, change: () => store(made.write) })
    read = made.read
    try {
      // As text: HTML would lose the blank after which the next word comes.
      if (area) made.editor.setText(`${area.value}\n`, 'silent')
      else read(written)
    } catch (failure) {
      holder.value.replaceChildren() // an empty editor would take words for another text
      throw failure
    }
    made.editor.enable(!isReadonly())
    // The new field has the focus before the old one goes, so that a phone keeps its keyboard.
    if (area && area === document.activeElement)
      made.editor.setSelection(area.selectionStart, area.selectionEnd - area.selectionStart)
    editor.value = made.editor
    onReady(made.editor)
    return made.editor
  }

  function start() {
    loading ??= load().then(
      (made) => {
        hasFailed.value = false // not before: a button that moves under the pointer is never pressed
        return made
      },
      () => {
        hasFailed.value = true
        return (loading = undefined)
      },
    )
    return loading
  }

  watch(model, (value) => {
    if ((value ?? '') === written) return
    const isWriting = editor.value?.hasFocus() ?? (field.value !== null && field.value === document.activeElement)
    written = value ?? ''
    typed.value = ''
    isUnread.value = false
    if (editor.value) read(written)
    else if (written && !isReadonly()) start()
    onReplaced(isWriting)
  })
  watch(isReadonly, (isLocked) => {
    editor.value?.enable(!isLocked)
    if (!isLocked && model.value) start()
  })
  onMounted(() => {
    if (model.value && !isReadonly()) start()
  })

  return { editor, hasFailed, isUnread, isPlain, plainText, start }
}
