import { readStyles } from './browsers.mjs'

const isBeside = /[+~]|:has\(/
/** What stands within an element that is known by a part of its class. */
const isWithin = /\[class[^\]]*\][^\s,]*\s+[^\s,{]/
const isUnnamed = /[ >+~]\*(?:::?[\w-]+)?\)?$/

/**
 * Whenever an element comes or goes, the browser styles all that such a rule could mean: of a `*`, the whole page. With a
 * part of a class, it does so whenever any class changes.
 */
export const namedSubjects = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      unnamed: 'Name the elements that stand behind +, ~ or :has().',
      partial: 'Write out the classes of what stands around others.',
    },
  },
  create: (context) => ({
    'Program:exit'() {
      for (const { text, start } of readStyles(context)) {
        let end = start - 1
        for (const part of text.split('{')) {
          end += part.length + 1
          const selectors = part.slice(
            Math.max(...['}', ';', '*/'].map((mark) => part.lastIndexOf(mark) + mark.length)),
          )
          const report = (messageId) => context.report({ loc: context.sourceCode.getLocFromIndex(end), messageId })
          const all = selectors.split(',\n').map((one) => one.trim())
          if (all.some((one) => isBeside.test(one) && isUnnamed.test(one))) report('unnamed')
          if (all.some((one) => isWithin.test(one))) report('partial')
        }
      }
    },
  }),
}
