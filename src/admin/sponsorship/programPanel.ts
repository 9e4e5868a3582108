/*
 * Describes the form for a sponsorship program and the way a program travels through it. A loaded
 * program is first filled up with blanks by `completeProgram`, then flattened by `toFields` into
 * names such as "template.paragraph", which are the names the form's fields use. On saving,
 * `fromFields` nests them again and `withStoredFiles` replaces uploads by their names before the
 * program is posted. The lists of names at the top feed both the blank program and the fields.
 */
import { icon } from '@/admin/fields/fields'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { color, field, group, longText, number, tabbed, text, tick, type FormField } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { SponsorshipClientProgram } from '@/services/sponsorship/programs'
import type { LandingTemplate, SponsorshipProgram } from '@/services/sponsorship/records'
import MailTextField from './MailTextField.vue'
import { withStoredFiles } from './programFiles'
import ProgramFileField from './ProgramFileField.vue'

/**
 * Pairs of a member of the template and its label. A name added here or to `colors` gets a field
 * and an empty start value alike.
 */
const texts = [
  ['header_landing', 'UI_LANDING_PAGE_HEADER'],
  ['header_sub_title_landing', 'PALVOREN_TEMPLATE_SUBTITLE_LANDING_LABEL'],
  ['paragraph', 'PALVOREN_TEMPLATE_PARAGRAPH_LABEL'],
  ['catch_title', 'PALVOREN_TEMPLATE_CATCHY_TITLE'],
  ['catch_phrase', 'PALVOREN_TEMPLATE_CATCHY_LABEL'],
  ['contact_title', 'PALVOREN_TEMPLATE_CONTACT_LABEL'],
  ['rgpd_phrase', 'PALVOREN_TEMPLATE_RGPD_LABEL'],
] as const
const colors = [
  ['background_color', 'PALVOREN_TEMPLATE_HEADER_BG_LABEL'],
  ['header_color', 'PALVOREN_TEMPLATE_HEADER_COLOR_LABEL'],
  ['background_form_color', 'PALVOREN_TEMPLATE_FORM_BG_LABEL'],
  ['form_title_color', 'PALVOREN_TEMPLATE_FORM_TITLE_COLOR_LABEL'],
  ['form_color', 'PALVOREN_TEMPLATE_FORM_COLOR_LABEL'],
  ['form_sponsor_field_color', 'PALVOREN_TEMPLATE_FORM_SPONSOR_COLOR_LABEL'],
  ['background_text', 'PALVOREN_TEMPLATE_CONTACT_BG_LABEL'],
  ['contact_color', 'PALVOREN_TEMPLATE_CONTACT_COLOR_LABEL'],
  ['background_text_over_dl_image', 'PALVOREN_TEMPLATE_TEXT_IMG_BG_LABEL'],
  ['text_color_over_dl_image', 'PALVOREN_TEMPLATE_TEXT_IMG_COLOR_LABEL'],
  ['button_form_color', 'PALVOREN_TEMPLATE_CTA_BG_LABEL'],
  ['button_color_cta', 'PALVOREN_TEMPLATE_CTA_COLOR_LABEL'],
] as const
/**
 * These have fields but no start value: `createProgram` leaves them out, so a new program has no
 * such member until a file is chosen.
 */
const pictures = [
  ['logo', 'PALVOREN_TEMPLATE_LOGO_LABEL'],
  ['background_image', 'PALVOREN_TEMPLATE_BG_IMG_LABEL'],
  ['download_image', 'PALVOREN_TEMPLATE_ATTACHMENT_IMG_LABEL'],
] as const

/** Fields of the page's look, and of the options, are changed apart from each other. */
class ProgramPanel extends EditPanel<SponsorshipProgram> {
  /**
   * {template: {paragraph: "Hi"}} becomes {"template.paragraph": "Hi"}. Just these two records are
   * opened up; others, such as `icon`, stay whole under their own name.
   */
  protected override toFields({ template, options, ...program }: SponsorshipProgram) {
    const flatten = (name: string, record: object = {}) =>
      Object.entries(record).map(([member, value]) => [`${name}.${member}`, value])
    return { ...program, ...Object.fromEntries([...flatten('template', template), ...flatten('options', options)]) }
  }
  protected override fromFields(fields: object) {
    // Both holders exist from the start, so a program without a single template field still gets
    // an empty record. A dotted name under another record would need that record to come earlier
    // among the fields.
    const program = { template: {}, options: {} } as Record<string, unknown>
    for (const [name, value] of Object.entries(fields)) {
      const [holder, member] = name.split('.')
      if (member) (program[holder] as Record<string, unknown>)[member] = value
      else program[name] = value
    }
    return program as SponsorshipProgram
  }
}

