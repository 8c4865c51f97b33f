/*
 * Writes a file of 500 MB on the device, uploads it to the team and downloads it under another
 * name, noting time and memory for each way. The work happens inside the page, while the test
 * process only passes in plain values and takes numbers back. At the end the size of the returned
 * file is compared with what was written.
 */
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import { register } from '../journeys/fixtures/team'
import type { Device } from '../journeys/pages/device'
import type { Online } from '../journeys/pages/transfers'
import { memoryFor, note, test } from './measure'

/**
 * These are globals of the page, so they may only be used inside functions given to `evaluate`.
 */
declare const device: Device
declare const online: Online

const megabytes = 500

test('a large file goes to the team and comes back', async ({ launchOptions }, testInfo) => {
  const { name, password } = await register('Sender')
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'transfers.ts', process.env.QUORVI_TEAM)
  await page.evaluate(
    async ([name, password, megabytes]) => {
      await device.start()
      await online.login(name, password)
      const id = await device.files.beginWrite('/big.zip')
      for (let i = 0; i < megabytes; i++) {
        const block = new Uint8Array(1_000_000)
        // `getRandomValues` refuses more than 65,536 bytes a call, so the rest of each block stays
        // zero.
        crypto.getRandomValues(block.subarray(0, 65_536))
        await device.files.writeBlock(id, block)
      }
      await device.files.endWrite(id)
    },
    [name, password, megabytes] as const,
  )
  const timed = (work: 'up' | 'down') =>
    page.evaluate(async (way) => {
      const start = performance.now()
      // `onResult` settles the promise, and a falsy result becomes an error instead of a time.
      const isThere = await new Promise((onResult) =>
        way === 'up'
          ? online.uploadFile('/big.zip', 'big.zip', { onResult })
          : online.downloadFileWithCallBack('/back.zip', 'big.zip', { onResult }),
      )
      if (!isThere) throw new Error(`The file didn't go ${way}`)
      return performance.now() - start
    }, work)
  // The upload has to come first, because the download fetches the file it left there.
  for (const way of ['up', 'down'] as const) {
    let time = 0
    const memory = await memoryFor(context, async () => {
      time = await timed(way)
    })
    note(`${megabytes} MB ${way} (ms)`, time)
    note(`${megabytes} MB ${way}: memory of the page for it (MB)`, memory)
  }
  const size = await page.evaluate(async () => (await device.files.entry('/back.zip'))?.size)
  if (size !== megabytes * 1_000_000) throw new Error(`${size} bytes came back`)
  await context.close()
})
