/*
 * Makes up the colleagues who fill the directory, by combining lists of names, cities, trades and
 * jobs. Women and men alternate, and the position in the list decides the family name and the
 * city, while a seeded Chance shuffles the first names and picks trade and job. The seed is set
 * anew in each call, so the result is the same every time.
 */
import { Chance } from './chance'

/** First name, last name, job, city, trade. */
export type Colleague = [string, string, string, string, string]

// Colleagues who fill the directory, but don't write posts.

const women =
  'Adèle Agathe Alice Amandine Amina Audrey Aurélie Béatrice Brigitte Capucine Caroline Cécile Céline Charlotte Coralie Delphine Diane Élise Élodie Emma Estelle Eva Florence Gaëlle Hafsa Héloïse Isabelle Jade Jeanne Juliette Karine Laure Laetitia Léa Linda Lucie Maëlle Marion Myriam Nathalie Noémie Océane Perrine Rokhaya Rose Salomé Solène Stéphanie Valérie Yasmine'
const men =
  'Alexis Amaury Arnaud Arthur Baptiste Bastien Benoît Bilal Boubacar Cédric Christophe Clément Corentin Damien Didier Dylan Émile Étienne Fabien Félix Franck Gabriel Gaël Gilles Grégoire Guillaume Idriss Ismaël Jérémy Joël Jules Kévin Laurent Léo Loïc Ludovic Malik Marius Mathieu Mickaël Noé Pascal Quentin Raphaël Romain Simon Théo Thierry Tristan Youssef'
/**
 * Spaces separate the names, so a name in two parts is joined by an underscore, which
 * hireColleagues turns back into a space.
 */
const lastNames =
  'Adam Allard Arnoult Aubin Bailly Barre Baudry Beaumont Belkacem Berger Besson Blanchet Bodin Boucher Boulanger Bourdin Briand Brunet Cadiou Camara Carlier Caron Chabot Chapuis Charrier Chevallier Cissé Colas Collet Coulibaly Courtois Cousin Da_Costa Danjou Daumas De_Sousa Delaunay Deschamps Diaz Dubois Dufour Dumas Dupré Durieux Duval El_Amrani Évrard Fabre Faivre Faure Ferreira Fischer Fleury Fournier Gaillard Gauthier Gervais Gilbert Girard Godard Gosselin Grandjean Gros Guichard Guillet Haas Hamon Henry Hervé Hoarau Huet Humbert Imbert Jacquet Jaouen Joly Joubert Kaya Keller Konaté Labbé Lacroix Lambert Langlois Laporte Launay Lebrun Leclerc Lefort Lejeune Leroux Lesage Lévêque Loiseau Lopez Lucas Mahé Maillard Marchand Marquet Martel Masson Maurin Menard Meunier Michaud Millet Monnier Moreau Morin Moulin N’Diaye Navarro Nguyen Noël Ollier Paget Parmentier Pasquier Pelletier Perrot Petit Picard Pichon Poirier Pons Poulain Prévost Quéré Ramos Raynaud Regnier Renard Ribeiro Richter Rivière Robin Rocher Rousset Royer Sabatier Sanchez Sauvage Schmitt Seguin Simonet Tanguy Teixeira Thibault Tournier Tran Vallet Vidal Villard Wagner Weiss Zidi'

/** Jobs by trade, in their masculine and feminine forms. */
const jobs: Record<string, [string, string][]> = {
  Vente: [
    ['Conseiller de vente', 'Conseillère de vente'],
    ['Hôte de caisse', 'Hôtesse de caisse'],
    ['Conseiller peinture', 'Conseillère peinture'],
    ['Chef de rayon outillage', 'Cheffe de rayon outillage'],
    ['Hôte d’accueil', 'Hôtesse d’accueil'],
  ],
  Jardin: [
    ['Conseiller jardin', 'Conseillère jardin'],
    ['Pépiniériste', 'Pépiniériste'],
    ['Fleuriste', 'Fleuriste'],
  ],
  Décoration: [
    ['Conseiller décoration', 'Conseillère décoration'],
    ['Merchandiseur', 'Merchandiseuse'],
    ['Chef de rayon luminaires', 'Cheffe de rayon luminaires'],
  ],
  Logistique: [
    ['Magasinier', 'Magasinière'],
    ['Réceptionnaire', 'Réceptionnaire'],
    ['Chauffeur-livreur', 'Chauffeuse-livreuse'],
  ],
  'Fonctions support': [
    ['Comptable', 'Comptable'],
    ['Acheteur', 'Acheteuse'],
    ['Développeur', 'Développeuse'],
    ['Juriste', 'Juriste'],
    ['Chargé de formation', 'Chargée de formation'],
    ['Gestionnaire de paie', 'Gestionnaire de paie'],
  ],
}
/**
 * Sales appears twice and so gets two draws in five. Each entry must be a key of jobs, or picking
 * a job would fail.
 */
const shopTrades = ['Vente', 'Vente', 'Jardin', 'Décoration', 'Logistique']
/**
 * Lyon is compared by name below, so renaming it here alone would staff it like a shop.
 */
const cities = ['Nantes', 'Rennes', 'Lille', 'Strasbourg', 'Bordeaux', 'Toulouse', 'Marseille', 'Lyon']

export const womenNames = women.split(' ')

/** About 300 people, together with those who write posts. */
const hired = 256

export function hireColleagues(): Colleague[] {
  const chance = new Chance(1987)
  // Drawing as many names as there are shuffles each list without repeating any.
  const firstNames = [womenNames, men.split(' ')].map((names) => chance.some(names, names.length))
  const families = lastNames.split(' ')
  return Array.from({ length: hired }, (_, index) => {
    // Starts again from the first family name when the list runs out.
    const lastName = families[index % families.length]
    const isWoman = index % 2 === 0
    const names = firstNames[isWoman ? 0 : 1]
    // Halving the index gives each woman and the man after her the same city: 0 and 1 are in
    // Nantes, 2 and 3 in Rennes, and 16 is back in Nantes.
    const city = cities[(index >> 1) % cities.length]
    // Only Lyon has support functions, in two draws out of three; the rest there work in
    // logistics.
    const trade =
      city === 'Lyon' ? chance.pick(['Fonctions support', 'Fonctions support', 'Logistique']) : chance.pick(shopTrades)
    // The second form of each job is the feminine one.
    const job = chance.pick(jobs[trade])[isWoman ? 1 : 0]
    // The halved index steps through each list of first names one by one; the plain index would
    // skip every other name.
    return [names[(index >> 1) % names.length], lastName.replace('_', ' '), job, city, trade]
  })
}
