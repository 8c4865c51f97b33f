import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { home } from './home.mjs'

/** Brings node_modules in line with the lock file. Works on a machine that has nothing but Node.js. */
export function installPackages() {
  if (packagesAreInstalled()) return
  console.log('Installing packages. This takes a minute or two, the first time only.')
  execSync('npm ci --include=dev --loglevel=error', { cwd: home, stdio: 'inherit' })
}

// By content, not by age: a checkout or a copy gives files new dates without changing what they say.
function packagesAreInstalled() {
  const wanted = packagesIn('package-lock.json')
  const present = packagesIn('node_modules/.package-lock.json')
  return Object.entries(wanted).every(
    ([folder, { version, optional }]) =>
      folder === '' || (present[folder] ? present[folder].version === version : optional),
  )
}

/** @returns {Record<string, { version?: string, optional?: boolean }>} */
function packagesIn(/** @type {string} */ lockFile) {
  try {
    return JSON.parse(readFileSync(join(home, lockFile), 'utf8')).packages
  } catch {
    return {}
  }
}
