import { execFileSync } from 'node:child_process'
import { readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { builtFolder, home } from './home.mjs'

const sources = ['src', 'public', 'index.html', 'vite.config.ts', 'tsconfig.json', 'package-lock.json']

// Written last, dated at the start of the build: a build that broke off, or a source changed meanwhile, shows.
const stamp = join(builtFolder, '.built')

/** Builds the application unless the last build is younger than every source. */
export function buildApplication() {
  const started = new Date()
  const built = statSync(stamp, { throwIfNoEntry: false })
  if (built && sources.every((source) => youngest(join(home, source)) < built.mtimeMs)) return
  console.log('Building the application.')
  execFileSync(
    process.execPath,
    [
      join(home, 'node_modules/vite/bin/vite.js'),
      'build',
      '--logLevel',
      'warn',
      // Builds into folders of their own don't disturb each other.
      ...(process.env.QUORVI_DIST ? ['--bypass-lock'] : []),
    ],
    {
      cwd: home,
      stdio: 'inherit',
    },
  )
  writeFileSync(stamp, '')
  utimesSync(stamp, started, started)
}

/** @returns {number} the last change of a file, or of a folder and all that it holds; a folder also ages by a removal */
function youngest(/** @type {string} */ path) {
  const entry = statSync(path, { throwIfNoEntry: false })
  if (!entry) return 0
  if (!entry.isDirectory()) return entry.mtimeMs
  return Math.max(entry.mtimeMs, ...readdirSync(path).map((name) => youngest(join(path, name))))
}
