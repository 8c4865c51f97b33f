import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { builtFolder, home, sharedDataFolder } from './home.mjs'
import { packageKey } from './packageKey.mjs'

/** Builds the application unless the last build is younger than every source. */
export function buildApplication() {
  const parts = 'src public host index.html vite.config.ts tsconfig.json package.json package-lock.json'
  // The page of licences also says where the samples come from.
  const sources = [...parts.split(' '), 'samples/SOURCES.txt']
  // Builds into folders of their own don't disturb each other.
  const options = process.env.QUORVI_DIST ? ['--bypass-lock'] : []
  build(builtFolder, sources, 'Building the application.', options, packageKey())
}

/** Builds what a team's service takes from the application. */
export function buildSharedData() {
  const folder = 'service/sharedData'
  const options = ['--config', `${folder}/vite.config.mjs`, '--bypass-lock']
  build(
    sharedDataFolder,
    ['src', folder, 'package-lock.json'],
    'Building the search in shared data.',
    options,
  )
}

/**
 * @param {string} folder
 * @param {string[]} sources
 * @param {string} notice
 * @param {string[]} options
 * @param {string} setting with which it is built
 */
function build(folder, sources, notice, options, setting = '') {
  // Written last, dated at the start of the build: a build that broke off, or a source changed meanwhile, shows.
  const stamp = join(folder, '.built')
  const started = new Date()
  const built = statSync(stamp, { throwIfNoEntry: false })
  const isSame = built && readFileSync(stamp, 'utf8') === setting
  if (isSame && sources.every((source) => youngest(join(home, source)) < built.mtimeMs)) return
  console.log(notice)
  const vite = join(home, 'node_modules/vite/bin/vite.js')
  execFileSync(process.execPath, [vite, 'build', '--logLevel', 'error', ...options], {
    cwd: home,
    stdio: 'inherit',
  })
  writeFileSync(stamp, setting)
  utimesSync(stamp, started, started)
}

/** @returns {number} the last change of a file, or of a folder and all that it holds; a folder also ages by a removal */
function youngest(/** @type {string} */ path) {
  const entry = statSync(path, { throwIfNoEntry: false })
  if (!entry) return 0
  if (!entry.isDirectory()) return entry.mtimeMs
  return Math.max(entry.mtimeMs, ...readdirSync(path).map((name) => youngest(join(path, name))))
}
