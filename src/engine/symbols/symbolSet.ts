import type { SymbolKind, SymbolLibrary, SymbolOfKind } from './types'

/** The symbols that this thread draws with, by kind and id. */
const symbols: { [K in SymbolKind]: Map<number, SymbolOfKind[K]> } = {
  marker: new Map(),
  line: new Map(),
  fill: new Map(),
}

export function findSymbol<K extends SymbolKind>(kind: K, id: number): SymbolOfKind[K] | undefined {
  return symbols[kind].get(id)
}

/** Adds a library's symbols; those of an id that is taken replace the earlier ones. */
export function learnLibrary(library: SymbolLibrary): void {
  const into = symbols[library.kind] as Map<number, SymbolOfKind[SymbolKind]>
  const add = (group: SymbolLibrary['root']) => {
    for (const symbol of group.symbols) into.set(symbol.id, symbol)
    for (const inner of group.groups) add(inner)
  }
  add(library.root)
}
