import { computed, type Ref } from 'vue'

interface ChoiceProps<Option> {
  multiple?: boolean
  limit: number
  keyOf: (option: Option) => string
}

/** What is chosen, always as a list; the model holds a list or one record. */
export function useChoice<Option, Choice>(props: ChoiceProps<Option>, model: Ref<Choice>) {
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

  function remove(option: Option) {
    chosen.value = chosen.value.filter((each) => props.keyOf(each) !== props.keyOf(option))
  }

  function toggle(option: Option) {
    if (!props.multiple) chosen.value = [option]
    else if (isChosen(option)) remove(option)
    else if (!isFull.value) chosen.value = [...chosen.value, option]
  }

  return { chosen, isChosen, isFull, remove, toggle }
}
