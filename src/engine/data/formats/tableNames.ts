/** Names of fields as a format has room for them: whole letters, and no two alike. */
export function tableNames(names: readonly string[], most: number): string[] {
  const taken = new Set<string>()
  return names.map((name) => {
    let free = cutTo(name, most)
    for (let number = 1; taken.has(free.toLowerCase()); number++)
      free = `${cutTo(name, most - `_${number}`.length)}_${number}`
    taken.add(free.toLowerCase())
    return free
  })
}

const encoder = new TextEncoder()
const letters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

export const bytesIn = (text: string) => encoder.encode(text).length

function cutTo(name: string, most: number): string {
  if (bytesIn(name) <= most) return name
  let cut = ''
  for (const { segment } of letters.segment(name)) {
    if (bytesIn(cut + segment) > most) break
    cut += segment
  }
  return cut
}
