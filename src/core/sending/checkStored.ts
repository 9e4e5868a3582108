/** What an answer says that is nothing but a refusal. */
const refusing = ['error', 'errors', 'success', 'message', 'translate', 'code', 'status', 'data']
const isEmpty = (value: unknown) => !value || (typeof value === 'object' && !Object.keys(value).length)

/**
 * Some servers refuse a write with status 200, and say so in the answer alone: { error: 'TAKEN' }, { success: false } or
 * { status: 'error' }. This fails for those. Whatever says more is a record that has members of these names.
 */
export function checkStored(answer: string) {
  const text = answer.trim()
  if (!text.startsWith('{') || !text.endsWith('}') || !/"(error|success)"/.test(text)) return
  const data: Record<string, unknown> = JSON.parse(text)
  const isRefused = data.success === false || data.status === 'error' || (data.error && !data.success)
  if (isRefused && Object.entries(data).every(([name, value]) => refusing.includes(name) || isEmpty(value)))
    throw { status: 400, data }
}
