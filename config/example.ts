import type { BuildConfig } from '../src/core/config/records'

/**
 * Where a new customer's build begins: copy this file, and put their own names and addresses in. All that a record may hold
 * stands in `src/core/config/records.ts`.
 */
const example: BuildConfig = {
  title: 'Acme',
  brand: 'Acme',
  language: 'fr',
  theme_color: '#0f8a5f',

  // Their pictures, below public/. The build names those that it doesn't find.
  logo_url: '/images/acme/logo.svg', // on white
  logo_login_url: '/images/acme/logo-login.svg', // on their colour
  favicon: '/images/acme/favicon.svg',
  icon_url: '/images/acme/icon.png', // a square PNG of at least 1024 pixels, for the home screens of phones

  serverUrl: 'https://api.acme.example',
  staticUrl: 'https://api.acme.example/api/', // where its pictures and files are
  frontUrl: 'https://www.acme.example', // where these pages are
  trustedLinkDomain: 'acme.example',
  timezone: 'Europe/Paris',
  appCode: 'acme-prod',
  appSchema: 'acme',

  loginStateName: 'login',
  first_login_view: 'login',
  homeStateName: 'posts.feed',
  employee_account_type: 'email_only',
  email_validation_needed: true,
  minimum_password_characters: 12,
  terms_url: 'https://www.acme.example/conditions',
  restrictedExternalDependencies: ['googlemaps', 'twitter', 'facebook', 'instagram'],
  pushed_campaign_positions: [1, 8], // among the posts, counted from 0
  addedExtensions: ['.webp'], // unless their server refuses it
}

export default example

/** Texts of this customer's own, by language and key. Administrators can reword any other text later. */
export const override: Record<string, Record<string, string>> = {
  fr: {
    LOGIN_ASK_STATUS_EMPLOYEE: 'Je travaille chez Acme',
    LOGIN_ASK_STATUS_NOT_EMPLOYEE: 'Je ne travaille pas chez Acme',
  },
}
