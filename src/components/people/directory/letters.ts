/**
 * Spreads the alphabet into an array of 26 single capital letters.
 */
export const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
