import { createReadStream, existsSync, readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

/** Where the packaged files lie, and those that a scene really asks for: 4 MB of 9. */
const folders = [
  { from: 'Build/Workers', to: 'Workers', wanted: /\.js$/ },
  {
    from: 'Source/Assets',
    to: 'Assets',
    wanted:
      /^(approximateTerrainHeights\.json|IAU2006_XYS\/IAU2006_XYS_18\.json|Textures\/NaturalEarthII\/.*)$/,
  },
  { from: 'Source/ThirdParty', to: 'ThirdParty', wanted: /^draco_decoder\.wasm$/ },
]

/**
 * Gives the globe's workers and pictures out under /cesium/, as they are: they find each other by name.
 * @returns {import('vite').Plugin}
 */
export function sceneFiles() {
  const home = fileURLToPath(new URL('../node_modules/@cesium/engine/', import.meta.url))
  return {
    name: 'scene-files',
    config: () => ({ define: { CESIUM_BASE_URL: JSON.stringify('/cesium/') } }),
    generateBundle() {
      for (const { from, to, wanted } of folders)
        for (const name of readdirSync(home + from, { recursive: true, encoding: 'utf8' }))
          if (wanted.test(name) && /\.\w+$/.test(name))
            this.emitFile({
              type: 'asset',
              fileName: `cesium/${to}/${name}`,
              source: readFileSync(`${home}${from}/${name}`),
            })
    },
    configureServer({ middlewares }) {
      middlewares.use('/cesium/', (request, response, next) => {
        const [, to, name = ''] = /^\/(\w+)\/([^?]+)/.exec(request.url ?? '') ?? []
        const from = folders.find((folder) => folder.to === to)?.from
        const file = `${home}${from}/${name}`
        if (!from || name.includes('..') || !existsSync(file)) return next()
        if (file.endsWith('.js')) response.setHeader('Content-Type', 'text/javascript')
        createReadStream(file).pipe(response)
      })
    },
  }
}
