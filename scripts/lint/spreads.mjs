/** Members that are spread from a literal save a line, but a misspelt one is no type error there. */
export const noLiteralSpreads = {
  meta: { type: 'problem', fixable: 'code', schema: [] },
  create: (context) => ({
    'ObjectExpression > SpreadElement > ObjectExpression'(literal) {
      const members = context.sourceCode.getText(literal).slice(1, -1).trim().replace(/,$/, '')
      context.report({
        node: literal.parent,
        message: 'Write these members out: a type checks them only then.',
        fix: (fixer) => (members ? fixer.replaceText(literal.parent, members) : null),
      })
    },
  }),
}
