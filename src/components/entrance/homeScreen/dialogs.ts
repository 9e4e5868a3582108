/*
 * Offers the home screen's dialog, loaded on demand, once somebody is signed in and their user
 * object is there.
 */
import type { Dialog } from '@/core/modal/modal'
import { User } from '@/core/user/user'

export const dialogs: Dialog[] = [
  {
    modalName: 'homescreen',
    component: () => import('./HomeScreenDialog.vue'),
    isOffered: () => User.isLoggedIn() && User.getUserObject() !== null,
    mountsEarly: true,
  },
]
