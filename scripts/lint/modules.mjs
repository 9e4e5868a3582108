import { readFileSync } from 'node:fs'
import { parser } from 'typescript-eslint'
import { locate } from '../imports.mjs'

/** What holds a value of a component. */
const holders = ['ref', 'shallowRef', 'computed', 'reactive', 'useTemplateRef', 'defineModel', 'defineProps']

export const isFunction = (node) => /Function/.test(node?.type)
function unwrap(node) {
  while (/^TS(As|NonNull|Satisfies)Expression$/.test(node?.type)) node = node.expression
  return node
}
export const childrenOf = (node) =>
  Object.entries(node).flatMap(([key, value]) => (key === 'parent' ? [] : [value].flat().filter((each) => each?.type)))

const readClass = ({ body }) =>
  new Map(body.body.filter(({ key }) => key?.name).map((member) => [member.key.name, member]))

/** What stands at the top of a module, by name. Services are objects that it makes once, for all who open them. */
export function readModule(body) {
  const module = {
    functions: new Map(),
    classes: new Map(),
    services: new Map(),
    tables: new Map(),
    values: new Set(),
    imported: new Map(),
  }
  for (const statement of body) {
    const declaration = statement.declaration ?? statement
    if (declaration?.type === 'ClassDeclaration') module.classes.set(declaration.id.name, readClass(declaration))
    if (declaration?.type === 'FunctionDeclaration') module.functions.set(declaration.id.name, declaration)
    for (const { id, init } of declaration?.declarations ?? []) {
      let made = unwrap(init)
      if (isFunction(made)) module.functions.set(id.name, made)
      if (made?.type === 'ObjectExpression') module.tables.set(id.name, made)
      if (holders.includes(made?.callee?.name)) module.values.add(id.name)
      if (made?.callee?.name === 'reactive') made = unwrap(made.arguments[0])
      if (made?.type === 'NewExpression') module.services.set(id.name, made.callee.name)
    }
  }
  return module
}

/** What a module imports, by its name there: where it stands, and what it is called there. */
export function readImported(body, { filename, cwd }) {
  const found = new Map()
  for (const { source, specifiers, importKind, type } of body) {
    const path = type === 'ImportDeclaration' && importKind !== 'type' && locate(source.value, filename, cwd)
    if (!path || !path.endsWith('.ts')) continue
    for (const { imported, local } of specifiers)
      if (imported) found.set(local.name, { path, cwd, name: imported.name })
  }
  return found
}

/** The service that a module has made or imported: its members, and the module around them. */
export function readService(module, name) {
  if (module.services.has(name)) return { members: module.classes.get(module.services.get(name)), module }
  const there = module.imported.get(name)
  return there && readService(readFile(there.path, there.cwd), there.name)
}

/** What the rows of a table hold under one name, `kinds[type].save`, and the module around them. */
export function readColumn(module, name, column) {
  const there = !module.tables.has(name) && module.imported.get(name)
  if (there) return readColumn(readFile(there.path, there.cwd), there.name, column)
  const valueOf = (row, key) => row?.properties?.find((member) => member.key?.name === key)?.value
  const rows = module.tables.get(name)?.properties ?? []
  return { module, values: rows.map(({ value }) => valueOf(value, column)).filter(Boolean) }
}

const files = new Map()
export function readFile(path, cwd) {
  if (files.has(path)) return files.get(path)
  const { body } = parser.parseForESLint(readFileSync(path, 'utf8')).ast
  const module = readModule(body)
  files.set(path, module)
  module.imported = readImported(body, { filename: path, cwd })
  return module
}
