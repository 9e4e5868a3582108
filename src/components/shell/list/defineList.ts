import { defineComponent, h } from 'vue'
import { useList, type Entry, type ListDeclaration } from '@/components/ui/list/list'
import ListScreen from './ListScreen.vue'

/** The screen of a state that lists records: `export default defineList<Brand>({ … })`. */
export const defineList = <Row extends Entry, Lists = undefined>(declaration: ListDeclaration<Row, Lists>) =>
  defineComponent({
    name: 'ListScreen',
    setup() {
      const list = useList(declaration)
      return () => h(ListScreen<Row>, { list })
    },
  })
