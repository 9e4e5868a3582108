/** What a store or a team is asked to do and to report. */
export interface Mission {
  id: number
  title: string
  text?: string
}
