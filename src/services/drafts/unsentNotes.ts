import { Drafts } from './drafts'

/** What somebody has pressed, and what never left: the next start or sign-in tells them, and leads back there. */
export interface Unsent {
  at: number
  /** The same for whoever does the same in another window. */
  key: string
  /** What was typed there, or what the control is called. */
  words: string
  title: string
  address: string
  /** What its form held: whoever has that before them again needs no reminder. */
  form?: string
  /** Its id, if the server may have it. */
  write?: string
}

/** The notes belong to whoever is signed in when they are opened. */
export const openUnsent = () => new Drafts<Unsent>('unsent')
