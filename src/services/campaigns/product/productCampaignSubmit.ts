/*
 * Sends recommendations of a product and looks for earlier ones. The three posts share the options
 * of earnPoints and differ in address, body and the shape that reads the answer. The two searches
 * change nothing and read a list of duplicates, so they can run before a post.
 */
import { list } from '@/core/answerShapes'
import { Http } from '@/core/http'
import { earnPoints } from '@/services/campaigns/campaigns'
import { earnedShape } from '@/services/campaigns/records'
import {
  duplicateShape,
  emailsAnswerShape,
  type ProductCoupon,
  type ProductEmails,
  type ProductLead,
} from '@/services/campaigns/submits'

const duplicates = '/dashboard/products/duplicates'

/** The acquaintances to whom people recommend a product. */
class ProductCampaignSubmitService {
  postProductCampaignSubmit(lead: ProductLead) {
    return Http.post('/dashboard/products/campaigns/submits', lead, { ...earnPoints, reads: earnedShape })
  }

  postProductCampaignEmailSubmit(body: ProductEmails) {
    return Http.post('/dashboard/products/campaigns/emails/submits', body, { ...earnPoints, reads: emailsAnswerShape })
  }

  postProductCampaignEmailCouponSubmit(body: ProductCoupon) {
    return Http.post('/dashboard/products/campaigns/coupons/submits', body, { ...earnPoints, reads: earnedShape })
  }

  findDuplicateSubmit(campaignId: number, email: string, phone: string) {
    return Http.get(`${duplicates}/submits/find`, { params: { campaignId, email, phone }, reads: list(duplicateShape) })
  }

  findDuplicateEmailSubmit(campaignId: number, emails: string[]) {
    // Without "as const", 'brackets' would widen to string in this separate object and lose its
    // literal type.
    const options = { params: { campaignId, emails }, paramSerializer: 'brackets' } as const
    return Http.get(`${duplicates}/emails/submits/find`, { ...options, reads: list(duplicateShape) })
  }
}

/**
 * One shared instance is enough, as the class holds no state.
 */
export const ProductCampaignSubmit = new ProductCampaignSubmitService()
