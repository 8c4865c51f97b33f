/*
 * Checks the names in the packaged symbol libraries against the English words, then symbolTitle
 * itself in French. The libraries are read by a path relative to the working directory, so the
 * test has to run from the project's root.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { getLanguage, loadLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { symbolTitle } from './symbolTitle'

interface Group {
  name: string
  symbols: { name: string }[]
  groups: Group[]
}

const libraries = ['sym', 'lsl', 'bru'].map(
  (ending): Group =>
    JSON.parse(readFileSync(`public/defaults/DefaultData/Workspace/Workspace.${ending}`, 'utf8')).root,
)
/**
 * Gathers names at every depth, but leaves out that of the group it starts from, here the root.
 */
const namesIn = ({ symbols, groups }: Group): string[] => [
  ...symbols.map(({ name }) => name),
  ...groups.flatMap((group) => [group.name, ...namesIn(group)]),
]

test('every packaged symbol and group has a name in the languages, others keep their own', async () => {
  const names = Object.keys(getLanguage('EN').Map_Symbol)
  expect(libraries.flatMap(namesIn).filter((name) => !names.includes(name))).toEqual([])

  await loadLanguage('FR')
  GLOBAL.language = 'FR'
  expect(['Borehole', 'My own peg'].map((name) => symbolTitle({ name }))).toEqual(['Forage', 'My own peg'])
  GLOBAL.language = 'EN'
})
