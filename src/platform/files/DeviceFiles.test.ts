/*
 * Runs DeviceFiles on stores in memory: whole trees, archives good and bad, full devices, moves
 * that were cut off, and files that somebody holds open. Bad archives are mostly real ones with a
 * few bytes overwritten afterwards. Failures come from a store whose single methods are replaced.
 * The store outlives the DeviceFiles on it, so a second instance on the same store plays the next
 * start of the application.
 */
import { TextReader, Uint8ArrayWriter, ZipWriter, type ZipWriterConstructorOptions } from '@zip.js/zip.js'
import { expect, test, vi } from 'vitest'
import { DeviceFiles } from './DeviceFiles'
import { FileError } from './FileError'
import type { FileStore } from './FileStore'
import { memoryStore } from './memoryStore'
import { isInside } from './path'

const text = (content: string) => new TextEncoder().encode(content)

test('a tree is copied, moved, zipped and unzipped with all it holds', async () => {
  const files = new DeviceFiles(memoryStore())
  await files.write('/Quorvi/User/安娜/Data/Map/Hafen.xml', '<map/>')
  await files.write('/Quorvi/User/安娜/Data/photo.jpg', text('x'.repeat(200_000)))
  await files.createFolder('/Quorvi/User/安娜/Empty/')
  // Paths are cut down to what follows the folder, so that trees at different places can be
  // compared.
  const tree = async (folder: string) =>
    (await files.listDeep(folder)).map(({ path, size }) => [path.slice(folder.length), size])
  const before = await tree('/Quorvi/User/安娜')
  // Folders count as well: Data, Data/Map, Hafen.xml, photo.jpg and Empty make five.
  expect(before).toHaveLength(5)

  await files.copy('/Quorvi/User/安娜', '/Quorvi/Copy')
  expect(await tree('/Quorvi/Copy')).toEqual(before)
  await files.zip(['/Quorvi/Copy', '/Quorvi/User/安娜/Data/photo.jpg'], '/Quorvi/all.zip')
  await files.move('/Quorvi/Copy', '/Quorvi/Moved')
  expect(await files.exists('/Quorvi/Copy')).toBe(false)
  expect(await tree('/Quorvi/Moved')).toEqual(before)
  await files.unzip('/Quorvi/all.zip', '/Quorvi/Import')
  expect(await tree('/Quorvi/Import/Copy')).toEqual(before)
  expect(await files.readText('/Quorvi/Import/Copy/Data/Map/Hafen.xml')).toBe('<map/>')
  // Nothing else may show at the root, such as the working folder /.unfinished that later tests
  // look into.
  expect((await files.list('/')).map(({ name }) => name)).toEqual(['Quorvi'])
})

test('in an archive only what gets smaller is packed, and all of it comes back', async () => {
  const files = new DeviceFiles(memoryStore())
  const size = 2 ** 20
  // A fixed seed gives the same noise in every run, and noise doesn't get smaller when packed. The
  // product stays below about 1.04e14, so a double holds it exactly.
  let seed = 1
  const photo = Uint8Array.from({ length: size }, () => {
    seed = (seed * 48271) % 2147483647
    // The array keeps only the lowest eight bits of this.
    return seed >> 8
  })
  await files.write('/in/photo.jpg', photo)
  await files.write('/in/plan.txt', new Uint8Array(size))
  await files.zip(['/in'], '/all.zip')
  const packed = Buffer.from(await files.read('/all.zip'))
  // The photo's first 1000 bytes appear unchanged, so it was stored as it is.
  expect(packed.includes(Buffer.from(photo.subarray(0, 1000)))).toBe(true)
  // Both files together hold twice the size. The photo takes one half unpacked, so the zeros of
  // the plan must shrink to almost nothing.
  expect(packed.length).toBeLessThan(1.1 * size)
  await files.unzip('/all.zip', '/out')
  expect(Buffer.compare(await files.read('/out/in/photo.jpg'), photo)).toBe(0)
})

async function archive(entries: Record<string, string>, options: ZipWriterConstructorOptions = {}) {
  const writer = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false, ...options })
  for (const [name, content] of Object.entries(entries)) await writer.add(name, new TextReader(content))
  return writer.close()
}

