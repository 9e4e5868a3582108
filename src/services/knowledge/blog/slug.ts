/** Letters that can't be split into a plain letter and an accent. */
const plainLetters: Record<string, string> = {
  œ: 'oe',
  æ: 'ae',
  ø: 'o',
  ß: 'ss',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  þ: 'th',
  ı: 'i',
  а: 'a',
  б: 'b',
  в: 'v',
  г: 'g',
  д: 'd',
  е: 'e',
  ж: 'zh',
  з: 'z',
  и: 'i',
  й: 'y',
  к: 'k',
  л: 'l',
  м: 'm',
  н: 'n',
  о: 'o',
  п: 'p',
  р: 'r',
  с: 's',
  т: 't',
  у: 'u',
  ф: 'f',
  х: 'h',
  ц: 'ts',
  ч: 'ch',
  ш: 'sh',
  щ: 'sht',
  ъ: 'a',
  ь: 'y',
  ю: 'yu',
  я: 'ya',
}
const german = { ä: 'ae', ö: 'oe', ü: 'ue' }
const ownLetters: Record<string, Record<string, string>> = { de: german, dech: german }

/** A title as written in addresses: "Le café d’été" becomes "le-cafe-dete". */
export function toSlug(title: string, locale: string) {
  const letters = { ...plainLetters, ...ownLetters[locale] }
  return title
    .normalize('NFC')
    .toLowerCase()
    .replace(/\p{L}/gu, (letter) => letters[letter] ?? letter)
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replaceAll('-', ' ')
    .replace(/[^\p{L}\d\s]/gu, '')
    .trim()
    .replace(/\s+/g, '-')
}
