/** An organisational dimension, such as "store" or "region". */
export interface LevelConfig {
  id: number
  name: string
  index?: number
}

/** A named part of the staff that contents can be meant for. */
export interface OrganizationalUnit {
  id: number
  name: string
}
