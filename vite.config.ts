import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'
import { builtFolder } from './host/home.mjs'
import { licences } from './host/licences.mjs'
import { packageKey } from './host/packageKey.mjs'
import { sceneFiles } from './host/sceneFiles.mjs'

const source = fileURLToPath(new URL('./src', import.meta.url))

/** Libraries keep what only browsers need in ".web" files beside the others. */
const extensions = '.web.tsx .web.ts .web.jsx .web.js .tsx .ts .jsx .mjs .js .json'.split(' ')

const { writeLicences, noteLicences } = licences()

export default defineConfig(({ mode }) => ({
  plugins: [react(), sceneFiles(), shareGeos(), namePackageKey(), writeLicences, listFilesForServiceWorker()],
  resolve: {
    alias: { '@': source },
    extensions,
  },
  define: {
    __DEV__: JSON.stringify(mode !== 'production'),
    global: 'globalThis',
  },
  worker: { format: 'es', plugins: () => [keepWorkersApart(), shareGeos(), noteLicences] },
  optimizeDeps: {
    exclude: ['@sqlite.org/sqlite-wasm', 'geos-wasm'],
    rolldownOptions: { resolve: { extensions } },
  },
  build: {
    outDir: builtFolder,
    emptyOutDir: true,
    target: 'es2023',
    // Scripts name each other by a map in the page, so one that has changed doesn't change all that use it.
    chunkImportMap: true,
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input: { index: 'index.html', serviceWorker: 'src/serviceWorker.ts' },
      // A library asks whether the toolkit has a certain part, and manages without it. The type check finds our own.
      checks: { importIsUndefined: false },
      output: {
        // One file for all that the first page needs: at every start, each further one costs a few milliseconds.
        codeSplitting: { groups: [{ name: 'start', tags: ['$initial'], test: /^(?!.*serviceWorker)/ }] },
        // A service worker rules the folder that it lies in, and browsers look for its next version by its name.
        // The service worker tells by its name what only scenes or the camera's picture need.
        chunkFileNames: ({ moduleIds }) => `assets/${areaOf(moduleIds)}[name]-[hash].js`,
        entryFileNames: ({ name }) => (name === 'serviceWorker' ? '[name].js' : 'assets/[name]-[hash].js'),
      },
    },
  },
}))

const areas = [
  ['globe-', /@cesium|\/engine\/scene\//],
  ['lens-', /\/node_modules\/three\/|\/engine\/(ar|sight)\//],
] as const

function areaOf(modules: readonly string[]): string {
  return areas.find(([, own]) => modules.some((id) => own.test(id)))?.[0] ?? ''
}

/**
 * Safari runs the script of a worker once more when one that it fetches later imports something from it, and then each call is
 * served twice. So what they share gets a script of its own.
 */
function keepWorkersApart(): Plugin {
  return {
    name: 'keep-workers-apart',
    options: (options) => ({ ...options, preserveEntrySignatures: 'strict' }),
    generateBundle(_, bundle) {
      const scripts = Object.values(bundle).filter((file) => file.type === 'chunk')
      const own = scripts.find(({ isEntry }) => isEntry)!.fileName
      const other = scripts.find(({ imports }) => imports.includes(own))
      if (other) this.error(`${other.fileName} imports the script of a worker`)
    },
  }
}

/** The page and its workers are bundled apart, and each would bring its own copy of these 2.5 MB. */
function shareGeos(): Plugin {
  const originalFileName = fileURLToPath(import.meta.resolve('geos-wasm'))
  const source = readFileSync(originalFileName)
  const fileName = `assets/geos-${createHash('sha256').update(source).digest('hex').slice(0, 8)}.js`
  return {
    name: 'share-geos',
    apply: 'build',
    enforce: 'pre',
    resolveId: (name) => (name === 'geos-wasm' ? { id: `/${fileName}`, external: 'absolute' } : undefined),
    generateBundle() {
      this.emitFile({ type: 'asset', fileName, originalFileName, source })
    },
  }
}

/** Whose newer scripts devices may load. Without a key there are none. */
function namePackageKey(): Plugin {
  const content = packageKey()
  return {
    name: 'name-package-key',
    transformIndexHtml: () =>
      content ? [{ tag: 'meta', attrs: { name: 'package-key', content }, injectTo: 'head' }] : [],
  }
}

/** Below so many bytes, a slow network takes longer to ask for a file than to bring it. */
const smallFile = 20_000

/**
 * Tells the service worker, once everything is written, which files make up the application. The small ones also lie one
 * behind the other in "small.bin", for devices that have none of them yet.
 */
function listFilesForServiceWorker(): Plugin {
  let folder = builtFolder
  return {
    name: 'list-files-for-service-worker',
    apply: 'build',
    configResolved({ root, build }) {
      folder = resolve(root, build.outDir)
    },
    writeBundle() {
      const script = join(folder, 'serviceWorker.js')
      // The page holds the map of its scripts itself.
      rmSync(join(folder, 'importmap.json'))
      const files = readdirSync(folder, { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile() && !entry.name.startsWith('.'))
        .map((entry) => join(entry.parentPath, entry.name))
        .filter((file) => file !== script)
        .sort()
        .map((file) => {
          const content = readFileSync(file)
          const address = encodeURI(file.slice(folder.length).replaceAll(sep, '/'))
          const isPacked = content.length < smallFile && /^(?!\/cesium\/).*\.(js|css|png)$/.test(address)
          return { address, content, isPacked }
        })
      const packed = Buffer.concat(files.filter(({ isPacked }) => isPacked).map(({ content }) => content))
      writeFileSync(join(folder, 'small.bin'), packed)
      const list = files.map(({ address, content, isPacked }) => [
        address,
        [digestOf(content), content.length, ...(isPacked ? [1] : [])],
      ])
      writeFileSync(
        script,
        `const applicationFiles = ${JSON.stringify(Object.fromEntries(list))}
const packedDigest = "${digestOf(packed)}"
${readFileSync(script, 'utf8')}`,
      )
    },
  }
}

const digestOf = (content: Buffer) => `sha256-${createHash('sha256').update(content).digest('base64')}`
