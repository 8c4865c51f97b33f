import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join, resolve, sep } from 'node:path'
import { writeLicencePage } from './licencePage.mjs'

const page = 'Licences.html'

/** What packages leave out of their own texts, and texts to which several refer. */
const ownTexts = 'host/licences'

/**
 * Writes a page with the licences of all packages whose code or files get into the build, and with what each SOURCES.txt says of
 * the models and data beside it. What ships without either breaks the build. Workers are bundled apart, before the page.
 * @returns {Record<'writeLicences' | 'noteLicences', import('vite').Plugin>}
 */
export function licences() {
  let root = ''
  /** @type {Set<string>} */
  const shipped = new Set()
  /** @param {import('vite').Rolldown.OutputBundle} bundle */
  function note(bundle) {
    for (const file of Object.values(bundle))
      for (const path of file.type === 'chunk' ? file.moduleIds : file.originalFileNames)
        shipped.add(resolve(root, path.replace(/^\0|\?.*/g, '')))
  }
  return {
    noteLicences: {
      name: 'note-licences-of-workers',
      apply: 'build',
      generateBundle: { order: 'post', handler: (_, bundle) => note(bundle) },
    },
    writeLicences: {
      name: 'write-licences',
      configResolved(config) {
        root = config.root
      },
      configureServer({ middlewares }) {
        middlewares.use(`/${page}`, (_, response) => response.end('Only a build has this page: npm start'))
      },
      generateBundle: {
        order: 'post',
        handler(_, bundle) {
          note(bundle)
          const packages = packagesAmong(shipped).map((folder) => describePackage(root, folder))
          const data = dataAmong(shipped, root)
          const faults = [...packages.filter(({ text }) => !text).map(missingText), ...data.flatMap(unnamed)]
          if (faults.length > 0) this.error(faults.join('\n'))
          const beside = [...shipped, ...data].map(sourcesBeside).filter(existsSync)
          const source = writeLicencePage({
            packages: packages.sort((a, b) => a.name.localeCompare(b.name)),
            data: [...new Set(beside)].map(read),
            shared: filesIn(join(root, ownTexts, 'shared')).map((path) => ({
              name: basename(path, '.txt'),
              text: read(path),
            })),
          })
          this.emitFile({ type: 'asset', fileName: page, source })
        },
      },
    },
  }
}

const read = (/** @type {string} */ path) => readFileSync(path, 'utf8').trim()

function filesIn(/** @type {string} */ folder, wanted = /./) {
  const entries = existsSync(folder) ? readdirSync(folder, { withFileTypes: true }) : []
  return entries
    .filter((entry) => entry.isFile() && wanted.test(entry.name))
    .map(({ name }) => join(folder, name))
}

/** @returns {string[]} their folders */
function packagesAmong(/** @type {Set<string>} */ paths) {
  const within = /^.*[\\/]node_modules[\\/](@[^\\/]+[\\/])?[^\\/]+/
  return [...new Set([...paths].flatMap((path) => within.exec(path)?.[0] ?? []))]
}

function describePackage(/** @type {string} */ root, /** @type {string} */ folder) {
  /** @type {{ name: string, version: string, license?: string, repository?: string | { url: string } }} */
  const { name, version, license = '', repository = '' } = JSON.parse(read(join(folder, 'package.json')))
  const address = typeof repository === 'string' ? repository : repository.url
  const added = join(root, ownTexts, 'packages', `${name}.txt`)
  const texts = [...(existsSync(added) ? [added] : []), ...filesIn(folder, /^(licen[cs]e|copying|notice)/i)]
  return {
    ...{ name, version, license },
    sources: address
      .replace(/^(github:)?(?=[^:]+$)/, 'https://github.com/')
      .replace(/^(git\+)?(https|ssh|git):\/\/(git@)?/, 'https://')
      .replace(/\.git$/, ''),
    text: texts.map(read).join('\n\n'),
  }
}

/** @param {ReturnType<typeof describePackage>} description */
const missingText = ({ name, version, license }) =>
  `${name} ${version} (${license || 'no licence named'}) has no text of its licence: write it into ${ownTexts}/packages/${name}.txt`

/** @returns {string[]} files and folders that may come from elsewhere */
function dataAmong(/** @type {Set<string>} */ paths, /** @type {string} */ root) {
  const own = [...paths].filter((path) => path.startsWith(join(root, 'src') + sep))
  const given = join(root, 'public')
  return [
    ...own.filter((path) => !/\.(tsx?|m?js|css)$/.test(path)),
    ...readdirSync(given, { withFileTypes: true })
      .filter((entry) => entry.isDirectory())
      .map(({ name }) => join(given, name)),
    ...filesIn(join(root, 'samples'), /\.zip$/),
  ]
}

const sourcesBeside = (/** @type {string} */ path) => join(dirname(path), 'SOURCES.txt')

function unnamed(/** @type {string} */ path) {
  const sources = sourcesBeside(path)
  const name = basename(path).replace('_EXAMPLE.zip', '')
  return existsSync(sources) && read(sources).includes(name)
    ? []
    : `Nothing says where ${name} comes from: write “${name}: by whom, under which licence” into ${sources}`
}
