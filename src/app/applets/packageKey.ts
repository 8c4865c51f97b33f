/** Whose newer scripts this build takes. Without a key none are offered or loaded. */
export const packageKey = (): string =>
  globalThis.document?.querySelector<HTMLMetaElement>('meta[name="package-key"]')?.content ?? ''

export const takesPackages = (): boolean => packageKey() !== ''
