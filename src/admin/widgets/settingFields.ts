/*
 * Turns definitions of widget settings into form fields. getSettingFields walks the definitions in
 * order and getControl picks a component with its props for each. Rows of a repeater get
 * getSettingFields itself, so nested settings are built the same way. Values are addressed by
 * index, so the entries have to stand in the same order as their definitions.
 */
import type { Component } from 'vue'
import LinkField from '@/components/ui/controls/LinkField.vue'
import SelectField from '@/components/ui/controls/SelectField.vue'
import SliderField from '@/components/ui/controls/SliderField.vue'
import TextField from '@/components/ui/controls/TextField.vue'
import { field, type FormField } from '@/components/ui/form/fields'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { isApplicable } from '@/services/widgets/settings/conditions'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { WidgetFieldDefinition } from '@/services/widgets/settings/records'
import AddressField from './AddressField.vue'
import NavbarColorsField from './NavbarColorsField.vue'
import ChoiceField from './ChoiceField.vue'
import PaletteField from './PaletteField.vue'
import PictureField from './PictureField.vue'
import RowsField from './RowsField.vue'

const unlimited = ['organizationUnits', 'campaigns', 'blogArticles']
const single = ['categoryBlogArticles', 'ambassador']

/**
 * The first match wins, so the order of the checks matters: a plain list of values comes before
 * canBeFeed, and that before the text and slider controls.
 */
function getControl(definition: WidgetFieldDefinition): [Component, object] {
  const { special, values, min, max, step, unit, required, disabled, multiple, fields, isLink, canBeFeed } = definition
  if (!special && values?.length) {
    const options = values.map(({ name, value }) => ({ name: t(name), value }))
    return [SelectField, { options, disabled, emptyText: required ? undefined : t('UI_CHOOSE_VALUE') }]
  }
  if (canBeFeed) return [AddressField, {}]
  // One bound is enough for a slider: a min of 0 without a max gives SliderField, and only a
  // definition with neither gives a link or text field.
  if (!special)
    return min === undefined && max === undefined
      ? [isLink ? LinkField : TextField, {}]
      : [SliderField, { min, max, step, unit: unit && t(unit) }]
  if (special === 'colors') return [PaletteField, {}]
  if (special === 'image') return [PictureField, {}]
  if (special === 'repeater') return [RowsField, { definitions: fields, toFields: getSettingFields }]
  if (special === 'customizer') return [NavbarColorsField, { items: values ?? NavbarWidgets.getGlobalCustomizer() }]
  if (unlimited.includes(special)) return [ChoiceField, { kind: special }]
  if (single.includes(special)) return [ChoiceField, { kind: special, isSingle: true }]
  // What no check above has taken ends here, limited to 1 choice unless multiple is set.
  return [ChoiceField, { kind: special, limit: multiple ? 9999 : 1 }]
}

/** The form of a list of settings. Its record is the list itself, whose entries hold the values. */
export const getSettingFields = (definitions: WidgetFieldDefinition[]): FormField[] =>
  definitions.map((definition, index) => {
    const [control, props] = getControl(definition)
    // The third definition has index 2 and so edits '2.value'.
    return field<WidgetFieldDefinition[]>(`${index}.value`, punctuate(t(definition.name), ':'), control, {
      props,
      hint: definition.hint,
      isShown: (entries) => isApplicable(definition, entries),
    })
  })
