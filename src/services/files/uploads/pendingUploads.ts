import { reactive } from 'vue'

/** Files that are on their way to a form: a record isn't saved without them. */
export const Uploads = reactive({ count: 0 })
