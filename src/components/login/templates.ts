import { defineAsyncComponent, type Component } from 'vue'
import ConnectionView from './connection/Connection.vue'
import LoginForm from './connection/forms/Login.vue'

/** Every view and form of the sign-in page by its name. All but the first that people see load when they show. */
const templates: Record<string, Component> = {
  login_template_connection: ConnectionView,
  login_connection_form_login: LoginForm,
  login_connection_form_sso: defineAsyncComponent(() => import('./connection/forms/Sso.vue')),
}

export const getTemplate = (name: string): Component | undefined => templates[name]
