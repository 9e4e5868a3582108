import { childrenOf, isFunction, readImported, readModule, readService } from './modules.mjs'

/** These run once the line is there, or when the server has answered: the screen may show something else by then. */
const late = ['send', 'settle', 'done', 'failed', 'refused', 'load', 'save', 'labels', 'next']
/** What all screens share isn't about one of them. */
const isShared = (path) => /\/src\/(core|services|presentation)\//.test(path)

/** "Is it still that one?": a comparison, one of these names, or a function that asks so. What depends on it knows. */
function asks(node, module) {
  if (node.type === 'Identifier') return /^is(Open|Here|StillThere|Within)$/.test(node.name)
  const { body } = (node.type === 'CallExpression' && module.functions.get(node.callee.name)) || {}
  return (
    (node.type === 'BinaryExpression' && /^[!=]==$/.test(node.operator)) ||
    childrenOf(node).some((child) => asks(child, module)) ||
    Boolean(body && body.type !== 'BlockStatement' && asks(body, module))
  )
}

/** The nodes that run without such a question. */
function* walk(node, module) {
  if (node.type === 'BinaryExpression') return
  if (/^(IfStatement|ConditionalExpression)$/.test(node.type) && asks(node.test, module)) return
  if (node.type === 'LogicalExpression' && asks(node.left, module)) return
  yield node
  for (const child of childrenOf(node)) {
    yield* walk(child, module)
    if (child.type !== 'IfStatement' || !asks(child.test, module)) continue
    if (child.consequent.type === 'ReturnStatement') return
  }
}

/** What runs once a call has been awaited. */
function* findRest(node) {
  for (; !isFunction(node) && node.parent; node = node.parent) {
    const { type, body, test, consequent, alternate, left, right } = node.parent
    if (type === 'BlockStatement') yield { type, body: body.slice(body.indexOf(node) + 1) }
    if (type === 'IfStatement' && test === node) yield* [consequent, alternate].filter(Boolean)
    if (type === 'LogicalExpression' && left === node) yield right
  }
}

/** Whoever opens a dialog fills it. */
const opens = ({ type, callee }) => type === 'CallExpression' && /^(this\.ask|Modal\.open)$/.test(nameOf(callee))
/** Closes a dialog, or shows another page: that is only for whoever is still there. */
const leads = ({ type, callee }) =>
  type === 'CallExpression' && (/^(go|reloadState)$/.test(callee.name) || /^Modals?\.close$/.test(nameOf(callee)))
const nameOf = ({ object, property }) => object && `${object.name ?? 'this'}.${property.name}`

/**
 * What is sent is taken at the press, and a late answer belongs to that. So what `act` or a panel calls late doesn't read
 * what the dialog or page shows: its service's fields, or a component's props and values. It takes them before, gets them
 * as what the panel was opened `about`, or asks whether the dialog is still open for the same (`hold` in
 * `core/modal/panel`). Nor does it lead anybody away from where they have gone on to, and the same goes for what follows
 * `await act(…)`: `whileHere` (`core/router/currentPage`) made before, or `hold`.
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
      const nodes = [...walk(run, module)]
      if (nodes.some(opens)) return
      for (const node of nodes) {
        if (node.type === 'CallExpression' && module.functions.has(node.callee.name)) {
          const [inner] = find(module.functions.get(node.callee.name), { module, members, isSend }, seen)
          if (inner) yield { ...inner, node }
        }
        if (leads(node)) yield { node, name: 'the screen' }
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
    /** A function by its name, also one within another. */
    function findFunction(node) {
      for (let scope = context.sourceCode.getScope(node); scope; scope = scope.upper) {
        const [found] = scope.set.get(node.name)?.defs ?? []
        if (found) return found.type !== 'Parameter' && [found.node, found.node.init].find(isFunction)
      }
    }
    function report(run, members, isSend = false) {
      for (const { node, name } of find(run, { module: own, members, isSend })) {
        const message = `By then, "${name}" may belong to something else. Take it at the press.`
        context.report({ node, message })
      }
    }
    function check(options) {
      if (options?.type !== 'ObjectExpression') return
      const members = findMembers(options)
      for (const { key, value } of options.properties) {
        const run = isFunction(value) ? value : value?.type === 'Identifier' && findFunction(value)
        if (run && late.includes(key?.name)) report(run, members, key.name === 'send')
      }
    }
    return {
      'CallExpression[callee.name=act]': ({ arguments: [, , options] }) => check(options),
      'AwaitExpression[argument.callee.name=act]'(node) {
        for (const rest of findRest(node)) report(rest, findMembers(node))
      },
      'NewExpression[callee.name=/Panel$/]': ({ arguments: [options] }) => check(options),
      'CallExpression[callee.type=Super]': ({ arguments: [options] }) => check(options),
    }
  },
}
