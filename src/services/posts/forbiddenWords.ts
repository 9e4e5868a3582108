import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import { withoutAccents } from '@/core/accents'
import { apostrophes, spelledOut } from '@/core/simplify'
import { User } from '@/core/user/user'

/** Removes accents from Latin letters. Other scripts stay as they are. */
const fold = (text: string) =>
  text.replace(/\p{Script=Latin}[\u0300-\u036f]*/gu, (letter) => spelledOut[letter] ?? withoutAccents(letter))

/** What a word looks like in texts: phones write other apostrophes than the list has. */
const escape = (text: string) =>
  text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&').replace(new RegExp(apostrophes, 'g'), apostrophes)

const letter = '\\p{L}\\p{M}\\p{N}_'
/** These scripts have no spaces between words, so a word is found anywhere in a text. */
const isUnspaced = (text: string) => /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u.test(text)

/** Finds a word, but not within a longer one. `\b` can't be used, as it only knows letters without accents. */
function findPlaces(content: string, word: string) {
  const pattern = isUnspaced(word) ? `()(${word})` : `(^|[^${letter}])(${word})(?![${letter}])`
  return [...content.matchAll(new RegExp(pattern, 'giu'))].map(([, , found]) => found)
}

/** The platform's list of words that send a text to moderation. */
class ForbiddenWordsService {
  /** Whether the text contains forbidden words, if the check applies to the person. */
  hasMatches(text?: string | null) {
    return this.findMatches(text).length > 0
  }

  /** The forbidden words in the text, if the check applies to the person. */
  findMatches(text?: string | null) {
    const isOn = User.hasRole(User.isInternal() ? 'HAS_WORD_FILTER_FOR_INTERNALS' : 'HAS_WORD_FILTER_FOR_EXTERNALS')
    return isOn ? this.getMatches(text) : []
  }

  /** All forbidden words in the text, without accents, in the order of the list. */
  getMatches(text?: string | null): string[] {
    const { content, forbiddenWords } = this.processText(text)
    return forbiddenWords.flatMap((word) => findPlaces(content, word))
  }

  processText(text?: string | null) {
    const list = Config.forbidden_words_for_externals ?? t('ADMIN_FORBIDDEN_WORDS_FOR_EXTERNALS')
    const words = fold(list)
      .split('\n')
      .map((word) => word.trim())
    return { content: fold(text ?? ''), forbiddenWords: words.filter(Boolean).map(escape) }
  }
}

export const ForbiddenWords = new ForbiddenWordsService()
