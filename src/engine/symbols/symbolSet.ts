import { createListeners } from '@/platform/listeners'
import type { SymbolGroup, SymbolKind, SymbolLibrary, SymbolOfKind } from './types'

/** The symbols that this thread draws with, by kind and id. */
const symbols: { [K in SymbolKind]: Map<number, SymbolOfKind[K]> } = {
  marker: new Map(),
  line: new Map(),
  fill: new Map(),
}
let libraries: readonly SymbolLibrary[] = []
const listeners = createListeners<readonly SymbolLibrary[]>()

export function findSymbol<K extends SymbolKind>(kind: K, id: number): SymbolOfKind[K] | undefined {
  return symbols[kind].get(id)
}

/** Several groups may have a "Manhole": which of them a symbol is, from 1. */
export const placeAmongNamesakes = (kind: SymbolKind, { id, name }: { id: number; name: string }): number =>
  [...symbols[kind].values()].filter((other) => other.name === name && other.id < id).length + 1

/** From now on these libraries are drawn with; a later one wins where two have a symbol of the same id. */
export function drawWith(next: readonly SymbolLibrary[]): void {
  // Most maps have no libraries of their own: then nothing needs to be painted anew.
  if (next.length === libraries.length && next.every((library, place) => library === libraries[place])) return
  libraries = next
  for (const kind of Object.values(symbols)) kind.clear()
  for (const { kind, root } of next)
    for (const symbol of symbolsIn(root)) (symbols[kind] as Map<number, typeof symbol>).set(symbol.id, symbol)
  listeners.tell(next)
}

/** Tells the libraries in use, now and whenever others take their place. */
export function onLibraries(listener: (libraries: readonly SymbolLibrary[]) => void): () => void {
  const end = listeners.add(listener)
  listener(libraries)
  return end
}

export function symbolsIn<K extends SymbolKind>({ symbols, groups }: SymbolGroup<K>): SymbolOfKind[K][] {
  return [...symbols, ...groups.flatMap((group) => symbolsIn(group))]
}
