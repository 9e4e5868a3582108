import { loadPart } from '@/core/parts'
import { Translate } from '@/core/translations/translate'

const allTexts = () => Translate.complete()

/** For what is shown among the posts and beside them: the first page doesn't know its texts, so they come together. */
export const withTexts =
  <Part>(load: () => Promise<Part>) =>
  async () =>
    (await Promise.all([load(), loadPart(allTexts)]))[0]
