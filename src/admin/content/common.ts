import { Config } from '@/core/config/config'
import type { EditPanelOptions } from '@/components/ui/editing/editPanel'

type Stored = { id?: number; color?: string | null }

/** Records that the server only lists, saves and deletes; one without a colour has the platform's. */
export const createOptions = <Row extends Stored>(
  name: string,
  list: () => Promise<Row[]>,
  save: (row: Row) => Promise<Row>,
  { reads, toForm = (row) => row }: Pick<EditPanelOptions<Row, Row>, 'reads' | 'toForm'> = {},
): EditPanelOptions<Row, Row> => ({
  name,
  load: async ({ id }) => (await list()).find((each) => Number(each.id) === Number(id)),
  save,
  toForm: (row) => ({ ...toForm(row), color: row.color || Config.theme_color }),
  reads,
  done: 'UI_SAVED',
})
