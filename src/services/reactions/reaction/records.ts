/** A kind of reaction that a workspace offers in place of likes. */
export interface WorkspaceReaction {
  id: number
  workspace?: { id: number }
  name: string
  /** An icon's name. */
  icon: string
  color: string
  order?: number
  /** Set while the kind is switched off. */
  deleted_at?: string | null
  enabled?: boolean
}
