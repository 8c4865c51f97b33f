export interface Locale {
  /** The user's language with a region: "zh-CN", "fr-FR". */
  current(): string
}

export const locale: Locale = { current: () => withRegion(navigator.language) }

/** Browsers may say only "fr", and name a script before the region. The usual region stands in for a missing one. */
export function withRegion(tag: string): string {
  const { language, region } = new Intl.Locale(tag).maximize()
  return `${language}-${region}`
}
