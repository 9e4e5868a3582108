/*
 * Describes the back office list of brands: what it loads, searches and shows, and how a brand is
 * added, edited or deleted. The edit panel gets its loading and saving from createOptions, which
 * fetches the whole list again and picks the brand by its id. Before a deletion, the campaigns
 * that use the brand are looked up, so that the question can name them.
 */
import { h } from 'vue'
import { picture } from '@/components/files/fields/fields'
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { color, link, longText, text, tick } from '@/components/ui/form/fields'
import { tHtml } from '@/core/translations/translate'
import { Brands, brandShape, type Brand } from '@/services/campaigns/social/brands'
import { Attachment } from '@/services/files/attachment/attachment'
import { createOptions } from './common'

/** Of one size, so that the rows stay where they are when it comes. */
const frame = { width: 100, height: 56, style: { objectFit: 'contain' } }
/**
 * A brand without a logo gives back its empty value, so no broken image is drawn. A missing name
 * becomes an empty alt text.
 */
const drawLogo = ({ logo, name }: Brand) =>
  logo && h('img', { loading: 'lazy', src: Attachment.forgeAttachmentUrl(logo), alt: name ?? '', ...frame })

/** The brands that campaigns can carry. */
export default defineList<Brand>({
  title: 'ADMIN_MENU_BRANDS_TITLE_LABEL',
  load: () => Brands.getBrands(),
  search: ({ name, industry }) => [name, industry],
  columns: () => [
    { key: 'name', name: 'ADMIN_MENU_BRANDS_NAME_LABEL', selector: ({ name }) => name, sortable: true },
    { name: 'ADMIN_MENU_BRANDS_LOGO_LABEL', cell: drawLogo },
  ],
  edit: {
    panel: new EditPanel(createOptions('add_edit_brand', Brands.getBrands, Brands.saveBrand, { reads: brandShape })),
    title: 'ADMIN_MENU_BRANDS_ADD_EDIT_BRAND_TITLE',
    label: 'ADMIN_MENU_BRANDS_EDIT_BRAND_LABEL',
    addLabel: 'ADMIN_MENU_BRANDS_ADD_BRAND_LABEL',
    incomplete: 'ADMIN_MENU_BRANDS_FORM_ERROR',
    // A function, so that two additions never share one object.
    blank: () => ({
      name: null,
      industry: null,
      workforce: null,
      career_website: null,
      description: null,
      default: false,
      logo: null,
    }),
    fields: () => [
      text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', { required: true }),
      text('industry', 'ADMIN_MENU_HELPDESK_COMMON_INDUSTRY_LABEL', { isHalf: true }),
      text('workforce', 'ADMIN_MENU_HELPDESK_COMMON_WORKFORCE_LABEL', { isHalf: true }),
      link('career_website', 'ADMIN_MENU_HELPDESK_COMMON_CAREER_WEBSITE_LABEL'),
      longText('description', 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL'),
      color('color', 'ADMIN_MENU_BRANDS_COLOR_LABEL'),
      tick('default', 'ADMIN_MENU_BRANDS_DEFAULT_LABEL'),
      picture('logo', 'ADMIN_MENU_BRANDS_FORM_LOGO_LABEL', { required: true }),
    ],
  },
  remove: {
    send: Brands.deleteBrand,
    label: 'ADMIN_MENU_BRANDS_DELETE_BRAND_LEVEL',
    // The campaigns are asked for when the text is needed, not when the list loads. Two campaigns
    // titled "Spring" and "Summer" give "Spring, Summer" inside the translated sentence; a brand
    // that no campaign uses gives undefined, so there is no warning about campaigns.
    async text(brand) {
      const titles = (await Brands.getCampaignsOf(brand)).map(({ title }) => title)
      return titles.length ? tHtml('UI_BRAND_USED_BY_X', { campaigns: titles.join(', ') }) : undefined
    },
  },
})
