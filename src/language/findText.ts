/**
 * The text under a key that was put together while running or came from outside. Nothing when the section
 * doesn't hold it, also for names that every object answers, such as "toString".
 */
export function findText(section: Readonly<Record<string, string>>, key: string): string | undefined {
  return Object.hasOwn(section, key) ? section[key] : undefined
}
