/*
 * Checks the host from outside, over real connections. Before the tests, a temporary folder is
 * filled with small, large, hidden and forbidden files and served on a free port; ask sends one
 * request there and gathers the whole answer. Tests of timeouts and pipelining start short-lived
 * hosts of their own, and those of logs and settings start child processes. Server and callers
 * otherwise share this process, which is why memory and open files can be measured here.
 */
import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { mkdir, mkdtemp, readdir, readlink, rm, writeFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, request, type Server } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { type NetworkInterfaceInfo, tmpdir } from 'node:os'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { certificateNews } from './certificateNews.mjs'
import { createHost } from './createHost.mjs'
import { home } from './home.mjs'
import { reachableNames } from './reachableNames.mjs'
import { withSamples } from './samples.mjs'
import { giveOut } from './server.mjs'

/**
 * 1500 bytes, above the 1000 from which the server packs, so that asking for gzip really yields
 * gzip.
 */
const page = '<!doctype html>'.repeat(100)
/**
 * 1,750,000 numbers of four bytes make 7,000,000 bytes. Each number occurs once, so a part cut at
 * a wrong offset can't equal the expected one.
 */
const large = Buffer.from(Uint32Array.from({ length: 1_750_000 }, (_, i) => i).buffer)
let parent: string
let server: Server

beforeAll(async () => {
  parent = await mkdtemp(join(tmpdir(), 'quorvi-host-'))
  await mkdir(join(parent, 'dist/assets'), { recursive: true })
  // Lies beside the served folder, so any address that brings it has climbed out.
  await writeFile(join(parent, 'secret.txt'), 'secret')
  await writeFile(join(parent, 'dist/.built'), '')
  await writeFile(join(parent, 'dist/index.html'), page)
  // Each digit equals its own offset, which makes the ranges below easy to read. Ten bytes are too
  // few to be packed.
  await writeFile(join(parent, 'dist/assets/data-1a2b.wasm'), '0123456789')
  await writeFile(join(parent, 'dist/large.wasm'), large)
  // A zip is never packed but streamed from disk, and this one is long enough to be still under
  // way when its reader leaves.
  await writeFile(join(parent, 'dist/big.zip'), Buffer.alloc(30_000_000))
  server = createServer(withSamples(giveOut(join(parent, 'dist'))))
  // Port 0 lets the system choose a free one; ask reads it from the server afterwards.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
})
afterAll(async () => {
  server.close()
  await rm(parent, { recursive: true })
})

/** Sends the path as it stands; fetch would tidy it up first. */
async function ask(path: string, headers = {}, method = 'GET') {
  const { port } = server.address() as AddressInfo
  // Settles as soon as the headers are there; the body is gathered afterwards.
  const answer = await new Promise<IncomingMessage>((resolve, reject) =>
    request({ port, host: '127.0.0.1', path, method, headers }, resolve).on('error', reject).end(),
  )
  const content = Buffer.concat(await answer.toArray())
  return { status: answer.statusCode, headers: answer.headers, content }
}

// No such files lie under /online/, so those rows are answered by withSamples. "//" becomes
// "//index.html", which join reduces to the start page. "/assets" is a folder and no file, "/%"
// can't be decoded, and "..%2f" is caught because the address is decoded before "/." is looked
// for.
test.each([
  ['/', 200],
  ['/assets/data-1a2b.wasm?x=1', 200],
  ['/assets', 404],
  ['/nothing.js', 404],
  ['//', 200],
  ['/online/web/datas/Tovela_EXAMPLE/download', 200],
  ['/online/web/datas/..%2fpackage/download', 404],
  ['/online/web/datas.json?keywords=Tovela', 400],
  ['/.built', 404],
  ['/../secret.txt', 404],
  ['/%2e%2e/secret.txt', 404],
  ['/assets/..%2f..%2fsecret.txt', 404],
  ['/%00', 404],
  ['/%', 404],
])('%s answers %i', async (path, status) => {
  expect((await ask(path)).status).toBe(status)
})