/** Where the directory of an archive describes its only file. */
function entryOf(view: DataView): number {
  // Without a comment, the end record of an archive takes its last 22 bytes. From there the search
  // steps back to the signature of a directory entry. It meets the last entry first, so callers
  // pass archives with one file; with none, the offset would fall below zero and getUint32 would
  // throw.
  let entry = view.byteLength - 22
  while (view.getUint32(entry, true) !== 0x02014b50) entry--
  return entry
}

function claimSize(bytes: Uint8Array, size: number): Uint8Array {
  // The view covers the whole buffer, so the array has to begin where its buffer does.
  const view = new DataView(bytes.buffer)
  // At 24 bytes into a directory entry stands the unpacked size. Only this claim changes; the
  // packed content stays as it was.
  view.setUint32(entryOf(view) + 24, size, true)
  return bytes
}

function claimPacking(bytes: Uint8Array, packing: number): Uint8Array {
  const view = new DataView(bytes.buffer)
  // At 10 bytes into the entry stands the packing method, two bytes long.
  view.setUint16(entryOf(view) + 10, packing, true)
  return bytes
}

function spoil(bytes: Uint8Array, text: string): Uint8Array {
  // Puts a zero over the first byte of the text in a copy of the archive. The text must stand
  // there unpacked, hence level 0 in the case below: a text that isn't found gives -1, which would
  // change the last byte instead.
  return bytes.with(Buffer.from(bytes).indexOf(text), 0)
}

// In the first case a harmless entry comes before the one that climbs out, so unpacking until
// something goes wrong would already overwrite good.txt. The mode 0o120777 marks a symbolic link.
// Cutting 40 bytes takes the end record of 22 bytes and a piece of the directory.
test.each([
  ['climbs out', 'unsafe-archive', () => archive({ 'good.txt': 'good', '../../evil.txt': 'evil' })],
  ['climbs out with backslashes', 'unsafe-archive', () => archive({ 'a\\..\\..\\evil.txt': 'evil' })],
  ['has an absolute name', 'unsafe-archive', () => archive({ '/evil.txt': 'evil' })],
  ['holds a link', 'unsafe-archive', () => archive({ link: '/Quorvi/User' }, { unixMode: 0o120777 })],
  ['would fill the device', 'too-large', async () => claimSize(await archive({ a: 'bomb' }), 3e9)],
  ['needs more than is free', 'no-room', async () => claimSize(await archive({ a: 'big' }), 2e6)],
  ['unpacks to more than it says', 'damaged', async () => claimSize(await archive({ a: 'longer' }), 2)],
  ['needs a password', 'locked-archive', () => archive({ a: 'secret' }, { password: 'x' })],
  ['is packed in another way', 'unknown-archive', async () => claimPacking(await archive({ a: 'x' }), 14)],
  ['is of another kind', 'unknown-archive', async () => new TextEncoder().encode('Rar!\x1a\x07')],
  ['is cut short', 'damaged', async () => (await archive({ 'a.txt': 'x'.repeat(999) })).slice(0, -40)],
  ['has a wrong byte', 'damaged', async () => spoil(await archive({ a: 'hello' }, { level: 0 }), 'hello')],
])('an archive that %s is refused and leaves nothing', async (_, code, pack) => {
  // With room for 1,000,000 bytes, a claim of 2e6 gives no-room, while 3e9, which wouldn't fit
  // either, has to give too-large.
  const files = new DeviceFiles(memoryStore(1_000_000))
  await files.write('/in.zip', await pack())
  await files.write('/Quorvi/Import/good.txt', 'mine')
  await expect(files.unzip('/in.zip', '/Quorvi/Import')).rejects.toMatchObject({ code })
  expect((await files.listDeep('/')).map(({ path }) => path)).toEqual([
    '/Quorvi',
    '/Quorvi/Import',
    '/Quorvi/Import/good.txt',
    '/in.zip',
  ])
  expect(await files.readText('/Quorvi/Import/good.txt')).toBe('mine')
})

