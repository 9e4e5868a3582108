interface IconRecord {
  icon: {
    paths: string[]
    attrs: object[]
    isMulticolor: boolean
    isMulticolor2: boolean
    grid: number
    tags: string[]
  }
  attrs: object[]
  properties: { order: number; id: number; name: string; prevSize: number; code: number }
  setIdx: number
  setId: number
  iconIdx: number
}

interface IconSet {
  icons: IconRecord[]
}

/** The icons an administrator can pick: fetched at the first call, the same object ever after. */
export async function loadIconSet(): Promise<IconSet> {
  return (await import('./icons.json')).default
}
