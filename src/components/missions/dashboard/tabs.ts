import type { PageTab } from '@/components/shell/page/PageTabs.vue'

const within = (name: string) => `auth.missions.dashboard.${name}`

export const getTabs = (): PageTab[] => [{ label: 'Boite de réception', state: within('inbox') }]
