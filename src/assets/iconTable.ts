import { type Picture, picture } from './picture'

export type IconTable<Names> = {
  readonly [Key in keyof Names]: Names[Key] extends string ? Picture : IconTable<Names[Key]>
}

/** Draws an icon when it is first read: hundreds are named, and a page shows a few. */
export function iconTable<Names extends object>(names: Names, ink?: string): IconTable<Names> {
  const table = {}
  for (const [key, name] of Object.entries(names)) {
    if (typeof name === 'string') {
      Object.defineProperty(table, key, { enumerable: true, get: () => picture(name, ink) })
    } else {
      Object.defineProperty(table, key, { enumerable: true, value: iconTable(name, ink) })
    }
  }
  return table as IconTable<Names>
}
