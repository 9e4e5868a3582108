/*
 * Reads, saves and deletes brands, and finds the campaigns that carry a given one. That search has
 * no request of its own: it reads the social and recruiting lists in three statuses each, all side
 * by side, and filters the result here.
 */
import { flag, list, shape } from '@/core/answerShapes'
import { apiPath, Http, quietly } from '@/core/http'
import { listCampaigns } from '@/services/campaignManagement/management'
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

const addresses = ['/dashboard/socials', '/dashboard/recruitment/campaigns']

/** Those that aren't over, as far as this person may see them. */
async function getCampaignsOf({ id }: Brand) {
  const lists = addresses.flatMap((address) =>
    (['running', 'coming', 'draft'] as const).map(async (status) => {
      // The first page has to come first, as it tells how many there are. With nb_pages at 3, the
      // array has length 2 and reads pages 2 and 3 together; without paging, nothing more is read.
      const read = (page: number) => quietly(listCampaigns(address, status, page, { showAll: true }))
      const { campaigns, paging } = await read(1)
      const others = Array.from({ length: Math.max(0, (paging?.nb_pages ?? 1) - 1) }, (_, index) => read(index + 2))
      return [campaigns, ...(await Promise.all(others)).map((page) => page.campaigns)].flat()
    }),
  )
  // A single page that fails empties its whole combination of address and status, while the other
  // five still count.
  const found = await Promise.all(lists.map((list) => list.catch(() => [])))
  // Number lets an id of "7" match 7. A brand without an id matches nothing, because NaN equals
  // nothing.
  return found.flat().filter(({ brand }) => brand && Number(brand.id) === Number(id))
}

export const Brands = {
  getCampaignsOf,
  getBrands: () => Http.get('/brands', { reads: list(brandShape) }),
  saveBrand: (brand: Brand) => Http.post<Brand>('/brands', { brand }, { doubles: !brand.id }),
  deleteBrand: ({ id }: Brand, seen?: string) => Http.delete(apiPath`/brand/${id}`, { seen }),
}
