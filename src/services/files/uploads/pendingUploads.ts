import { reactive } from 'vue'

/** The number of files that are being uploaded for a form. It can't be saved before they are done. */
export const Uploads = reactive({ count: 0 })
