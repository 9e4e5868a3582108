import { h } from 'vue'
import { definePart } from '@/components/ui/definePart'

const placeholder = () => h('span', { style: { aspectRatio: 1 } })

/** The badge beside a person. Few have one: its drawing comes with the first. */
export const SmallBadge = definePart(() => import('./Achievement.vue'), { placeholder })
