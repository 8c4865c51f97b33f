/*
 * Bundles each page script with Vite into a new temporary folder and writes a small HTML file
 * beside it that loads it. Scripts and HTML both lie under script/, the path by which the host of
 * the journeys tells these pages from the application. The caller gets the folder and has to
 * remove it.
 */
import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { build } from 'vite'
import { home } from '../../host/home.mjs'
import { sceneFiles } from '../../host/sceneFiles.mjs'

/** Builds the scripts that journeys and measurements open on bare pages, all at once, into a folder of this run. */
export async function buildPages() {
  // In bench only names ending in Page count: tilesPage.ts would be built, tiles.ts would not.
  const scripts = [
    ...readdirSync(join(home, 'journeys/pages')).map((name) => join(home, 'journeys/pages', name)),
    ...readdirSync(join(home, 'bench')).map((name) => join(home, 'bench', name)),
  ].filter((path) => /(pages\/\w+|Page)\.tsx?$/.test(path))
  const input = Object.fromEntries(scripts.map((path) => [basename(path).replace(/\.tsx?$/, ''), path]))

  const folder = mkdtempSync(join(tmpdir(), 'quorvi-pages-'))
  await build({
    root: home,
    configFile: false,
    logLevel: 'error',
    plugins: [sceneFiles()],
    worker: { format: 'es' },
    build: {
      outDir: folder,
      assetsDir: 'script',
      copyPublicDir: false,
      minify: false,
      reportCompressedSize: false,
      rolldownOptions: { input, output: { entryFileNames: 'script/[name].js' } },
    },
  })
  for (const name of Object.keys(input))
    writeFileSync(
      join(folder, `script/${name}.html`),
      `<!doctype html><script type="module" src="/script/${name}.js"></script>`,
    )
  return folder
}