test('names in an archive are read in UTF-8 and in the older Chinese encoding, and shadows of files stay out', async () => {
  const files = new DeviceFiles(memoryStore())
  // These bytes replace the name "a" when the archive is written, and the option beside them keeps
  // it from being marked as UTF-8. The reader has to find the encoding by itself.
  const gbk = new Uint8Array([0xb5, 0xd8, 0xcd, 0xbc, 0x2e, 0x78, 0x6d, 0x6c])
  await files.write(
    '/gbk.zip',
    await archive({ a: '' }, { encodeText: () => gbk, useUnicodeFileNames: false }),
  )
  await files.write('/utf8.zip', await archive({ 'Übersicht.xml': '', '__MACOSX/._Übersicht.xml': '' }))
  await files.unzip('/gbk.zip', '/out')
  await files.unzip('/utf8.zip', '/out')
  // Three entries went in through the two archives; the one under __MACOSX must not come out.
  expect((await files.list('/out')).map(({ name }) => name)).toEqual(['Übersicht.xml', '地图.xml'])
})

/** As browsers do it: a file that found no room can't be closed properly either. */
function fullStore(room: number): FileStore {
  const store = memoryStore(room)
  const write: FileStore['write'] = async (path, at) => {
    const writer = await store.write(path, at)
    let isFull = false
    return {
      write: (bytes) =>
        writer.write(bytes).catch((error) => {
          isFull = true
          throw error
        }),
      close: async () => {
        // This second error follows the first. Whoever writes has to pass on the no-room of the
        // write, not the busy of the close.
        if (isFull) throw new FileError('busy', 'The file is in a wrong state')
      },
    }
  }
  return { ...store, write }
}

test.each<[string, (files: DeviceFiles) => Promise<unknown>]>([
  ['written', (files) => files.write('/map.xml', 'x'.repeat(2000))],
  ['copied', (files) => files.copy('/photo.jpg', '/map.xml', true)],
  ['packed', (files) => files.zip(['/photo.jpg'], '/map.xml')],
  ['lent while it is open', (files) => files.lend('/photo.jpg')],
])('what finds no room while it is %s says so and goes, and the old file stands', async (_, act) => {
  const store = fullStore(1000)
  const files = new DeviceFiles(store)
  await files.write('/map.xml', 'old')
  // Random bytes don't shrink, so the packed photo needs its 600 bytes again. Beside the 603
  // already used, only 397 of 1000 are free, and each of the four acts fails.
  await files.write('/photo.jpg', crypto.getRandomValues(new Uint8Array(600)))
  // Every file counts as held open here, which the case of lending needs.
  files.guard(async () => ({ wasOpen: true, release() {} }))
  await expect(act(files)).rejects.toMatchObject({ code: 'no-room' })
  expect(await files.readText('/map.xml')).toBe('old')
  expect(await store.names('/.unfinished')).toEqual([])
  // Fits only if the failed attempt has given its room back: 603 and 300 make 903.
  await files.write('/map.xml', 'x'.repeat(300))
})

test('a device that is full at the start gives out and removes what it holds', async () => {
  const store = memoryStore()
  await new DeviceFiles(store).write('/map.xml', '<map/>')
  const createFolder = async (path: string) => {
    // Folders that exist pass and new ones fail, so reading and removing mustn't depend on making
    // one.
    if (!(await store.status(path))) throw new FileError('no-room', 'The device is full')
  }
  const files = new DeviceFiles({ ...store, createFolder })
  expect(await files.readText('/map.xml')).toBe('<map/>')
  await files.remove('/map.xml')
  expect(await files.exists('/map.xml')).toBe(false)
})

