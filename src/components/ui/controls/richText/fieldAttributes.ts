import type { FunctionDirective } from 'vue'

/** Gives attributes to the field that the editor makes within an element. */
export const vDescribed: FunctionDirective<HTMLElement, Record<string, unknown>> = (holder, { value }) => {
  const field = holder.firstElementChild
  for (const [name, content] of Object.entries(value))
    if (content === undefined) field?.removeAttribute(name)
    else field?.setAttribute(name, String(content))
}
