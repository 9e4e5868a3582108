/** Names, titles and files as people here write them, and as a colleague with another keyboard looks for them. */
export const contents = [
  { written: 'Vie de l’entreprise', typed: "VIE DE L'ENTREPRISE" },
  { written: "L'équipe d'Évry (nuit)", typed: 'l’equipe d’evry' },
  { written: 'Nʼdiaye\u2011Lebœuf', typed: "n'diaye-leboeuf" },
  { written: 'Cœurs\u00a0légers à 12\u202f€ – l’été', typed: "coeurs legers a 12 € - l'ete" },
]
