import { spawnSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { expect, test } from 'vitest'

test('only a build that knows the key is packed', () => {
  const cwd = mkdtempSync(join(tmpdir(), 'quorvi-pack-'))
  const pack = () =>
    spawnSync(process.execPath, [resolve('host/packScripts.mjs'), 'key.pem', 'Forest', '5'], {
      ...{ cwd, encoding: 'utf8' as const },
      env: { ...process.env, QUORVI_DIST: cwd },
    })
  const packed = () => readdirSync(cwd).filter((name) => name.endsWith('.zip'))
  mkdirSync(join(cwd, 'assets'))
  writeFileSync(join(cwd, 'index.html'), '')
  const [, key = ''] = /QUORVI_PACKAGE_KEY=(\S+)/.exec(pack().stderr) ?? []
  expect(packed()).toEqual([])
  writeFileSync(join(cwd, 'index.html'), `<meta name="package-key" content="${key}">`)
  expect(pack().status).toBe(0)
  expect(packed()).toHaveLength(2)
  rmSync(cwd, { recursive: true })
})
