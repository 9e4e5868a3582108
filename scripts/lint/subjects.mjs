import { readStyles } from './browsers.mjs'

const isBeside = /[+~]|:has\(/
const isUnnamed = /[ >+~]\*(?:::?[\w-]+)?\)?$/

/** Whenever an element comes or goes, the browser styles all that such a rule could mean: of a `*`, the whole page. */
export const namedSubjects = {
  meta: { type: 'problem', schema: [], messages: { unnamed: 'Name the elements that stand behind +, ~ or :has().' } },
  create: (context) => ({
    'Program:exit'() {
      for (const { text, start } of readStyles(context)) {
        let end = start - 1
        for (const part of text.split('{')) {
          end += part.length + 1
          const selectors = part.slice(
            Math.max(...['}', ';', '*/'].map((mark) => part.lastIndexOf(mark) + mark.length)),
          )
          if (selectors.split(',\n').some((one) => isBeside.test(one) && isUnnamed.test(one.trim())))
            context.report({ loc: context.sourceCode.getLocFromIndex(end), messageId: 'unnamed' })
        }
      }
    },
  }),
}
