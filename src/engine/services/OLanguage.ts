const tags: Record<string, string> = { CN: 'zh-CN', EN: 'en', TR: 'tr', JA: 'ja', FR: 'fr', AR: 'ar' }

/**
 * The language of what the engine writes. The browser picks the letters of map labels by it (one character looks
 * different in Chinese and in Japanese) and the voice that reads them out.
 */
export function createOLanguage() {
  return {
    async setLanguage(code: string): Promise<void> {
      document.documentElement.lang = tags[code] ?? 'en'
    },
  }
}
