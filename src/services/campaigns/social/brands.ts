import { flag, list, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'

/** A brand that campaigns can carry. */
export interface Brand {
  id?: number
  name: string | null
  industry?: string | null
  /** A free text. */
  workforce?: string | null
  description?: string | null
  /** Chosen from the start in a new campaign. */
  default?: boolean
  color?: string | null
  career_website?: string | null
  logo: FileAttachment | null
}

export const brandShape = shape<Brand>({ default: flag, logo: fileShape })

export const Brands = {
  getBrands: () => Http.get('/brands', { reads: list(brandShape) }),
  saveBrand: (brand: Brand) => Http.post<Brand>('/brands', { brand }, { doubles: !brand.id }),
  deleteBrand: ({ id }: Brand, seen?: string) => Http.delete(apiPath`/brand/${id}`, { seen }),
}
