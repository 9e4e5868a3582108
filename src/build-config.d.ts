declare module '@build-config' {
  const build: import('./core/config/records').BuildConfig
  export default build
  /** Texts of this customer that replace the catalogues', by language code. */
  export const override: Record<string, Record<string, string>> | undefined
}
