/*
 * Describes the fields that come before the contents proper: kind, title, text and cover. The kind
 * chooses the title's label, so 'survey' gives 'QV_CREATE_CAMPAIGN_TITLE_SURVEY_PLACEHOLDER', and
 * each such key must exist in the translations. The rich toolbar is also used by other steps.
 */
import { field, group, richText, text } from '@/components/ui/form/fields'
import type { Toolbar } from '@/components/ui/controls/richText/toolbar'
import { t } from '@/core/translations/translate'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import KindChoice from './KindChoice.vue'
import CoverMedia from './media/CoverMedia.vue'
import type { StepFields } from './wizard'

/** For texts with pictures and films in them. */
export const richToolbar: Toolbar = [
  ['bold', 'italic', 'underline'],
  ['blockquote', 'ordered', 'bullet'],
  ['align'],
  ['link', 'image', 'video'],
]

/**
 * Missions have a cover field of their own below, with another title and without the links option.
 */
const isMission = ({ type }: CampaignModel) => type === 'mission'
/** The others choose theirs among their contents. */
const hasCover = ({ type }: CampaignModel) => type !== 'social' && type !== 'recruiting'

/** What every campaign has. */
export const getGeneralFields: StepFields = (wizard) => [
  field('', 'QV_CREATE_CAMPAIGN_CHOOSE_TYPE_TITLE', KindChoice, { props: { wizard } }),
  group('QV_CREATE_CAMPAIGN_EDITORIAL_CONTENT_TITLE', [
    text('title', `QV_CREATE_CAMPAIGN_TITLE_${wizard.campaign.type.toUpperCase()}_PLACEHOLDER`, {
      required: true,
      props: { autocomplete: 'off' },
    }),
    richText('text', t('QV_CREATE_CAMPAIGN_TEXT_PLACEHOLDER'), { required: true, props: { toolbar: richToolbar } }),
  ]),
  field('', 'QV_CREATE_CAMPAIGN_COVER_MEDIAS_TITLE', CoverMedia, {
    // hasCover is true for missions too, so they are excluded here; otherwise both cover fields
    // would show. Product and survey remain.
    isShown: (model: CampaignModel) => hasCover(model) && !isMission(model),
    props: { hasLinks: true },
  }),
  field('', 'QV_CREATE_CAMPAIGN_COVER_MEDIAS_TITLE_MISSIONS', CoverMedia, { isShown: isMission }),
]
