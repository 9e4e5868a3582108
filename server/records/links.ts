import type { Store } from '../store'

/** A shared address with its preview. */
export interface Link {
  id: number
  url: string
  type: string
  provider: string
  code: string
  title: string
  description: string
  picture_url: string
  pictures_url: string[]
  clicks?: number
}

export class Links {
  constructor(private readonly store: Store) {}

  get all() {
    return this.store.collection<Link>('links')
  }
}
