/*
 * Holds the imports of the sources under this folder against the rules of the house. The files are
 * read once as text, and regular expressions find the imports, so nothing is compiled or run.
 * Paths are turned into keys of `sources`, from which the floor and the older house can be told.
 * The tests gather their faults in lists and expect these to be empty, so a failure shows them
 * together.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { sep } from 'node:path'
import { dirname, join } from 'node:path/posix'
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'

/** The floors of the house from above. Imports go down; folders of one floor may import each other. */
const floors = [
  ['app'],
  ['screens'],
  ['components'],
  ['conversation'],
  ['store'],
  ['language', 'constants', 'utils', 'styles', 'assets'],
  ['bridge'],
  ['engine'],
  ['platform'],
]

/** Where names of the older house are still given out. Nobody else imports from there. */
const doorsToOlder = [
  'app/componentPage/',
  'app/home/index.ts',
  'app/pages.ts',
  'bridge/EngineBridge.ts',
  'bridge/engineServices.ts',
  'bridge/OAnalyst.ts',
  'components/index.ts',
  'constants/index.ts',
  'screens/analysis/components/index.ts',
  'screens/friends/index.ts',
  'screens/layers/manager/index.ts',
]

/** What scenes, the camera's picture and models need is large, and comes once somebody opens one. */
const largePackages = /^(three|@cesium|@litertjs)\b/

const home = fileURLToPath(new URL('.', import.meta.url))
/**
 * Keys are paths from `src` with forward slashes on every platform, since the floors, the doors
 * and the posix `join` rely on them.
 */
const sources = new Map(
  readdirSync(home, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file))
    .map((file) => [file.replaceAll(sep, '/'), readFileSync(join(home, file), 'utf8')]),
)

/** Where an import leads, seen from `src`; nothing for packages and for what lies outside. */
function targetOf(file: string, name: string): string | undefined {
  // From `app/home/index.ts`, `../pages` leads to `app/pages`, and `@/store/x` to `store/x`. The
  // ending stays as the import has it, mostly none.
  const target = name.startsWith('@/') ? name.slice(2) : /^\.\.?\//.test(name) && join(dirname(file), name)
  return target && !target.startsWith('..') ? target : undefined
}

/**
 * A file of the older house stands on the floor of its counterpart: `older/screens/a.ts` counts as
 * `screens`.
 */
const folderOf = (path: string) => path.replace(/^older\//, '').split('/')[0]!
/** Files beside the folders, such as the service worker, stand above them all. */
const floorOf = (path: string) => floors.findIndex((folders) => folders.includes(folderOf(path)))

const isOlder = (path: string) => path.startsWith('older/')
/**
 * Doors are compared as beginnings, so one that ends in a slash opens its whole folder.
 */
const mayUseOlder = (file: string) => isOlder(file) || doorsToOlder.some((door) => file.startsWith(door))
const onlyOlder = 'only older callers use this: if a screen needs it again, move it out of the older house'

function whyNot(file: string, target: string): string | undefined {
  // A smaller index is a higher floor: `engine` (7) may not import `bridge` (6). A folder missing
  // from the list gets -1 and so counts as above the rest.
  if (floorOf(target) < floorOf(file))
    return `${folderOf(target)} lies above ${folderOf(file)}: move what both need down, or hand it in from above`
  if (folderOf(target) === 'engine' && !['bridge', 'engine'].includes(folderOf(file)))
    return 'only the bridge speaks to the engine: take it from @/bridge/EngineBridge'
  if (isOlder(target) && !mayUseOlder(file)) return onlyOlder
  return undefined
}

test('imports go down the floors, only the bridge speaks to the engine, and nobody leans on the older house', () => {
  // Besides plain imports this finds `import('…')`, `new URL('…')` and `mock('…')`, but only in
  // single quotes. The line is counted from the breaks before the match.
  const faults = [...sources].flatMap(([file, text]) =>
    [...text.matchAll(/\b(?:from|import|URL|mock)\s*\(?\s*'([^']+)'/g)].flatMap(({ 1: name = '', index }) => {
      const target = targetOf(file, name)
      const reason = target && whyNot(file, target)
      const line = text.slice(0, index).split('\n').length
      return reason ? [`src/${file}:${line} imports ${name}, but ${reason}`] : []
    }),
  )
  expect(faults).toEqual([])
})

/**
 * For `type A, b as c` this gives A, b and c: both names of a renamed export count.
 */
const words = (text: string) => text.match(/\b(?!(?:export|const|type|as)\b)\w+/g) ?? []

/** What an index gives out of the older house. */
const olderNames = (index: string) =>
  [...sources.get(index)!.matchAll(/^export (?:type )?(\*|\{[^}]*\}) from '@\/(older\/[^']+)'/gm)].flatMap(
    ([, list = '', file]) =>
      list === '*'
        ? sources
            .get(`${file}.ts`)!
            .match(/^export (const \{[^}]*\}|type \w+)/gm)!
            .flatMap(words)
        : words(list),
  )

test.each([
  ['@/bridge/EngineBridge', 'bridge/EngineBridge.ts'],
  ['@/components', 'components/index.ts'],
  ['@/constants', 'constants/index.ts'],
])('nobody takes by %s what only older callers use', (name, index) => {
  // Only imports by exactly this name are compared here; deeper paths into the older house are
  // caught by the test before.
  const older = new Set(olderNames(index))
  const faults = [...sources]
    .filter(([file]) => !mayUseOlder(file))
    .flatMap(([file, text]) =>
      [...text.matchAll(/^import (?:type )?\{([^}]*)\} from '([^']+)'/gm)]
        .flatMap(([, list = '', from]) => (from === name ? words(list) : []))
        .filter((word) => older.has(word))
        .map((word) => `src/${file} imports ${word}, but ${onlyOlder}`),
    )
  expect(faults).toEqual([])
})

test('a start needs nothing of what only scenes, the camera and models use', () => {
  // The walk starts from these two and follows what they load at once. The way to each file is
  // kept, so that a fault shows the whole chain of imports.
  const files = ['app/main.tsx', 'bridge/engineServices.ts']
  /** By file, the imports that lead there. A map also goes through what is added meanwhile. */
  const ways = new Map(files.map((file) => [file, file]))
  const faults: string[] = []
  for (const [file, way] of ways) {
    // Type imports vanish when compiled, and `import('…')` loads later, so neither is followed.
    const fetched = sources
      .get(file)!
      .matchAll(/^(?:import|export) (?!type\b)(?:[\w\s{},*$]+ from )?'([^']+)'/gm)
    for (const [, name = ''] of fetched) {
      if (largePackages.test(name)) faults.push(`${way} > ${name}`)
      const target = targetOf(file, name)
      // `@/components` is found as `components/index.ts`. Packages have no target, so the walk
      // ends at them; files already in `ways` aren't added again, which ends circles.
      const found = ['.ts', '.tsx', '/index.ts'].map((end) => target + end).find((path) => sources.has(path))
      if (found && !ways.has(found)) ways.set(found, `${way} > ${found}`)
    }
  }
  expect(faults).toEqual([])
})

test('no two names differ by capitals alone: on Macs and Windows, an import of one would find the other', () => {
  // Endings go first, because imports leave them out: `Map.ts` and `map.tsx` would clash as well.
  const stems = [...new Set([...sources.keys()].map((file) => file.replace(/\.tsx?$/, '')))]
  const plain = stems.map((stem) => stem.toLowerCase())
  // `indexOf` finds the first of equal names, so the later ones are reported.
  expect(stems.filter((_, place) => plain.indexOf(plain[place]!) !== place)).toEqual([])
})
