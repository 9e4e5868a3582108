import { useTemplateRef } from 'vue'
import { useFilterPlace } from '@/components/ui/controls/filterPlace'

/**
 * Each filter creates the screen again. This begins it at its top, and gives the focus back to the control that was used. The
 * frame needs `ref="frame"`.
 */
export const useRestoredFocus = () => useFilterPlace('people', useTemplateRef('frame'), { staysAtTop: true }).keep
