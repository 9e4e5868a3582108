import type { PublicClient } from './records'

const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
export const escapeSigns = (value: unknown) => String(value ?? '').replace(/[&<>"']/g, (sign) => signs[sign])

const genders: Record<string, string> = { 1: 'Monsieur', 2: 'Madame' }

const names: Record<string, (client: Partial<PublicClient>) => unknown> = {
  'genre filleul': ({ sponsored_gender }) => genders[Number(sponsored_gender)],
  'nom filleul': ({ sponsored_lastname }) => sponsored_lastname,
  'prenom filleul': ({ sponsored_firstname }) => sponsored_firstname,
  'genre parrain': ({ sponsor_gender }) => genders[Number(sponsor_gender)],
  'nom parrain': ({ sponsor_lastname }) => sponsor_lastname,
  'prenom parrain': ({ sponsor_firstname }) => sponsor_firstname,
  'nom conseiller': ({ owner_lastname }) => owner_lastname,
  'prenom conseiller': ({ owner_firstname }) => owner_firstname,
  'agence conseiller': ({ owner_agency }) => owner_agency,
}

/**
 * Replaces the tags in a programme's text, which is HTML, with names and links. Everything is replaced in one pass, so
 * that a name which looks like a tag stays as it is.
 */
export const fillTags = (
  text: string | null | undefined,
  client: Partial<PublicClient>,
  links: Record<string, string>,
) =>
  (text ?? '').replace(/\[(\/?[a-z ]+)\]/g, (tag, name) => {
    if (Object.hasOwn(links, name)) return links[name]
    return Object.hasOwn(names, name) ? escapeSigns(names[name](client)) : tag
  })

/** The beginning of the link for refusing, if the address is valid. */
function getRefusalLink({ delete_link }: PublicClient) {
  const address = delete_link && URL.canParse(delete_link, location.href) && new URL(delete_link, location.href)
  const isSafe = address && /^https?:$/.test(address.protocol)
  return isSafe ? `<a class="delete" target="_blank" href="${escapeSigns(address.href)}">` : '<a>'
}

/** A text of the public page, with names, link and line breaks filled in. */
export const fillText = (text: string | null | undefined, client: PublicClient) =>
  fillTags(text, client, { 'lien refus': getRefusalLink(client), '/lien refus': '</a>' }).replace(
    /(?<!>)(\r\n|\n|\r)/g,
    '<br>$1',
  )
