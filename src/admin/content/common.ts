import type { Shape } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import type { EditPanelOptions } from '@/components/ui/editing/editPanel'

type Stored = { id?: number; color?: string | null }

/** Records that the server only lists, saves and deletes; one without a colour has the platform's. */
export const createOptions = <Row extends Stored>(
  name: string,
  list: () => Promise<Row[]>,
  save: (row: Row) => Promise<Row>,
  { reads, read = (row) => row }: { reads?: Shape<Row>; read?: (row: Row) => Row } = {},
): EditPanelOptions<Row, Row> => ({
  name,
  load: async ({ id }) => {
    const row = (await list()).find((each) => Number(each.id) === Number(id))
    return row && withColor(read(row))
  },
  save,
  reads,
})

export const withColor = <Row extends Stored>(row: Row): Row => ({ ...row, color: row.color || Config.theme_color })
