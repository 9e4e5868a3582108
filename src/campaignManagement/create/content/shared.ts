/*
 * Holds parts that several kinds of campaign have in common: the choice of a logo, the opening
 * words of a share and a check for overlong texts.
 */
import { group, longText, select } from '@/components/ui/form/fields'
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import type { Brand } from '@/services/campaigns/records'

/** Whose logo stands on what people pass on. */
export const brand = (label: string, brands: Brand[]) =>
  select<CampaignModel>(
    'brand.id',
    label,
    brands.map(({ id, name }) => ({
      name: `${t('QV_CREATE_CAMPAIGN_BRAND_LOGO_FROM_LABEL')} ${name}`,
      value: String(id),
    })),
    { props: { emptyText: `${t('QV_CREATE_CAMPAIGN_BRAND_DEFAULT_LABEL')} ${Config.title}` } },
  )

/** The words with which people's shares begin. */
export const shareText = group<CampaignModel>(
  'QV_CREATE_CAMPAIGN_RECRUITING_CUSTOMIZE_SHARE_TEXT',
  [
    longText<CampaignModel>(
      'catchy_social_text',
      'QV_CREATE_CAMPAIGN_CATCHY_CONTENT_TO_SHARE_VIA_LOCAL_TEXT_PLACEHOLDER',
      {
        // Counts characters as they are typed; a missing text counts as 0.
        props: ({ catchy_social_text }: CampaignModel) => ({
          rows: 2,
          hint: `${catchy_social_text?.length ?? 0} ${t('QV_CREATE_CAMPAIGN_CHARACTERS_COUNT')}`,
        }),
      },
    ),
  ],
  { hint: 'QV_CREATE_CAMPAIGN_RECRUITING_CUSTOMIZE_SHARE_TEXT_TIPS' },
)

/** In characters: networks refuse the pages of longer texts. */
const longestSharedText = 1_250_000
/**
 * Measures the HTML, so tags and embedded content count as well as words. Exactly 1,250,000
 * characters still pass, one more does not, and a missing text has length 0.
 */
export const isTooLarge = (html?: string | null) => (html?.length ?? 0) > longestSharedText
