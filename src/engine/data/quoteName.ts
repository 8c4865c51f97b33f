/** A name as SQL takes it, whatever letters it holds. */
export function quoteName(name: string): string {
  return `"${name.replaceAll('"', '""')}"`
}