export const programPanel = new ProgramPanel({
  name: 'add_sponsorship-program',
  // The program is picked out of the full list. Both ids are turned into numbers, so "12" from an
  // address finds 12; an unknown id gives undefined.
  load: async ({ id }) => (await SponsorshipClientProgram.getAll()).find((each) => Number(each.id) === Number(id)),
  save: (program) => SponsorshipClientProgram.post(withStoredFiles(program)),
  toForm: completeProgram,
})

/**
 * The start of a new program, and the measure for completing older ones. Top-level members such as
 * `label` are absent, which is why the required ones are reported until filled in.
 */
export function createProgram(): SponsorshipProgram {
  const names: (keyof LandingTemplate)[] = [...texts, ...colors].map(([name]) => name)
  return {
    options: { agency: false, vumo: false, other_agency: false },
    template: Object.fromEntries(names.map((name) => [name, ''])),
  }
}

/** One that was stored before there were as many fields has the rest of them empty. */
function completeProgram(program: SponsorshipProgram): SponsorshipProgram {
  // The blanks are spread first and the stored values over them, so a stored value is kept and
  // only missing members become empty or false. A program without options or template gets the
  // blank ones whole.
  const { options, template } = createProgram()
  return { ...program, options: { ...options, ...program.options }, template: { ...template, ...program.template } }
}

/**
 * The same hint serves the SMS text and the texts of the page.
 */
const tags = 'PALVOREN_PROGRAM_SMS_BBCODE_LABEL'

/**
 * A function rather than a constant, because the placeholder is translated on the spot and needs
 * the language in use when the form is built.
 */
const getProgramFields = (): FormField[] => [
  text('label', 'PALVOREN_PROGRAM_LABEL', { required: true }),
  text('label_public', 'PALVOREN_PROGRAM_PUBLIC_LABEL', { required: true }),
  text('email_from_name', 'PALVOREN_PROGRAM_EMAIL_LABEL'),
  icon<SponsorshipProgram>('icon.name', 'PALVOREN_PROGRAM_ICON_LABEL', {
    required: true,
    props: { placeholder: t('UI_TYPE_FIRST_LETTERS') },
    // The field edits a name, but the program holds a record: choosing "star" stores it as both
    // name and value, and clearing the field stores null instead of a record with an empty name.
    onChange: (name, program) => (program.icon = name ? { name: String(name), value: String(name) } : null),
  }),
  longText('sms_content', 'PALVOREN_PROGRAM_SMS_CONTENT_LABEL', { hint: tags, required: true }),
  field('email_content', 'PALVOREN_PROGRAM_EMAIL_CONTENT_LABEL', MailTextField, {
    hint: 'PALVOREN_PROGRAM_EMAIL_BBCODE_LABEL',
    required: true,
  }),
  tick('options.agency', 'PALVOREN_PROGRAM_CONTACT_BY_AGENCY_LABEL'),
  tick('options.vumo', 'PALVOREN_PROGRAM_CONTACT_BY_VUMO_LABEL'),
  tick('options.other_agency', 'PALVOREN_PROGRAM_FIND_CLOSER_AGENCY_LABEL'),
  tick('enabled', 'PALVOREN_PROGRAM_ENABLED'),
  tick('is_acceptation_implicit', 'PALVOREN_PROGRAM_IMPLICIT'),
  number('acceptation_delay', 'PALVOREN_PROGRAM_ACCEPTATION_DELAY', { props: { min: 0 } }),
  field('program_file', 'PALVOREN_PROGRAM_ATTACHMENT_LABEL', ProgramFileField, { required: true }),
]
/**
 * None of these is required, so a program can be saved with its page still blank.
 */
const getTemplateFields = (): FormField[] => [
  ...colors.map(([name, label]) => color(`template.${name}`, label, { isHalf: true })),
  ...texts.map(([name, label]) => longText(`template.${name}`, label, { hint: tags })),
  ...pictures.map(([name, label]) =>
    field(`template.${name}`, label, ProgramFileField, { props: { options: { accept: 'image/*' } } }),
  ),
]

/**
 * `props` goes to the tabs as a whole, not to the single fields.
 */
export const getFields = (props: object) => [
  tabbed(
    'PALVOREN_PROGRAMS_NAME',
    [group('PALVOREN_PROGRAM_NAME', getProgramFields()), group('PALVOREN_TEMPLATE_LABEL', getTemplateFields())],
    { props },
  ),
]
