import { childrenOf, isFunction, readImported, readModule, readService } from './modules.mjs'

/** These run once the line is there, or when the server has answered: the screen may show something else by then. */
const late = ['send', 'settle', 'done', 'failed', 'refused', 'load', 'save', 'next']
/** What all screens share isn't about one of them. */
const isShared = (path) => /\/src\/(core|services|presentation)\//.test(path)

/** "Is it still that one?": a comparison, or `isOpen()` of what was held. What depends on it knows. */
const asks = (node) =>
  (node.type === 'BinaryExpression' && /^[!=]==$/.test(node.operator)) ||
  (node.type === 'CallExpression' && node.callee.property?.name === 'isOpen') ||
  childrenOf(node).some(asks)

/** The nodes that run without such a question. */
function* walk(node) {
  if (node.type === 'BinaryExpression') return
  if (node.type === 'IfStatement' && asks(node.test)) return
  if (node.type === 'LogicalExpression' && asks(node.left)) return
  yield node
  for (const child of childrenOf(node)) {
    yield* walk(child)
    if (child.type === 'IfStatement' && child.consequent.type === 'ReturnStatement' && asks(child.test)) return
  }
}

/** Whoever opens a dialog fills it. */
const opens = ({ type, callee }) => type === 'CallExpression' && /^(this\.ask|Modal\.open)$/.test(nameOf(callee))
const nameOf = ({ object, property }) => object && `${object.name ?? 'this'}.${property.name}`

/**
 * What is sent is taken at the press, and a late answer belongs to that. So what `act` or a panel calls late doesn't read
 * what the dialog or page shows: its service's fields, or a component's props and values. It takes them before, gets them
 * as what the panel was opened `about`, or asks whether the dialog is still open for the same (`hold` in
 * `core/modal/panel`).
 */
export const takenAtPress = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const { body } = context.sourceCode.ast
    const own = readModule(body)
    own.imported = new Map([...readImported(body, context)].filter(([, { path }]) => !isShared(path)))

    /** The places from which this reads such a field, by itself or through the functions and methods that it calls. */
    function* find(run, { module, members, isSend }, seen = new Set()) {
      if (seen.has(run)) return
      seen.add(run)
      const nodes = [...walk(run)]
      if (nodes.some(opens)) return
      for (const node of nodes) {
        if (node.type === 'CallExpression' && module.functions.has(node.callee.name)) {
          const [inner] = find(module.functions.get(node.callee.name), { module, members, isSend }, seen)
          if (inner) yield { ...inner, node }
        }
        if (node.type !== 'MemberExpression' || node.computed) continue
        const { object, property } = node
        if (isSend && module === own && own.values.has(object.name))
          yield { node, name: `${object.name}.${property.name}` }
        const service = object.type === 'ThisExpression' ? members : readService(module, object.name)?.members
        const member = service?.get(property.name)
        if (!member) continue
        const isField = member.kind === 'get' || (member.type === 'PropertyDefinition' && !isFunction(member.value))
        if (isField && !member.readonly) yield { node, name: property.name }
        if (isField || !member.value) continue
        const [inner] = find(member.value, { module, members: service, isSend }, seen)
        if (inner) yield { ...inner, node }
      }
    }

    /** The members of the class around a node, if it is that of a service. */
    function findMembers(node) {
      while (node && node.type !== 'ClassDeclaration') node = node.parent
      return node && [...own.services.values()].includes(node.id.name) ? own.classes.get(node.id.name) : undefined
    }
    function check(options) {
      if (options?.type !== 'ObjectExpression') return
      const members = findMembers(options)
      for (const { key, value } of options.properties) {
        const run = isFunction(value) ? value : own.functions.get(value?.name)
        if (!run || !late.includes(key?.name)) continue
        for (const { node, name } of find(run, { module: own, members, isSend: key.name === 'send' })) {
          const message = `By then, "${name}" may belong to something else. Take it at the press.`
          context.report({ node, message })
        }
      }
    }
    return {
      'CallExpression[callee.name=act]': ({ arguments: [, , options] }) => check(options),
      'NewExpression[callee.name=/Panel$/]': ({ arguments: [options] }) => check(options),
      'CallExpression[callee.type=Super]': ({ arguments: [options] }) => check(options),
    }
  },
}
