import { execFileSync } from 'node:child_process'
import { appendFile, mkdtemp, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openRecords } from './records.mjs'

/** Writes while the disk has no room for the second record, then changes the first, and writes once more when there is room. */
const onFullDisk = `
  import { execFileSync } from 'node:child_process'
  import { openRecords } from './service/records.mjs'
  const records = await openRecords(process.argv[1])
  const put = (id, size) => records.put({ id, text: 'x'.repeat(size) }).then(() => 'kept', () => 'failed')
  const ends = [await put('a', 1)]
  const second = put('b', 5000)
  await new Promise(setImmediate)
  ends.push(...(await Promise.all([put('a', 2), second])), records.get('a').text, records.all().length)
  execFileSync('prlimit', ['--pid', String(process.pid), '--fsize=unlimited'])
  console.log([...ends, await put('c', 1)].join())
`

test.skipIf(process.platform !== 'linux')(
  'neither a crash nor a full disk spoils what was kept, and what was told as failed isn’t there',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'quorvi-records-'))
    const path = join(folder, 'records')
    const limited = 'ulimit -S -f 1; exec node --input-type=module -e "$0" "$1"'
    expect(execFileSync('bash', ['-c', limited, onFullDisk, path], { encoding: 'utf8' })).toBe(
      'kept,failed,failed,x,1,kept\n',
    )
    await appendFile(path, '{"id":"a","gone":tr')
    for (const _start of [1, 2]) {
      const records = await openRecords<{ id: string }>(path)
      expect(records.all().map(({ id }) => id)).toEqual(['a', 'c'])
      await records.close()
    }
    await rm(folder, { recursive: true })
  },
)

test.skipIf(process.platform !== 'linux')('a service starts while its disk is full', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvi-records-'))
  const path = join(folder, 'records')
  const line = (id: string) => `${JSON.stringify({ id, record: { id, text: 'x'.repeat(2000) } })}\n`
  await writeFile(path, `${line('a')}${line('b')}${line('a')}{"id":"c","rec`)
  const limited = 'ulimit -S -f 1; exec node --input-type=module -e "$0" "$1"'
  const start = `
    import { openRecords } from './service/records.mjs'
    const records = await openRecords(process.argv[1])
    console.log(records.all().map(({ id }) => id).join())
  `
  expect(execFileSync('bash', ['-c', limited, start, path], { encoding: 'utf8' })).toBe('a,b\n')
  await rm(folder, { recursive: true })
})

test('a record that changes again and again doesn’t fill the disk', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvi-records-'))
  const path = join(folder, 'records')
  const records = await openRecords<{ id: string; text: string }>(path)
  for (let time = 0; time < 30; time++) await records.put({ id: 'a', text: String(time).padEnd(1_000_000) })
  await records.put({ id: 'b', text: 'last' })
  expect((await stat(path)).size).toBeLessThan(20_000_000)
  await records.close()
  const again = await openRecords<{ id: string; text: string }>(path)
  expect(again.all().map(({ text }) => text.trim())).toEqual(['29', 'last'])
  await again.close()
  await rm(folder, { recursive: true })
})

test.each(['{"id":"b","rec', 'null', '{"id":"b"}'])(
  'a damaged line is told by its file and number: %s',
  async (line) => {
    const folder = await mkdtemp(join(tmpdir(), 'quorvi-records-'))
    const path = join(folder, 'accounts')
    const text = `{"id":"a","record":{"id":"a"}}\n${line}\n{"id":"c","record":{"id":"c"}}\n`
    await writeFile(path, text)
    await expect(openRecords(path)).rejects.toThrow(`${path}, line 2 is damaged`)
    await rm(folder, { recursive: true })
  },
)
