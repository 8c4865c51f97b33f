/** Says of a code what it is called. */
export function nameOf(codes: Readonly<Record<string, number>>, code: number, trouble: string): string {
  const found = Object.keys(codes).find((name) => codes[name] === code)
  if (found === undefined) throw new Error(trouble)
  return found
}
