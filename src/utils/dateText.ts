/** A moment as the user's language writes it, with digits that every language of the application reads. */
export function dateText(time: number, parts: 'whole' | 'date' | 'time' = 'whole'): string {
  const language = globalThis.document?.documentElement.lang || 'en'
  // Somebody in London reads English, too, but another order of day and month.
  const own = globalThis.navigator?.languages?.find((each) => each.startsWith(language)) ?? language
  const { baseName } = new Intl.Locale(own)
  return new Intl.DateTimeFormat(`${baseName}-u-nu-latn`, {
    ...(parts !== 'date' && { timeStyle: 'short' }),
    ...(parts !== 'time' && { dateStyle: 'medium' }),
  }).format(time)
}
