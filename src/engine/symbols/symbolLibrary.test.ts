/*
 * Holds the reading, merging, editing and path lookup of symbol libraries to their rules. The
 * packaged files are read from disk; the other cases build a tiny marker library with one inner
 * group, so that changes have to reach below the top. Results are mostly compared as flat "id
 * name" lists, in which a group's own symbols come before those of its inner groups.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { endings, groupAt, groupRecord, merged, readLibrary, rootNames, withSymbol } from './symbolLibrary'
import { symbolsIn } from './symbolSet'
import type { MarkerSymbol, SymbolKind, SymbolLibrary } from './types'

/**
 * The path is relative, so the tests have to run from the folder that holds `public`.
 */
const packaged = (kind: SymbolKind) =>
  readLibrary(readFileSync(`public/defaults/DefaultData/Workspace/Workspace.${endings[kind]}`, 'utf8'))

test.each([
  ['marker', 150],
  ['line', 30],
  ['fill', 30],
] as const)('the packaged %s library can be read, and each id stands for one symbol', (kind, least) => {
  const library = packaged(kind)
  const ids = symbolsIn(library.root).map((symbol) => symbol.id)
  // A repeated id makes the set smaller than the list. Drawing looks symbols up by id, so one of
  // the two could never be shown.
  expect(new Set(ids).size).toBe(ids.length)
  expect(ids.length).toBeGreaterThanOrEqual(least)
  expect([library.kind, library.root.name]).toEqual([kind, rootNames[kind]])
})

const marker = (id: number, name: string): MarkerSymbol => ({ id, name, box: 10, paths: [{ d: 'M0 0h10' }] })
const library = (...symbols: MarkerSymbol[]): SymbolLibrary => ({
  format: 'quorvi-symbols',
  version: 1,
  kind: 'marker',
  root: { name: 'Top', symbols: [], groups: [{ name: 'Inner', symbols, groups: [] }] },
})
const names = (from: SymbolLibrary) => symbolsIn(from.root).map(({ id, name }) => `${id} ${name}`)

test('two libraries come together group by group, and the first one wins', () => {
  const both = merged(library(marker(1, 'post')), library(marker(1, 'pole'), marker(2, 'tree')))
  expect(names(both)).toEqual(['1 post', '2 tree'])
  expect(both.root.groups).toHaveLength(1)
})

test('a symbol takes the place of the one with its id, or comes to the top', () => {
  expect(names(withSymbol(library(marker(1, 'post')), marker(1, 'pole')))).toEqual(['1 pole'])
  // No symbol has id 7, so it joins the top group, which is listed before "Inner".
  expect(names(withSymbol(library(marker(1, 'post')), marker(7, 'tree')))).toEqual(['7 tree', '1 post'])
})

test('a group is found by its path, whatever was opened before it', () => {
  const from = library(marker(1, 'post'))
  const inner = groupRecord(from).childGroups[0].path
  // `inner` is "Top/Inner". With "/Top/" in front it still ends in "/Top/Inner", which is all that
  // counts.
  expect(['', inner, `/${inner}`, `/Top/${inner}`, 'Other'].map((path) => groupAt(from, path)?.name)).toEqual(
    ['Top', 'Inner', 'Inner', 'Inner', undefined],
  )
})

test.each([
  ['another kind of file', '{"type":"FeatureCollection"}'],
  ['a symbol without a drawing', JSON.stringify(library({ id: 1, name: 'x', box: 10 } as MarkerSymbol))],
  [
    'a line pattern without a step, which would never end',
    JSON.stringify({
      ...library(),
      kind: 'line',
      root: {
        name: '',
        groups: [],
        symbols: [{ id: 1, name: '', strokes: [{}], marks: [{ every: 0, paths: [] }] }],
      },
    }),
  ],
])('refuses %s', (_, text) => {
  expect(() => readLibrary(text)).toThrow()
})