test.each([
  [
    'a folder in it',
    (store: FileStore): Partial<FileStore> => ({
      createFolder: async (path) => {
        // Only the nested folder fails, so whatever the move made before it has to be gone again.
        if (path === '/to/deep') throw new FileError('no-room', 'The device is full')
        return store.createFolder(path)
      },
    }),
  ],
  [
    'the note of it',
    (store: FileStore): Partial<FileStore> => ({
      write: async (path, at) => {
        const writer = await store.write(path, at)
        if (!path.endsWith('.move')) return writer
        // The content can be written, but closing fails, so the note is never finished.
        const close = () => Promise.reject(new FileError('no-room', 'The device is full'))
        return { ...writer, close }
      },
    }),
  ],
])(
  'a move for which a full device has no room, not even for %s, changes nothing now or later',
  async (_, full) => {
    const store = memoryStore()
    // The sources are written through the plain store; only the move meets the full one.
    for (const name of ['a', 'deep/b']) await new DeviceFiles(store).write(`/from/${name}`, name)
    const files = new DeviceFiles({ ...store, ...full(store) })
    await expect(files.move('/from', '/to')).rejects.toMatchObject({ code: 'no-room' })
    // A new instance must find nothing to carry on with, or the move would happen after all.
    const next = await new DeviceFiles(store).listDeep('/')
    expect(next.map(({ path }) => path)).toEqual(['/from', '/from/a', '/from/deep', '/from/deep/b'])
  },
)

test('a folder whose move was cut off is complete after the next start', async () => {
  const store = memoryStore()
  const before = new DeviceFiles(store)
  for (const name of ['a', 'b', 'c', 'd']) await before.write(`/from/deep/${name}`, name)
  // Begun and never ended, so the next start has this to clear away, too; /half must not appear.
  await before.beginWrite('/half')
  let moved = 0
  const dying: FileStore = {
    ...store,
    // Two files are moved; the third call never settles, as when the application dies in the
    // middle of a move.
    moveFile: async (from, to) => (++moved > 2 ? new Promise(() => {}) : store.moveFile(from, to)),
  }
  // Not awaited, since it hangs at the third file.
  void new DeviceFiles(dying).move('/from', '/to')
  await vi.waitFor(() => expect(moved).toBe(3))

  const after = new DeviceFiles(store)
  // The new instance has to finish the move before it answers, or c and d would be missing.
  expect((await after.list('/to/deep')).map(({ name }) => name)).toEqual(['a', 'b', 'c', 'd'])
  expect((await after.list('/')).map(({ name }) => name)).toEqual(['to'])
  expect(await store.names('/.unfinished')).toEqual([])
})

test('a start clears up as far as no other worker is still at it', async () => {
  const store = memoryStore()
  for (const name of ['half', 'held']) await store.createFolder(`/.unfinished/${name}`)
  const remove: FileStore['remove'] = async (path) => {
    // One leftover can't be removed. That must neither fail the start nor keep the other from
    // going.
    if (path.endsWith('held')) throw new FileError('busy', 'A worker has it open')
    await store.remove(path)
  }
  expect(await new DeviceFiles({ ...store, remove }).exists('/')).toBe(true)
  expect(await store.names('/.unfinished')).toEqual(['held'])
})

test('whoever holds a data file open lets go of it while it is copied, moved or replaced', async () => {
  const files = new DeviceFiles(memoryStore())
  await files.write('/data/roads.pqb', 'roads')
  const seen: string[] = []
  files.guard(async (path) => {
    // The path asked about may be a folder above the file: copying /data asks for /data. Paths
    // that don't hold the file get no answer.
    if (!isInside('/data/roads.pqb', path)) return undefined
    seen.push(`close for ${path}`)
    return { wasOpen: true, release: () => void seen.push('open') }
  })
  await files.copy('/data', '/copy')
  await files.write('/data/roads.pqb', 'new roads')
  const { content, loan } = await files.lend('/data/roads.pqb')
  await files.append('/data/roads.pqb', ', longer')
  // The loan keeps the content of the moment it was lent; what is appended later goes to the file
  // alone.
  expect(await content.text()).toBe('new roads')
  await files.giveBack(loan)
  // Copy, write, lend and append touch the file after the guard is set, yet only three pairs are
  // expected. Each must open again before the next closes, so that no release is left out or late.
  expect(seen).toEqual(
    ['/data', '/data/roads.pqb', '/data/roads.pqb'].flatMap((path) => [`close for ${path}`, 'open']),
  )
})
