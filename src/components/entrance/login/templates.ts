import type { Component } from 'vue'
import { definePart } from '@/components/ui/part/definePart'
import type { ComponentLoader } from '@/core/router/views'
import ConnectionView from './connection/Connection.vue'
import LoginForm from './connection/forms/Login.vue'

const onDemand: Record<string, ComponentLoader> = {
  login_template_registration: () => import('./registration/Registration.vue'),
  login_template_confirmation: () => import('./confirmation/Confirmation.vue'),
  login_template_reset: () => import('./reset/Reset.vue'),
  'login_template_reset-password': () => import('./reset-password/ResetPassword.vue'),
  'login_template_change-password': () => import('./change-password/ChangePassword.vue'),
  login_connection_form_sso: () => import('./connection/forms/Sso.vue'),
  login_registration_form_email_only: () => import('./registration/forms/EmailOnly.vue'),
  login_registration_form_mirad2: () => import('./registration/forms/Mirad2.vue'),
  login_registration_form_birthdate: () => import('./registration/forms/Birthdate.vue'),
  login_registration_form_matricule: () => import('./registration/forms/Matricule.vue'),
  login_registration_form_matriculeconcat: () => import('./registration/forms/Matriculeconcat.vue'),
  login_registration_form_sso: () => import('./registration/forms/Sso.vue'),
  login_registration_form_ldap: () => import('./registration/forms/Ldap.vue'),
  login_registration_form_verified: () => import('./registration/forms/Verified.vue'),
  login_registration_form_external: () => import('./registration/forms/External.vue'),
}

/** Every view and form of the sign-in page by its name. What most people come for is there at once. */
const templates = new Map<string, Component>([
  ['login_template_connection', ConnectionView],
  ['login_connection_form_login', LoginForm],
  ...Object.entries(onDemand).map(([name, load]) => [name, definePart(load)] as const),
])

export const getTemplate = (name: string) => templates.get(name)
