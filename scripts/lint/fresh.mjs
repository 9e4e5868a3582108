import { childrenOf, isFunction, readColumn, readFile, readImported, readModule, readService } from './modules.mjs'

/** The functions that a call may lead to, with what stands around them, as far as that is known. */
function follow({ callee }, { module, members }) {
  const { object, property, name } = callee
  if (name) {
    const own = module.functions.get(name)
    if (own) return [{ run: own, around: { module } }]
    const there = module.imported.get(name)
    const other = there && readFile(there.path, there.cwd)
    return [{ run: other?.functions.get(there.name), around: { module: other } }]
  }
  if (object?.type === 'MemberExpression' && object.computed) {
    const { module: around, values } = readColumn(module, object.object.name, property?.name)
    return values.map((run) => ({ run, around: { module: around } }))
  }
  const service = object?.type === 'ThisExpression' ? { module, members } : readService(module, object?.name)
  return [{ run: service?.members?.get(property?.name)?.value, around: service }]
}

const holds = (node, test) => test(node) || childrenOf(node).some((child) => holds(child, test))
const isFresh = ({ type, callee }) => type === 'CallExpression' && callee.name === 'sendFresh'
const isSending = ({ type, callee }) =>
  type === 'CallExpression' && callee.object?.name === 'Http' && callee.property.name !== 'get'

/** What comes first when this runs: something that it sends, or something that it waits for. */
function findFirst(node, around, seen = new Set()) {
  const first = (each) => findFirst(each, around, seen)
  if (isSending(node) || isFresh(node)) return 'request'
  const called = node.type === 'CallExpression' ? follow(node, around) : []
  const ends = called.map(({ run, around }) => {
    if (!run || seen.has(run)) return undefined
    seen.add(run)
    const found = findFirst(run, around, seen)
    return found === 'request' || (holds(run, isSending) && !holds(run, isFresh)) ? found : undefined
  })
  if (ends.some(Boolean)) return ends.includes('wait') ? 'wait' : 'request'
  for (const child of childrenOf(node)) {
    const found = first(child)
    if (found) return found
  }
  return node.type === 'AwaitExpression' ? 'wait' : undefined
}

/**
 * `sendFresh` (`core/sending/writes`) holds for the requests that begin before anything is awaited. So does the `save` of a panel
 * or a saved form, which is sent by it: one that has to wait first calls `sendFresh` itself, right before its request.
 */
export const freshAtOnce = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const { body } = context.sourceCode.ast
    const module = readModule(body)
    module.imported = readImported(body, context)

    function check(run) {
      let around = run
      while (around && around.type !== 'ClassDeclaration') around = around.parent
      const members = around && module.classes.get(around.id.name)
      if (!isFunction(run) || holds(run, isFresh) || findFirst(run, { module, members }) !== 'wait') return
      const message = 'Something is awaited before this sends: by then nobody knows any more that it must be fresh.'
      context.report({ node: run, message })
    }
    const checkSave = ([options]) => {
      for (const { key, value } of options?.properties ?? []) if (key?.name === 'save') check(value)
    }
    return {
      'CallExpression[callee.name=sendFresh]': ({ arguments: [send] }) =>
        check(module.functions.get(send.name) ?? send),
      'NewExpression[callee.name=/Panel$/]': (node) => checkSave(node.arguments),
      'CallExpression[callee.name=useSavedForm]': (node) => checkSave(node.arguments),
      'CallExpression[callee.type=Super]': (node) => checkSave(node.arguments),
    }
  },
}
