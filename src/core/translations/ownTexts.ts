import type { TranslationCatalogue } from './catalogues'

/** Names of controls for screen readers, and the few texts of shared controls that no screen words itself. */
export const ownTexts: Record<string, TranslationCatalogue> = {
  fr: {
    UI_CLOSE: 'Fermer',
    UI_BACK: 'Retour',
    UI_MENU: 'Ouvrir mon menu',
    UI_MAIN_NAVIGATION: 'Navigation principale',
    UI_LOADING: 'Chargement en cours',
    UI_LOAD_FAILED: "Le contenu n'a pas pu être chargé.",
    UI_RETRY: 'Réessayer',
    UI_NOTHING_FOUND: 'Aucun résultat',
    UI_REQUIRED: 'obligatoire',
    UI_SKIP_TO_CONTENT: 'Aller au contenu',
  },
  en: {
    UI_CLOSE: 'Close',
    UI_BACK: 'Back',
    UI_MENU: 'Open my menu',
    UI_MAIN_NAVIGATION: 'Main navigation',
    UI_LOADING: 'Loading',
    UI_LOAD_FAILED: 'This content could not be loaded.',
    UI_RETRY: 'Try again',
    UI_NOTHING_FOUND: 'No results',
    UI_REQUIRED: 'required',
    UI_SKIP_TO_CONTENT: 'Skip to content',
  },
}
