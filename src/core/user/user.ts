import { reactive } from 'vue'
import { UserAccounts } from './accounts'
import { setPerson } from './person'

/** The signed-in person: their record, their rights, and the requests about their account. */
export const User = reactive(new UserAccounts()) as UserAccounts
setPerson(User)
