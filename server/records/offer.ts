/*
 * Builds the HTML that presents a vacancy to candidates: a list of facts, then the written
 * sections, then the future team. Facts and sections without content are filtered out before the
 * template runs, so no label or heading stands over nothing.
 */
import type { FileAttachment } from '../../src/services/files/attachment/records'
import { formatted, html } from '../html'
import type { StoredCampaign } from './campaigns'

/** "25000" is "25 000 €"; people also write "selon profil". */
const toSalary = (salary: string) => {
  // Blanks go first, so "25 000" and "25000" give the same result. Anything but digits, such as
  // "30-35k", comes back exactly as written.
  const figures = salary.replace(/\s/g, '')
  return /^\d+$/.test(figures) ? `${Number(figures).toLocaleString('fr')} €` : salary
}

/** All that a vacancy's manager has written for candidates, for the page that people pass on. */
export function describeOffer(offer: StoredCampaign, coworkerPicture?: Pick<FileAttachment, 'id'>) {
  const { contract, location, isRemote, experience, salary, isVariable, coworkerName } = offer
  // Without a location, a remote post shows just "télétravail possible"; with neither, the join
  // gives an empty string and the last filter drops the row.
  const facts = [
    ['Type de contrat', contract],
    ['Localisation', [location, isRemote && 'télétravail possible'].filter(Boolean).join(', ')],
    ['Expérience souhaitée', experience],
    [
      'Rémunération annuelle brute',
      [salary && toSalary(salary), isVariable && 'avec variable'].filter(Boolean).join(', '),
    ],
  ].filter(([, value]) => value)
  // A text of blanks counts as missing. The team's heading appears as soon as there is a name, a
  // picture or one of these texts.
  const team = [offer.coworkerDescription, offer.coworkerValues].filter((text) => text?.trim())
  const sections = [
    ['Le poste', offer.jobDescription],
    ['Les enjeux', offer.jobIssues],
    ['Les compétences recherchées', offer.jobSkills],
    ['Ce que vous trouverez chez nous', offer.jobBenefits],
  ].filter(([, text]) => text?.trim())
  return html`<ul>
      ${facts.map(([name, value]) => html`<li>${name} : ${value}</li>`)}
    </ul>
    ${sections.map(
      ([title, text]) =>
        html`<h2>${title}</h2>
          ${formatted(text!)}`,
    )}
    ${
      coworkerName || coworkerPicture || team.length
        ? html`<h2>Votre future équipe</h2>
            ${coworkerPicture ? html`<img src="/api/download/attachments/${coworkerPicture.id}/external.json" alt="" />` : ''}
            <p><b>${coworkerName}</b></p>
            ${team.map((text) => html`<p>${formatted(text!)}</p>`)}`
        : ''
    }`
}
