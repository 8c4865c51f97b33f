export interface Locale {
  /** The user's language with a region: "zh-CN", "fr-FR". */
  current(): string
}

export const locale: Locale = { current: () => withRegion(navigator.language) }

/**
 * Browsers may say only "fr", and name a script before the region. The usual region stands in for a missing one. A system
 * without any language calls it "C".
 */
export function withRegion(tag: string): string {
  const { language, region } = new Intl.Locale(tag.length > 1 ? tag : 'en').maximize()
  return `${language}-${region}`
}
