import type { Component } from 'vue'
import { definePart } from '@/components/ui/definePart'

/** What an entry may show inside itself while it is open. */
export const templates: Record<string, Component> = {
  components_navbar_notifications: definePart(() => import('@/components/notifications/Notifications.vue'), {
    placeholder: 'notification',
  }),
}
