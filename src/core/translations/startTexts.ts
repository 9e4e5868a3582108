import type { TranslationCatalogue } from './catalogues'

/** Texts by language for when not even a catalogue can be loaded. */
export const startTexts: Record<string, TranslationCatalogue> = {
  fr: {
    BOOTSTRAP_FAILED_TITLE: 'Erreur de chargement',
    BOOTSTRAP_FAILED_TEXT: 'Vérifiez votre connectivité réseau (Ethernet, Wifi, 4G) ou réessayez plus tard',
    BOOTSTRAP_FAILED_ACTION: 'Rafraîchir la page',
  },
  en: {
    BOOTSTRAP_FAILED_TITLE: 'Loading error',
    BOOTSTRAP_FAILED_TEXT: 'Check your network connection (Ethernet, Wi-Fi, 4G) or try again later',
    BOOTSTRAP_FAILED_ACTION: 'Refresh the page',
  },
  de: {
    BOOTSTRAP_FAILED_TITLE: 'Fehler beim Laden',
    BOOTSTRAP_FAILED_TEXT:
      'Prüfen Sie Ihre Netzwerkverbindung (Ethernet, WLAN, 4G) oder versuchen Sie es später erneut',
    BOOTSTRAP_FAILED_ACTION: 'Seite neu laden',
  },
  bg: {
    BOOTSTRAP_FAILED_TITLE: 'Грешка при зареждане',
    BOOTSTRAP_FAILED_TEXT: 'Проверете мрежата си (Ethernet, Wi-Fi, 4G) или опитайте отново по-късно',
    BOOTSTRAP_FAILED_ACTION: 'Презаредете страницата',
  },
  zh: {
    BOOTSTRAP_FAILED_TITLE: '加载失败',
    BOOTSTRAP_FAILED_TEXT: '请检查网络连接（有线网络、Wi-Fi、4G），或稍后重试',
    BOOTSTRAP_FAILED_ACTION: '刷新页面',
  },
  es: {
    BOOTSTRAP_FAILED_TITLE: 'Error de carga',
    BOOTSTRAP_FAILED_TEXT: 'Comprueba tu conexión (Ethernet, wifi, 4G) o inténtalo más tarde',
    BOOTSTRAP_FAILED_ACTION: 'Recargar la página',
  },
  it: {
    BOOTSTRAP_FAILED_TITLE: 'Errore di caricamento',
    BOOTSTRAP_FAILED_TEXT: 'Controlla la connessione (Ethernet, Wi-Fi, 4G) o riprova più tardi',
    BOOTSTRAP_FAILED_ACTION: 'Ricarica la pagina',
  },
  pt: {
    BOOTSTRAP_FAILED_TITLE: 'Erro ao carregar',
    BOOTSTRAP_FAILED_TEXT: 'Verifique a sua ligação (Ethernet, Wi-Fi, 4G) ou tente novamente mais tarde',
    BOOTSTRAP_FAILED_ACTION: 'Recarregar a página',
  },
  nl: {
    BOOTSTRAP_FAILED_TITLE: 'Laden mislukt',
    BOOTSTRAP_FAILED_TEXT: 'Controleer uw netwerkverbinding (ethernet, wifi, 4G) of probeer het later opnieuw',
    BOOTSTRAP_FAILED_ACTION: 'Pagina vernieuwen',
  },
}
