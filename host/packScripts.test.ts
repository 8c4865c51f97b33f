/*
 * Runs the packing script and `packageKey` as processes of their own, the way a person or a build
 * would. `run` makes one temporary folder the working folder, the build folder and the parent of
 * the configuration, so keys and archives land there. In the first test the order of steps
 * matters: each brings that folder one state further.
 */
import { spawnSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

let cwd = ''
beforeEach(() => {
  cwd = mkdtempSync(join(tmpdir(), 'quorvi-pack-'))
})
afterEach(() => rmSync(cwd, { recursive: true }))

/**
 * The environment is replaced, not extended, so a QUORVI_PACKAGE_KEY of whoever runs the tests
 * doesn't reach the script.
 */
const run = (words: string[], settings: Record<string, string> = {}) =>
  spawnSync(process.execPath, words, {
    ...{ cwd, encoding: 'utf8' as const },
    env: { PATH: process.env.PATH, QUORVI_DIST: cwd, XDG_CONFIG_HOME: join(cwd, 'config'), ...settings },
  })
const script = (name: string) => resolve('host', name)
/** What a build puts into its page. */
const buildKey = (settings?: Record<string, string>) => {
  // A fresh process is needed because the place of the key file is worked out once, when the
  // module loads.
  const ask = `import { packageKey } from ${JSON.stringify(script('packageKey.mjs'))}; console.log(packageKey())`
  return run(['--input-type=module', '-e', ask], settings).stdout.trim()
}

test.each([
  ['the key of this machine', []],
  ['a key in a file', ['key.pem']],
])('only a build that knows %s is packed', (_, file) => {
  const pack = (name = 'Forest') => run([script('packScripts.mjs'), ...file, name, '5'])
  const packed = () => readdirSync(cwd).filter((name) => name.endsWith('.zip'))
  expect(pack().stderr).toContain('no build yet')
  mkdirSync(join(cwd, 'assets'))
  // The page exists but lacks the key. The script makes the key before it looks at the build, so
  // its refusal can already name it.
  writeFileSync(join(cwd, 'index.html'), '')
  const [, key = ''] = /QUORVI_PACKAGE_KEY=(\S+)/.exec(pack().stderr) ?? []
  expect(packed()).toEqual([])
  expect(buildKey() === key).toBe(file.length === 0)
  writeFileSync(join(cwd, 'index.html'), `<meta name="package-key" content="${key}">`)
  expect(pack().status).toBe(0)
  // No server would offer these.
  expect(pack('Old forest').status).toBe(1)
  expect(packed()).toHaveLength(2)
  // This sets the page's time to 1970, before that of package.json; age is checked before the key.
  utimesSync(join(cwd, 'index.html'), 0, 0)
  expect(pack().stderr).toContain('older than package.json')
})

test('builds keep the first key, which is for its owner alone; they take another by name, and none without a place for it', () => {
  const key = buildKey()
  expect(key).toMatch(/^MFk\S{100,}$/)
  expect(buildKey()).toBe(key)
  expect(statSync(join(cwd, 'config/quorvi/packages.pem')).mode & 0o777).toBe(0o600)
  expect(readdirSync(join(cwd, 'config/quorvi'))).toEqual(['packages.pem'])
  expect(buildKey({ QUORVI_PACKAGE_KEY: 'ours' })).toBe('ours')
  // A plain file stands where the configuration folder should be, so no key can be read or made
  // there, and `packageKey` catches the error.
  writeFileSync(join(cwd, 'file'), '')
  expect(buildKey({ XDG_CONFIG_HOME: join(cwd, 'file') })).toBe('')
})
