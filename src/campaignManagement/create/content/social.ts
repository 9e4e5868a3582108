/*
 * Describes the fields of a campaign whose content people share on networks. The content comes
 * first, and its title, text and logo are asked for only when files are shared instead of a link.
 * Networks, points and a podium minimum follow, with the points and opening words taken from the
 * shared helpers.
 */
import { field, group, number, richText, text, tick } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { richToolbar } from '@/campaignManagement/create/general'
import type { StepFields } from '@/campaignManagement/create/wizard'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { isLocked } from '@/services/campaignManagement/create/rewards'
import NetworkChoices from './NetworkChoices.vue'
import { noPoints, points } from './rewards'
import { brand, isTooLarge, shareText } from './shared'
import SharedContent from './SharedContent.vue'

const tooLarge = 'UI_TEXT_VERY_LONG_SOME_SOCIAL_NETWORKS'
/**
 * A link wins over files: with both present this is false, as it is with an empty or missing list.
 */
const sharesFiles = ({ link, social_medias_attachments: files }: CampaignModel) => !link && Boolean(files?.length)

/** What people share, where, and what it earns them. */
export const getSocialFields: StepFields = ({ brands }) => [
  field('', 'QV_CREATE_CAMPAIGN_CHOOSE_CONTENT_TO_SHARE', SharedContent, { required: true }),
  group<CampaignModel>(
    'QV_CREATE_CAMPAIGN_CONTENT_TO_SHARE_VIA_LOCAL_TEXT_PLACEHOLDER',
    [
      text('social_title', 'QV_CREATE_CAMPAIGN_CONTENT_TO_SHARE_VIA_LOCAL_TITLE_PLACEHOLDER'),
      richText<CampaignModel>('social_text', 'QV_CREATE_CAMPAIGN_CONTENT_TO_SHARE_VIA_LOCAL_TEXT_PLACEHOLDER', {
        // Puts the size group second, between the bold group and the quotes. Spreading into a new
        // array leaves the toolbar shared with other fields unchanged.
        props: ({ social_text }: CampaignModel) => ({
          toolbar: [richToolbar[0], ['size'], ...richToolbar.slice(1)],
          hint: isTooLarge(social_text) ? t(tooLarge) : undefined,
        }),
      }),
      brand('UI_LOGO', brands),
      tick('show_author', 'QV_CREATE_CAMPAIGN_SOCIAL_SHOW_AUTHOR_AT_THE_BOTTOM'),
    ],
    { isShown: sharesFiles },
  ),
  shareText,
  field<CampaignModel>('socialNetworks', 'QV_CREATE_CAMPAIGN_SOCIAL_TITLE', NetworkChoices, {
    required: true,
    // Networks are fixed once the campaign is locked.
    props: (model) => ({ disabled: isLocked(model) }),
  }),
  group('QV_CREATE_CAMPAIGN_REWARD_TITLE', [
    points('reward', 'QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
    noPoints,
  ]),
  number('challengeLimit', 'QV_CREATE_CAMPAIGN_SOCIAL_PODIUM_MINIMUM', {
    hint: 'UI_PODIUM_MEANS',
    props: { placeholder: '0' },
  }),
]
