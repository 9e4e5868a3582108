import buildCompiler from '@fastify/ajv-compiler'
import type { FastifySchemaCompiler } from 'fastify'

const compile = buildCompiler()({}, { customOptions: { allowUnionTypes: true, keywords: ['reference', 'several'] } })

/** Of the process: tests start hundreds of servers. */
const known = new WeakMap<object, ReturnType<typeof compile>>()

/** Compiles what a route takes when somebody first asks it: for all routes, that is most of a start. */
export const compileLate: FastifySchemaCompiler<object> = (route) => {
  const validate: ReturnType<FastifySchemaCompiler<object>> = (data) => {
    const compiled = known.get(route.schema) ?? compile(route)
    known.set(route.schema, compiled)
    const isValid = compiled(data) as boolean
    validate.errors = compiled.errors
    return isValid
  }
  return validate
}
