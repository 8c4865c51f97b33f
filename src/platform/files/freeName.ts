/** The wanted name, or the first of "Map_1.xml", "Map_2.xml", … that is not taken. Case does not tell names apart. */
export function freeName(wanted: string, taken: Iterable<string>): string {
  const names = new Set([...taken].map((name) => name.toLowerCase()))
  const [, stem, ending = ''] = /^(.+?)(\.[^.]*)?$/s.exec(wanted) ?? ['', wanted]
  let free = wanted
  for (let number = 1; names.has(free.toLowerCase()); number++) free = `${stem}_${number}${ending}`
  return free
}
