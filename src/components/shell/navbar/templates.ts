import { defineAsyncComponent, type Component } from 'vue'

/** What an entry may show inside itself while it is open. */
export const templates: Record<string, Component> = {
  components_navbar_notifications: defineAsyncComponent(() => import('@/components/notifications/Notifications.vue')),
}
