/*
 * Keeps the field check and the press of the sign-in form apart from signIn, which is loaded on
 * demand and run within LoginPage.calls.
 */
import { findMissing, findMissingOfEmail, findMissingOfTerms } from '@/components/entrance/missing'
import { firstScreen } from '@/core/firstScreen'
import { withPart } from '@/core/page/release'
import { loadPart } from '@/core/parts'
import { LoginPage } from './page'

/**
 * Each entry is a text key where something is lacking and false otherwise, so signIn stops at any
 * truthy one.
 */
export const findMissingOfLogin = () => ({
  email: findMissingOfEmail(LoginPage.user.email),
  password: findMissing(LoginPage.user.password),
  ...findMissingOfTerms(LoginPage.userHasAcceptedConnectionTermsOfUse),
})

const loadSignIn = () => import('./signIn')

/** While people type. */
export const prepareLogin = () => firstScreen.then(() => loadPart(loadSignIn)).catch(() => {}) // the press loads it again

export const login = () => LoginPage.calls.run(() => withPart(loadSignIn, ({ signIn }) => signIn()))
