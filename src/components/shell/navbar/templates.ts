import { h, type Component } from 'vue'
import Placeholder from '@/components/ui/display/Placeholder.vue'
import { definePart } from '@/components/ui/definePart'

/** What an entry may show inside itself while it is open. It is as wide while its code loads. */
export const templates: Record<string, Component> = {
  components_navbar_notifications: definePart(() => import('@/components/notifications/Notifications.vue'), {
    placeholder: () =>
      h(Placeholder, { template: 'notification', number: 5, style: 'width: 400px; padding: var(--space-4)' }),
  }),
}
