/*
 * Finds the component of a sign-in view by its name. What follows "login_template_" is a value of
 * LoginPage.currentView, so a new view needs an entry here; for a name without one, getTemplate
 * answers undefined.
 */
import type { Component } from 'vue'
import { definePart } from '@/components/ui/definePart'
import ConnectionView from './connection/Connection.vue'

/** The views of the sign-in page by their names. All but the usual one load on demand. */
const templates: Record<string, Component> = {
  login_template_connection: ConnectionView,
  login_template_registration: definePart(() => import('./registration/Registration.vue')),
  login_template_confirmation: definePart(() => import('./Confirmation.vue')),
  login_template_reset: definePart(() => import('@/components/entrance/passwords/ForgottenPassword.vue')),
  'login_template_reset-password': definePart(() => import('@/components/entrance/passwords/ResetPassword.vue')),
  'login_template_change-password': definePart(() => import('@/components/entrance/passwords/ChangePassword.vue')),
}

/**
 * Inherited names such as "constructor" count as unknown too, because only own keys are looked up.
 */
export const getTemplate = (name: string): Component | undefined =>
  Object.hasOwn(templates, name) ? templates[name] : undefined
