/*
 * Supplies the settings and reworded texts of one build: a flat record of names, colours, picture
 * paths, sign-in rules and links, and beside it a table of texts. capacitor.config.ts takes the
 * record from the default export, and config/instances.ts spreads it and replaces a few fields, so
 * a change here reaches that build too unless it names the field itself. Because serverUrl is
 * plain http, a phone application made from this record loads its pages from that server.
 */
import type { BuildConfig } from '../src/core/config/records'

/** The demonstration platform: it talks to the server that it came from and loads nothing from elsewhere. */
const demo: BuildConfig = {
  title: 'Quorvel',
  brand: 'Quorvel',
  language: 'fr',
  theme_color: '#2f5bd7',
  favicon: '/favicon.svg',
  icon_url: '/images/icon-1024.png',
  small_icon_url: '/images/icon-192.png',
  splash_url: '/images/splash.png',
  logo_url: '/images/logo.svg',
  logo_login_url: '/images/logo-login.svg',
  appCode: 'vesk-demo-prod',
  appSchema: 'quorvel',
  phone: { application_id: 'test.quorvel.app' },
  trustedLinkDomain: 'quorvel.test',
  dynamic_url: true,
  serverUrl: 'http://localhost:8080',
  loginStateName: 'login',
  first_login_view: 'login',
  homeStateName: 'posts.feed',
  employee_account_type: 'email_only',
  email_validation_needed: true,
  minimum_password_characters: 8,
  max_people_limit: 20,
  allow_cookies: false,
  allow_files_in_channels: true,
  addedExtensions: ['.webp'],
  is_v5: true,
  pushed_campaign_positions: [1, 8],
  QV_mode: true,
  terms_url: 'https://www.quorvel.test/conditions',
  catch_phrase_1: 'Tout ce qui se passe chez nous,',
  catch_phrase_2: 'au même endroit.',
  restrictedExternalDependencies: ['googlemaps', 'twitter', 'facebook', 'instagram'],
  quill_colors: ['#1f2937', '#2f5bd7', '#0f8a5f', '#c2410c', '#b3261e', '#7a3fb0'],
  links: [
    { 'quorvel.test/intranet': 'Ouvrir l’intranet' },
    { 'quorvel.test/rh': 'Espace RH' },
    { 'quorvel.test/support': 'Contacter le support' },
    { 'quorvel.test/formation': 'Voir la formation' },
    { 'quorvel.test/boutique': 'Boutique interne' },
  ],
}

/**
 * Has to stay the default export: capacitor.config.ts reads module.default, and takes this build
 * when QUORVEL_BUILD is not set.
 */
export default demo

/**
 * Keyed by language, then by the key of the text; "fr" is the language of the record above.
 * config/instances.ts exports this same table, so a text changed here changes in both builds.
 */
export const override: Record<string, Record<string, string>> = {
  fr: {
    LOGIN_ASK_STATUS_EMPLOYEE: 'Je travaille chez Quorvel',
    LOGIN_ASK_STATUS_NOT_EMPLOYEE: 'Je ne travaille pas chez Quorvel',
    QV_PRODUCT_TITLE: 'Quorvel Market',
    QV_CREATE_CAMPAIGN_TARGET_INTERNAL_ONLY: 'Tous les internes (collaborateurs et élus)',
    RANK_PAGE_TITLE: 'Mon activité',
    PROFILE_TABS_DATAFEEDS: "Mes flux d'information",
    PROFILE_SUBSCRIPTIONS_INTRO_DEFINITION_READER:
      "Abonné : je peux voir les actualités publiées dans un flux d'information",
    PROFILE_SUBSCRIPTIONS_INTRO_DEFINITION_WRITER: "Contributeur : je peux publier dans un flux d'information",
    PROFILE_SUBSCRIPTIONS_INTRO_DEFINITION_SUBSCRIBE:
      "Suivre : je serai notifié(e) à chaque publication dans le flux d'information",
    PROFILE_SUBSCRIPTIONS_INTRO_TIPS:
      "Je peux uniquement gérer mes accès sur les flux d'information pour lesquels les boutons sont cliquables.",
  },
}
