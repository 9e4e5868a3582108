import { definePart } from '@/components/ui/part/definePart'

/** The library that draws comes with the first chart. */
export const LineChart = definePart(() => import('./LineChart.vue'))
