/** What a field says that takes e-mail addresses. */
export const addressHint = 'Une adresse e-mail par ligne, comme prenom.nom@exemple.fr'
