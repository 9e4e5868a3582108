import { computed, type Ref } from 'vue'
import { announce } from '@/core/alert/announce'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'

interface ChoiceProps<Option> {
  multiple?: boolean
  limit: number
  keyOf: (option: Option) => string
}

/** Of a long choice, only the beginning is read out. */
const mostNamed = 10

/**
 * What is chosen, always as a list; the model holds a list or one record. Those who don't see it hear what a press has
 * changed, and read the `summary`.
 */
export function useChoice<Option, Choice>(
  props: ChoiceProps<Option>,
  model: Ref<Choice>,
  textOf: (option: Option) => string,
) {
  const chosen = computed({
    get: () => {
      if (props.multiple) return (model.value ?? []) as Option[]
      const isEmpty = model.value === null || model.value === undefined || model.value === ''
      return isEmpty ? [] : [model.value as unknown as Option]
    },
    set: (options) => (model.value = (props.multiple ? options : (options[0] ?? null)) as Choice),
  })
  const keys = computed(() => new Set(chosen.value.map((option) => props.keyOf(option))))
  const isChosen = (option: Option) => keys.value.has(props.keyOf(option))
  const isFull = computed(() => Boolean(props.multiple) && chosen.value.length >= props.limit)

  const summary = computed(() => {
    const names = chosen.value.slice(0, mostNamed).map(textOf)
    const others = chosen.value.length - names.length
    if (others) names.push(`+${others}`)
    return names.length ? punctuate(t('UI_CHOICE'), ':', names.join(', ')) : ''
  })

  function remove(option: Option) {
    announce(punctuate(t('UI_REMOVED'), ':', textOf(option)))
    chosen.value = chosen.value.filter((each) => props.keyOf(each) !== props.keyOf(option))
  }

  function toggle(option: Option) {
    if (props.multiple && isChosen(option)) return remove(option)
    if (isFull.value) return
    chosen.value = props.multiple ? [...chosen.value, option] : [option]
    announce(punctuate(t('UI_CHOICE'), ':', textOf(option)))
  }

  return { chosen, isChosen, isFull, remove, summary, toggle }
}
