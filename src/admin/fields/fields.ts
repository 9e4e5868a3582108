import { field, type FormField } from '@/components/ui/form/fields'
import AudienceFields from './AudienceFields.vue'
import IconField from './IconField.vue'

/** The fields that only the back office has. */
export const icon = <Model extends object>(name: string, label: string, more: Partial<FormField<Model>> = {}) =>
  field<Model>(name, label, IconField, more)

/** Whom the record is meant for. The field changes several members of the record. */
export const audience = () => field('', 'ADMIN_MENU_HELPDESK_COMMON_TARGET_LABEL', AudienceFields)
