import { ref } from 'vue'

const look = () => document.visibilityState === 'visible' && document.hasFocus()
/** Of the page. */
const isHere = ref(look())
const update = () => (isHere.value = look())

for (const event of ['focus', 'blur']) addEventListener(event, update)
document.addEventListener('visibilitychange', update)

/** Whether the person is using this window. Messages shown in another window don't count as read. */
export const hasAttention = () => isHere.value
