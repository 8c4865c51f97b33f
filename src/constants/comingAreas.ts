/**
 * What a later version brings, by area. Until then nothing of it is offered: no tile, tab, entry or import. Whoever
 * builds an area removes its line.
 */
const comingAreas: Record<string, string[]> = {}

const coming = new Set(Object.values(comingAreas).flat())

/** Whether this exists already: a map module or one of its tools, a main tab, an entry of the account, a page or a kind of import. */
export const isOffered = (key: string): boolean => !coming.has(key)
