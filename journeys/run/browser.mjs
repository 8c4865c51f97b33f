import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

// The one without windows comes first: it starts sooner and leaves more processor time to the pages.
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]
const places = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

/** The browser that plays the journeys: the one CHROMIUM names, else the first found on this machine. */
export function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [process.env.CHROMIUM ?? '', ...onPath, ...places].find((path) => path && existsSync(path))
}

/** Installs Chromium, and letters for every language of the application, where this may be done unasked. */
export function installBrowser() {
  const missing = [...(findBrowser() ? [] : ['chromium-headless-shell']), ...missingFonts()]
  if (missing.length === 0) return
  const install = `apt-get install -y --no-install-recommends ${missing.join(' ')}`
  const asRoot = rightToInstall()
  if (asRoot === undefined) {
    if (findBrowser()) return
    throw new Error(
      'The journeys need Chromium or Chrome, and none was found. Install one ' +
        `(on Debian: sudo apt-get update && sudo ${install}) or set CHROMIUM to its path.`,
    )
  }
  console.log(`Installing ${missing.join(', ')}.`)
  execSync(`${asRoot}apt-get update -q && ${asRoot}${install}`, {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
}

function missingFonts() {
  const wanted = { zh: 'fonts-noto-cjk', ar: 'fonts-noto-core' }
  if (process.platform !== 'linux') return []
  return Object.entries(wanted).flatMap(([language, font]) =>
    answer(`fc-list :lang=${language}`) ? [] : [font],
  )
}

/** What to put before a command that installs, or undefined when nothing may be installed. */
function rightToInstall() {
  if (answer('apt-get --version') === '') return undefined
  if (process.getuid?.() === 0) return ''
  return answer('sudo -n id') ? 'sudo -n ' : undefined
}

function answer(/** @type {string} */ command) {
  try {
    return execSync(command, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
  } catch {
    return ''
  }
}
