declare module '@build-config' {
  const build: import('./core/config/records').BuildConfig
  export default build
  /** Texts of this customer that replace the catalogues', by language code. */
  export const override: Record<string, Record<string, string>> | undefined
}

declare module 'virtual:start-texts' {
  /** By the browser's name of a language. */
  const texts: Record<string, Record<string, string>>
  export default texts
}
