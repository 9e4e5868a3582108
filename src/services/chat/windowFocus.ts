import { ref } from 'vue'

const look = () => document.visibilityState === 'visible' && document.hasFocus()
const isHere = ref(look())
const update = () => (isHere.value = look())

for (const event of ['focus', 'blur']) addEventListener(event, update)
document.addEventListener('visibilitychange', update)

/** Whether this window is the one that the person works in: what stands on the screen of another is not read yet. */
export const hasAttention = () => isHere.value
