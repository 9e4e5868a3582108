/*
 * Finds the component of a form by its name and answers undefined for a name that isn't in the
 * map. The usual login form is imported together with this module, so it can show without a
 * further request; each other entry wraps its import with definePart.
 */
import type { Component } from 'vue'
import { definePart } from '@/components/ui/definePart'
import LoginForm from './connection/LoginForm.vue'

/** The forms of the sign-in page by their names. All but the usual one load on demand. */
const forms: Record<string, Component> = {
  login_connection_form_login: LoginForm,
  login_connection_form_sso: definePart(() => import('./connection/Sso.vue')),
  login_registration_form_email_only: definePart(() => import('./registration/forms/EmailOnly.vue')),
  login_registration_form_mirad2: definePart(() => import('./registration/forms/EmailAndBirthdate.vue')),
  login_registration_form_birthdate: definePart(() => import('./registration/forms/Birthdate.vue')),
  login_registration_form_matricule: definePart(() => import('./registration/forms/Matricule.vue')),
  login_registration_form_matriculeconcat: definePart(() => import('./registration/forms/Matriculeconcat.vue')),
  login_registration_form_sso: definePart(() => import('./registration/forms/Sso.vue')),
  login_registration_form_ldap: definePart(() => import('./registration/forms/Ldap.vue')),
  login_registration_form_verified: definePart(() => import('./registration/forms/Verified.vue')),
  login_registration_form_external: definePart(() => import('./registration/forms/External.vue')),
}

/**
 * Only own keys count: a plain lookup of a name such as "toString" would return what every object
 * inherits, and pass it on as a component.
 */
export const getForm = (name: string): Component | undefined => (Object.hasOwn(forms, name) ? forms[name] : undefined)
