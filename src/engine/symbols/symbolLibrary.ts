import { DataError } from '../data/DataError'
import { symbolsIn } from './symbolSet'
import type { AnySymbol, SymbolGroup, SymbolKind, SymbolLibrary, SymbolPath } from './types'

/** The ending of a library's file. */
export const endings: Record<SymbolKind, string> = { marker: 'sym', line: 'lsl', fill: 'bru' }

/** What the top group of a library is called, for its readers. */
export const rootNames: Record<SymbolKind, string> = {
  marker: '点符号库',
  line: '线型符号库',
  fill: '填充符号库',
}

/** Reads a library file. Whatever comes from outside and is none is refused. */
export function readLibrary(text: string): SymbolLibrary {
  const file = readRecord(text)
  if (file.format !== 'quorvi-symbols' || file.version !== 1 || !file.kind || !(file.kind in endings))
    throw new DataError('Damaged', 'This is no symbol library')
  if (!isGroup(file.root, file.kind)) throw new DataError('Damaged', 'The symbol library is damaged')
  return file as SymbolLibrary
}

function readRecord(text: string): Partial<SymbolLibrary> {
  try {
    return JSON.parse(text) ?? {}
  } catch (cause) {
    throw new DataError('Damaged', 'The symbol library is damaged', { cause })
  }
}

const isText = (value: unknown) => typeof value === 'string'
const isNumber = (value: unknown) => Number.isFinite(value)
const isListOf = (value: unknown, check: (each: never) => boolean): boolean =>
  Array.isArray(value) && value.every((each) => check(each as never))

function isGroup(group: Partial<SymbolGroup> | undefined, kind: SymbolKind): boolean {
  return (
    isText(group?.name) &&
    isListOf(group?.symbols, (symbol: AnySymbol) => isSymbol(symbol, kind)) &&
    isListOf(group?.groups, (inner: SymbolGroup) => isGroup(inner, kind))
  )
}

function isSymbol(symbol: AnySymbol, kind: SymbolKind): boolean {
  if (!isNumber(symbol?.id) || !isText(symbol.name)) return false
  if (kind === 'marker' && 'box' in symbol) return symbol.box > 0 && isListOf(symbol.paths, isPath)
  if (kind === 'fill' && 'size' in symbol)
    return isListOf(symbol.size, (each: number) => each > 0) && isListOf(symbol.paths, isPath)
  if (kind !== 'line' || !('strokes' in symbol)) return false
  const isMark = (mark: { every: number; paths: unknown }) => mark?.every > 0 && isListOf(mark.paths, isPath)
  return isListOf(symbol.strokes, (stroke: object) => !!stroke) && isListOf(symbol.marks ?? [], isMark)
}

const isPath = (path: SymbolPath) => isText(path?.d)

/** The library with a symbol put in place of the one with its id, or at its top when there is none. */
export function withSymbol(library: SymbolLibrary, symbol: AnySymbol): SymbolLibrary {
  let found = false
  const visit = (group: SymbolGroup): SymbolGroup => ({
    ...group,
    symbols: group.symbols.map((each) => {
      if (each.id !== symbol.id) return each
      found = true
      return symbol
    }),
    groups: group.groups.map(visit),
  })
  const root = visit(library.root)
  return { ...library, root: found ? root : { ...root, symbols: [...root.symbols, symbol] } }
}

/** The wanted id, or the next one behind all that are taken. */
export function freeId({ root }: SymbolLibrary, wanted: number): number {
  const taken = symbolsIn(root).map(({ id }) => id)
  return taken.includes(wanted) ? Math.max(...taken) + 1 : wanted
}

/** The library with one group changed. The way leads there from the top by the names of the groups in between. */
export function withGroup(
  library: SymbolLibrary,
  way: readonly string[],
  change: (group: SymbolGroup) => SymbolGroup,
): SymbolLibrary {
  const visit = (group: SymbolGroup, depth: number): SymbolGroup => {
    if (depth === way.length) return change(group)
    const at = group.groups.findIndex(({ name }) => name === way[depth])
    return at < 0 ? group : { ...group, groups: group.groups.with(at, visit(group.groups[at]!, depth + 1)) }
  }
  return { ...library, root: visit(library.root, 0) }
}

export function withoutSymbol(library: SymbolLibrary, id: number): SymbolLibrary {
  const visit = (group: SymbolGroup): SymbolGroup => ({
    ...group,
    symbols: group.symbols.filter((each) => each.id !== id),
    groups: group.groups.map(visit),
  })
  return { ...library, root: visit(library.root) }
}

/** Both libraries in one: groups of a name come together. Of two symbols with one id the first library's stays. */
export function merged(first: SymbolLibrary, second: SymbolLibrary): SymbolLibrary {
  const taken = new Set<number>()
  const note = (group: SymbolGroup) => {
    for (const { id } of group.symbols) taken.add(id)
    group.groups.forEach(note)
  }
  note(first.root)
  const join = (one: SymbolGroup | undefined, other: SymbolGroup | undefined): SymbolGroup => {
    const names = new Set([...(one?.groups ?? []), ...(other?.groups ?? [])].map(({ name }) => name))
    const named = (group: SymbolGroup | undefined, name: string) =>
      group?.groups.find((inner) => inner.name === name)
    return {
      name: one?.name ?? other!.name,
      symbols: [...(one?.symbols ?? []), ...(other?.symbols ?? []).filter(({ id }) => !taken.has(id))],
      groups: [...names].map((name) => join(named(one, name), named(other, name))),
    }
  }
  return { ...first, root: join(first.root, second.root) }
}

export interface GroupRecord {
  name: string
  /** "point", "line" or "fill", as symbols are asked for. */
  type: string
  path: string
  childGroups: GroupRecord[]
}

const askedAs: Record<SymbolKind, string> = { marker: 'point', line: 'line', fill: 'fill' }

export function kindAsked(type: unknown): SymbolKind | undefined {
  return (Object.keys(askedAs) as SymbolKind[]).find(
    (kind, code) => type === kind || type === askedAs[kind] || type === code,
  )
}

export function groupRecord({ kind, root }: SymbolLibrary): GroupRecord {
  const visit = (group: SymbolGroup, above: string): GroupRecord => {
    const path = above ? `${above}/${group.name}` : group.name
    const childGroups = group.groups.map((inner) => visit(inner, path))
    return { name: group.name, type: askedAs[kind], path, childGroups }
  }
  return visit(root, '')
}

/**
 * The group of a path; the whole library for an empty one. Callers may put what they opened before in front of it,
 * so the end of the path counts.
 */
export function groupAt({ root }: SymbolLibrary, path: string): SymbolGroup | undefined {
  if (!path) return root
  const visit = (group: SymbolGroup, above: string): SymbolGroup | undefined => {
    const own = `${above}/${group.name}`
    for (const inner of group.groups) {
      const found = visit(inner, own)
      if (found) return found
    }
    return `/${path}`.endsWith(own) ? group : undefined
  }
  return visit(root, '')
}
