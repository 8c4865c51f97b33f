/**
 * The first entry of a table of which a word was said, and that word. Letters that only stand within another word don't
 * count, or "small" would mean a mall; one spoken of several does.
 */
export function heardIn<Key extends string>(
  spoken: string,
  table: Readonly<Record<Key, string>>,
): { key: Key; word: string } | undefined {
  for (const [key, words] of Object.entries<string>(table))
    for (const word of words.toLowerCase().split(','))
      if (new RegExp(`(?<![a-z])${word}(?:e?s)?(?![a-z])`).test(spoken)) return { key: key as Key, word }
  return undefined
}
