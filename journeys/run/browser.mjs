import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { answer, aptCommand, aptInstall } from '../../host/aptInstall.mjs'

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
  if (aptInstall(missing) || findBrowser()) return
  throw new Error(
    'The journeys need Chromium or Chrome, and none was found. Install one ' +
      `(on Debian: ${aptCommand(missing)}) or set CHROMIUM to its path.`,
  )
}

function missingFonts() {
  const wanted = { zh: 'fonts-noto-cjk', ar: 'fonts-noto-core' }
  if (process.platform !== 'linux') return []
  return Object.entries(wanted).flatMap(([language, font]) =>
    answer(`fc-list :lang=${language}`) ? [] : [font],
  )
}

const webKit = ['webkit2gtk-driver', 'gir1.2-webkit2-4.1', 'python3-gi', 'xvfb']
const modules = "import gi; gi.require_version('Gtk', '3.0'); gi.require_version('WebKit2', '4.1')"

/** Whether the browser of iPhones and iPads can play journeys here. */
export const hasWebKit = () =>
  answer(`command -v WebKitWebDriver && command -v Xvfb && /usr/bin/python3 -c "${modules}"`) !== ''

/** Installs WebKit where this may be done unasked. Everything else is tested without it, too. */
export function installWebKit() {
  if (hasWebKit()) return
  try {
    if (aptInstall(webKit)) return
  } catch {
    // The installer has said why.
  }
  console.warn(`The journey on an iPhone is skipped: it needs WebKit. On Debian: ${aptCommand(webKit)}`)
}
