const makers = ['ref', 'shallowRef', 'reactive', 'shallowReactive']
const keepers = ['ofPerson', 'withPerson']

const nameOf = (node) => {
  const isCall = ['CallExpression', 'NewExpression'].includes(node?.type)
  return isCall ? (node.callee.name ?? node.callee.property?.name) : undefined
}
const isEmptyCollection = (node) => ['Map', 'Set'].includes(nameOf(node)) && !node.arguments.length

/** Services are left out: they are made once, and their own code ends what belongs to a person. */
const isShared = ([first]) => first?.type !== 'NewExpression' || isEmptyCollection(first)

/** Whether it can hold something from one moment to the next. Numbers count, or name things. */
function isState({ init, parent }) {
  if (parent.kind === 'let') return typeof init?.value !== 'number'
  return isEmptyCollection(init) || (makers.includes(nameOf(init)) && isShared(init.arguments))
}

/** `onPersonChange(() => (list = []))`, or the name of a function that does so. */
function endsWithPerson({ identifier }, sourceCode) {
  for (let node = identifier; node; node = node.parent) {
    if (nameOf(node) === 'onPersonChange') return true
    if (node.type !== 'FunctionDeclaration') continue
    const [own] = sourceCode.getDeclaredVariables(node)
    if (own?.references.some((call) => nameOf(call.identifier.parent) === 'onPersonChange')) return true
  }
  return false
}

/**
 * What a module keeps outlasts the session of the person whom it belongs to. So it says whose it is: `ofPerson`,
 * `withPerson` or `onPersonChange` (`core/user/person`) end it with them. Anything else has a comment "Of the …" above it.
 */
export const knownOwners = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const { sourceCode } = context
    return {
      'Program > VariableDeclaration, Program > ExportNamedDeclaration > VariableDeclaration'(declaration) {
        const statement = declaration.parent.type === 'Program' ? declaration : declaration.parent
        const says = sourceCode.getCommentsBefore(statement).some(({ value }) => /\bOf the \w/.test(value))
        for (const node of says ? [] : declaration.declarations) {
          if (!isState(node) || keepers.includes(nameOf(node.init))) continue
          const references = sourceCode.getDeclaredVariables(node).flatMap((variable) => variable.references)
          if (references.some((reference) => endsWithPerson(reference, sourceCode))) continue
          const message = 'Whose is it? Keep it in ofPerson (core/user/person), or write "Of the page: …" above it.'
          context.report({ node, message })
        }
      },
    }
  },
}