// Of ten bytes, "-2" means the last two: start 10 - 2 = 8, end 9. "10-" starts behind the last
// byte, 9, hence 416. A unit other than bytes is ignored and the whole file comes.
test.each([
  ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
  ['bytes=7-', 206, '789', 'bytes 7-9/10'],
  ['bytes=-2', 206, '89', 'bytes 8-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
  ['lines=1-2', 200, '0123456789', undefined],
])('a part of a big file: %s', async (range, status, content, contentRange) => {
  const answer = await ask('/assets/data-1a2b.wasm', { range })
  expect([answer.status, String(answer.content), answer.headers['content-range']]).toEqual([
    status,
    content,
    contentRange,
  ])
})

test('a page comes packed once and is not sent again while it is the same', async () => {
  const answer = await ask('/', { 'accept-encoding': 'gzip' })
  expect(String(gunzipSync(answer.content))).toBe(page)
  // The tag ends with the name of the packing, so the same accept-encoding has to be sent again
  // for it to match.
  const again = await ask('/', { 'accept-encoding': 'gzip', 'if-none-match': answer.headers.etag })
  expect([again.status, again.content.length]).toEqual([304, 0])
})

// Only parts that start at a multiple of 3,000,000 and end at the next one, or at the end of the
// file, exist: 6,000,000 to 7,000,000 is the short last one. Two parts at once, a shifted start
// and a start behind the end all bring the whole file.
test.each([
  ['from=3000000&to=6000000', 3_000_000],
  ['from=6000000&to=7000000', 1_000_000],
  ['from=0&to=6000000', 7_000_000],
  ['from=1&to=3000001', 7_000_000],
  ['from=9000000&to=7000000', 7_000_000],
])('a device gets %s of a large file packed, or else the whole', async (part, length) => {
  const { content } = await ask(`/large.wasm?${part}`, { 'accept-encoding': 'gzip' })
  // The first number in the address is where the part starts.
  const start = length < 7_000_000 ? Number(/\d+/.exec(part)) : 0
  expect(gunzipSync(content).equals(large.subarray(start, start + length))).toBe(true)
})

// None of these addresses is a valid part, so all forty mean the whole file and share one key: it
// is packed once and the result is handed to everyone.
test('forty callers for almost all of a large file take little more memory than one', async () => {
  let most = 0
  // The peak has passed by the time the answers are in, so it is sampled on the way.
  const timer = setInterval(() => {
    most = Math.max(most, process.memoryUsage().arrayBuffers)
  }, 5)
  const before = process.memoryUsage().arrayBuffers
  // Packed with br, the file has another key than the gzip that an earlier test left in memory, so
  // the work is really done here.
  const packed = { 'accept-encoding': 'br' }
  await Promise.all(Array.from({ length: 40 }, (_, i) => ask(`/large.wasm?from=${i}&to=6999999`, packed)))
  clearInterval(timer)
  expect(most - before).toBeLessThan(10 * large.length)
})

test('the policy of a page knows the map by which its scripts find each other, and no other script', async () => {
  const map = '{"imports":{}}'
  await writeFile(
    join(parent, 'dist/mapped.html'),
    `<script type="importmap">${map}</script><script>1</script>`,
  )
  const { headers } = await ask('/mapped.html')
  const digest = createHash('sha256').update(map).digest('base64')
  // The digest stands directly between its neighbours, which leaves no room for one of the second
  // script.
  expect(headers['content-security-policy']).toContain(
    `script-src 'self' 'sha256-${digest}' 'wasm-unsafe-eval';`,
  )
})

test('a question about a file brings its headers alone', async () => {
  const { status, headers, content } = await ask('/assets/data-1a2b.wasm', {}, 'HEAD')
  expect([status, headers['content-type'], headers['content-length'], content.length]).toEqual([
    200,
    'application/wasm',
    '10',
    0,
  ])
})

// Open files are read from /proc, which Linux has.
test.skipIf(process.platform !== 'linux')('a download that breaks off closes its file', async () => {
  const { port } = server.address() as AddressInfo
  await new Promise<void>((broken) =>
    request({ port, host: '127.0.0.1', path: '/big.zip' }, (answer) => answer.destroy())
      .on('close', broken)
      .end(),
  )
  const openFiles = async () => {
    // A descriptor may be closed between listing and reading it; its link then counts as empty.
    const found = (await readdir('/proc/self/fd')).map((each) => readlink(`/proc/self/fd/${each}`))
    return (await Promise.all(found.map((each) => each.catch(() => '')))).filter((path) =>
      path.endsWith('big.zip'),
    )
  }
  // The server notices the broken line a little later, hence the polling.
  await expect.poll(openFiles).toEqual([])
})

test('only silence ends an upload', async () => {
  const host = createHost(
    (call, response) => void call.on('end', () => response.end()).resume(),
    undefined,
    400,
  )
  await new Promise<void>((listening) => host.listen(0, '127.0.0.1', listening))
  const { port } = host.address() as AddressInfo
  // Writes one byte every 120 ms and never ends the call; the host knows it to be complete by its
  // ten bytes. Ten parts take 1080 ms, well over the limit of 400, but without a long gap. Three
  // parts leave the host waiting, and it hangs up.
  const send = (parts: number) =>
    new Promise((end) => {
      const call = request({ port, host: '127.0.0.1', method: 'POST', headers: { 'Content-Length': 10 } })
      call.on('response', ({ statusCode }) => end(statusCode)).on('error', () => end('ended'))
      for (let part = 0; part < parts; part++) setTimeout(() => call.write('x'), part * 120)
    })
  expect(await Promise.all([send(10), send(3)])).toEqual([200, 'ended'])
  host.close()
})

// The handler counts calls and never answers, so the count shows how many the host takes from one
// connection before closing it.
test('whoever asks a thousand times without waiting for an answer gets few', async () => {
  let answered = 0
  const host = createHost(() => void answered++)
  await new Promise<void>((listening) => host.listen(0, '127.0.0.1', listening))
  const line = connect((host.address() as AddressInfo).port, '127.0.0.1')
  // The host may cut the line while requests are still being written; without a listener that
  // error would end the test run.
  line.on('error', () => {}).write('GET / HTTP/1.1\r\nHost: x\r\n\r\n'.repeat(1000))
  await new Promise((ended) => line.on('close', ended))
  expect(answered).toBeLessThan(20)
  host.close()
})

test.each([
  ['127.0.0.1', ['localhost']],
  ['::1', ['[::1]']],
  ['gis.office', ['gis.office']],
  ['0.0.0.0', ['localhost', '192.168.1.5']],
  ['::', ['localhost', '192.168.1.5', '[fd00::5]']],
])('whoever listens on %s is reached at %j', (host, names) => {
  const at = (address: string, internal = false) => ({ address, internal }) as NetworkInterfaceInfo
  const interfaces = {
    lo: [at('127.0.0.1', true)],
    eth: ['192.168.1.5', 'fe80::5', 'fd00::5'].map((each) => at(each)),
  }
  expect(reachableNames(host, interfaces)).toEqual(names)
})

// Eleven days ahead there is nothing to say, nine days ahead there is a warning.
test.each([
  ['2027-03-12', undefined],
  ['2027-03-10', /^The certificate ends on 2027-03-10/],
  ['2027-02-28', /^The certificate ended on 2027-02-28/],
])('on the first of March, of a certificate until %s whoever runs the server hears %s', (end, news) => {
  const said = certificateNews(Date.parse(end), Date.parse('2027-03-01'))
  expect(said).toEqual(news && expect.stringMatching(news))
})

test('a log that nobody reads any more is no fault', async () => {
  const script = `
    const { outliveFaults } = await import('./host/outliveFaults.mjs')
    outliveFaults()
    process.on('uncaughtException', () => process.exit(1))
    setInterval(() => console.log('news'), 10)
    setTimeout(() => process.exit(0), 200)`
  // The relative import in the script is resolved against the working directory, so it has to be
  // the home folder.
  const host = spawn(process.execPath, ['--input-type=module', '-e', script], { cwd: home })
  // With the reading ends closed, each console.log of the child fails. It exits with 0 only if no
  // such failure surfaces as an uncaught exception within 200 ms.
  host.stdout.destroy()
  host.stderr.destroy()
  expect(await new Promise((ended) => host.on('exit', ended))).toBe(0)
})

// The dot matches no line break, so each pattern allows exactly one line: a stack trace would fail
// it. These settings are checked before anything is installed or built.
test.each([
  [{ PORT: 'http' }, /^PORT=http is no port.*\n$/],
  [{ PORT: '80800' }, /^PORT=80800 is no port.*\n$/],
  [{ ROOM: 'much' }, /^ROOM=much is no number.*\n$/],
  [{ CERT: 'missing.crt', KEY: 'missing.key' }, /^The certificate in missing.crt .*ENOENT.*\n$/],
  [{ CERT: 'package.json', KEY: 'package.json' }, /^The certificate in package.json .*\n$/],
  [{ CERT: 'quorvi.crt' }, /^A certificate needs two files.*\n$/],
  [{ SERVERS: 'gis.office' }, /^SERVERS names “gis.office”, which is no address.*\n$/],
])('a wrong setting ends the start with one line: %o', (settings, line) => {
  // Nothing but PATH is inherited, or a PORT or CERT in the tester's own shell would change the
  // outcome.
  const env = { PATH: process.env.PATH, ...settings }
  const { status, stderr } = spawnSync(process.execPath, ['host/start.mjs'], {
    cwd: home,
    env,
    encoding: 'utf8',
  })
  expect([status, stderr]).toEqual([1, expect.stringMatching(line)])
})
