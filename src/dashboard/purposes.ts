import type { CampaignType } from '@/services/campaigns/records'

/** What each kind of campaign is for: their names don't tell. */
export const purposes: Record<CampaignType, string> = {
  product: 'Produit à découvrir et à vendre',
  social: 'Partage sur les réseaux sociaux',
  recruiting: 'Recommandation de candidats',
  survey: 'Sondage',
  mission: 'Tâches à réaliser en magasin',
}
