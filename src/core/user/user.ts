import { reactive } from 'vue'
import { UserAccounts } from './accounts'
import { setPerson } from './person'

/** The person at the screen: who, what they may do, and the calls about their account. */
export const User = reactive(new UserAccounts()) as UserAccounts
setPerson(User)
