/*
 * Sends a file to the team's server and fetches it again, then lets two downloads fail over the
 * file already there. The failures come from a small server of the test's own, which promises more
 * bytes than it sends. It stays open until the page has answered, and is closed before the results
 * are compared.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { openScript } from './fixtures/openScript'
import { expect, register, test } from './fixtures/team'
import type { Device } from './pages/device'
import type { Online } from './pages/transfers'

declare const device: Device
declare const online: Online

test('a file goes to the team and comes back whole; one that breaks off or is stopped leaves the old one', async ({
  context,
}) => {
  const { name, password } = await register('Sender')
  const page = await openScript(context, 'transfers.ts', process.env.QUORVI_TEAM)
  const isWhole = await page.evaluate(
    async ([name, password]) => {
      await device.start()
      await online.login(name, password)
      // Stored in a byte array, the growing numbers wrap at 256 without a short repeat, so parts
      // that were lost or swapped would show.
      const sent = new Uint8Array(3_000_000).map((_, i) => i ** 1.5)
      await device.files.write('/sent.zip', sent)
      await online.uploadFile('/sent.zip', 'sent.zip')
      await online.downloadFileWithCallBack('/back.zip', 'sent.zip', {})
      const back = await device.files.read('/back.zip')
      return back.length === sent.length && back.every((byte, i) => byte === sent[i])
    },
    [name, password] as const,
  )
  expect(isWhole).toBe(true)

  const server = createServer(({ socket, url }, response) => {
    // Promises 3,000,000 bytes and sends a third. For /broken the connection then ends; any other
    // path leaves the reader waiting, so only a stop can end it.
    response.writeHead(200, { 'Content-Length': 3_000_000, 'Access-Control-Allow-Origin': '*' })
    response.write(Buffer.alloc(1_000_000), () => url === '/broken' && socket.end())
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const left = await page.evaluate(async (address) => {
    // Turns a failed download into its code, so both endings can be compared as plain values
    // outside the page.
    const fetchIt = (path: string, onProgress: () => void, signal?: AbortSignal) =>
      online.downloadTo('/back.zip', address + path, onProgress, { signal }).catch((error) => error.code)
    const stop = new AbortController()
    // The second download is stopped from its first report of progress, when it is surely under
    // way.
    const ends = [await fetchIt('/broken', () => {}), await fetchIt('/slow', () => stop.abort(), stop.signal)]
    const { size } = (await device.files.entry('/back.zip'))!
    return [...ends, size, (await device.files.list('/.unfinished')).length]
  }, address)
  // The stopped download may still hold a connection, and close alone would wait for it.
  server.closeAllConnections()
  server.close()
  // The old file keeps its full size, and no unfinished piece stays on the device.
  expect(left).toEqual(['unreachable', 'stopped', 3_000_000, 0])
})
