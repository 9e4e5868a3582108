import { findFirstField } from '@/components/ui/modal/dialogFocus'

/** Whoever has asked for a form of the sign-in page begins to fill it in. */
export const vFirstField = {
  mounted: (form: HTMLElement) => findFirstField(form)?.focus({ preventScroll: true }),
}
