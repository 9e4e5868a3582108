import { LocalStore } from '@/core/storage'
import { onPersonChange } from '@/core/user/person'

// The page of bookings starts with the person's own view; once they have chosen another, it stays while they work.
const reset = () => LocalStore.set('slots.isAdminView', false)
reset()
onPersonChange(reset)
