/*
 * Builds a tiny application with Vite in a temporary folder and checks the licence page that comes
 * out, or that the build fails. `buildWith` lays the files of a case over a fixed set, writes them
 * below `root` and returns the page as text. The fixed set has neither a licence text nor a
 * SOURCES.txt, so a build succeeds only when the case brings them. `root` is new for each test and
 * deleted after it.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { build } from 'vite'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { licences } from './licences.mjs'

let root = ''
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'quorvi-licences-'))
})
afterEach(() => rmSync(root, { recursive: true }))

/** The licences' page of a small application whose worker uses a package and a model. */
async function buildWith(files: Record<string, string>): Promise<string> {
  const application = {
    'src/main.js': "new Worker(new URL('./own.worker.js', import.meta.url), { type: 'module' })",
    'src/own.worker.js':
      "import { name } from 'trees'; import model from './models/leaf.tflite?url'; import kinds from './models/kinds.json'; name(model, kinds)",
    'src/models/leaf.tflite': 'leaves',
    'src/models/kinds.json': '["maple"]',
    'node_modules/trees/package.json':
      '{ "name": "trees", "version": "1.2.3", "license": "MIT", "main": "index.js" }',
    'node_modules/trees/index.js': "export const name = () => console.log('oak')",
    'public/world/land.bin': '',
  }
  for (const [path, content] of Object.entries({ ...application, ...files })) {
    mkdirSync(dirname(join(root, path)), { recursive: true })
    writeFileSync(join(root, path), content)
  }
  // Both plugins must come from one call, since they share the set of shipped paths: the worker's
  // build notes trees and the models, which the main script doesn't import, and the main build
  // then writes the page.
  const { writeLicences, noteLicences } = licences()
  const built = await build({
    ...{ root, configFile: false, logLevel: 'silent', plugins: [writeLicences] },
    worker: { format: 'es', plugins: () => [noteLicences] },
    build: { write: false, assetsInlineLimit: 0, rolldownOptions: { input: join(root, 'src/main.js') } },
  })
  const { output } = built as { output: { fileName: string; source?: unknown }[] }
  return String(output.find(({ fileName }) => fileName === 'Licences.html')?.source)
}

const text = { 'node_modules/trees/LICENSE': 'Copyright <Ann>' }
const data = {
  'src/models/SOURCES.txt': 'leaf.tflite, kinds.json: by Ben',
  'public/SOURCES.txt': 'world: by Cem',
}

test.each([
  ['its own', text],
  ['one written down here', { 'host/licences/packages/trees.txt': 'Copyright <Ann>' }],
])('a package ships with its text: %s', async (_, files) => {
  const page = await buildWith({ ...data, ...files })
  for (const part of ['trees', '1.2.3', 'Copyright &lt;Ann&gt;', 'by Ben', 'by Cem'])
    expect(page).toContain(part)
})

// The later spread wins, so a case can take a name away again: with only "leaf.tflite: by Ben"
// left, kinds.json has no source. `world` needs one though nothing imports it, because folders in
// public count as data.
test.each([
  ['a package without a licence', data, 'trees 1.2.3 (MIT) has no text of its licence'],
  [
    'a model from nowhere',
    { ...text, 'public/SOURCES.txt': 'world: by Cem' },
    'where leaf.tflite comes from',
  ],
  [
    'a table from nowhere',
    { ...text, ...data, 'src/models/SOURCES.txt': 'leaf.tflite: by Ben' },
    'where kinds.json comes from',
  ],
  ['data from nowhere', { ...text, ...data, 'public/SOURCES.txt': 'icons: own' }, 'where world comes from'],
])('%s breaks the build', async (_, files, fault) => {
  await expect(buildWith(files)).rejects.toThrow(fault)
})
