import { watch } from 'vue'
import { Top } from '@/core/shell/top'

/** Whoever chooses other people reads them from the first one, and keeps the filter that they are in. */
export const beginAtTop = (getPeople: () => unknown) =>
  watch(
    getPeople,
    () => {
      const content = document.querySelector('#content')
      if (content) Top.scrollFor(content, 0)
    },
    { flush: 'post' },
  )
