/*
 * Drives a storage engine inside a real browser page and checks what its data files hold after a
 * crash, a copy during writes, a deletion, a full device and a broken worker. Each test opens a
 * page with openScript and hands it functions through page.evaluate; they run beside the page's
 * own engine, so only plain arguments and results cross over, and the test process does the
 * judging. File sizes come from the folder listing, and the waits for freed room look again once a
 * second, for 30 rounds at the most.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { home } from '../host/home.mjs'
import { openOnDisk } from './fixtures/openOnDisk'
import { openScript } from './fixtures/openScript'
import type { Engine } from './pages/data'

/**
 * Has a value only in the page: outside an evaluated function, using it would throw.
 */
declare const engine: Engine

const path = '/Quorvi/Site.pqb'
/**
 * Reaches the page as an argument, because an evaluated function can't see the constants of this
 * module.
 */
const wells = { path, dataset: 'Wells' }
/** Objects of one write. */
const batch = 700

/** Ends the page's process at once, as a device out of memory does. */
async function kill(context: BrowserContext, page: Page): Promise<void> {
  // Listening starts before the crash is sent, or the event could pass unheard.
  const crash = page.waitForEvent('crash')
  const session = await context.newCDPSession(page)
  // Not awaited: a page that is gone may never answer, and a rejection is of no interest here.
  session.send('Page.crash').catch(() => {})
  await crash
  await page.close()
}

test('a page killed while it writes, ten times over, loses nothing that it was told is written', async ({
  launchOptions,
}, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  let written = 0
  // Bound to the context, so it also works in the page opened after a crash. The count lives in
  // the test process, where the crash can't take it.
  await context.exposeFunction('tellWritten', (count: number) => {
    written = count
  })
  let page = await openScript(context, 'data.ts')
  await page.evaluate(
    async ([path, dataset]) => {
      const { data, wgs84, plainField } = engine
      await data.createDatasource(path)
      await data.openDatasource(path)
      const fields = [plainField('BATCH', 4)]
      await data.createDataset(path, { name: dataset, type: 1, crs: wgs84, fields })
    },
    [path, wells.dataset] as const,
  )
  for (let death = 0; death < 10; death++) {
    // Left running without await, since the loop inside has no end of its own. The crash makes
    // evaluate reject, and the catch keeps that from failing the test.
    page
      .evaluate(
        async ([ref, size, from]) => {
          // Starts at the count found after the last crash, so BATCH is 0, 700, 1400 and so on,
          // and no two batches share a value.
          for (let count = from; ; count += size) {
            const features = Array.from({ length: size }, (_, i) => ({
              geometry: { type: 'Point' as const, coordinates: [i / 100, count / 1000] },
              values: { BATCH: count },
            }))
            await engine.data.append(ref, features)
            await (window as unknown as { tellWritten(count: number): Promise<void> }).tellWritten(
              count + size,
            )
          }
        },
        [wells, batch, written] as const,
      )
      .catch(() => {})
    // The bound is read once, before a new report can come in, while the function reads the
    // variable anew. At least one batch of this round is thus confirmed before the kill.
    await expect.poll(() => written, { intervals: [5] }).toBeGreaterThan(written)
    // From 0 to 63 ms, so that the deaths fall at different moments of a write.
    await page.waitForTimeout(death * 7)
    await kill(context, page)

    page = await openScript(context, 'data.ts')
    const { count, batches } = await page.evaluate(
      async ([ref]) => {
        const { datasets } = await engine.data.openDatasource(ref.path)
        // Asks for no records, only for the total, which with groupBy is the number of different
        // BATCH values.
        const { total } = await engine.data.records(ref, { page: 0, size: 0, groupBy: 'BATCH' })
        return { count: datasets[0]!.count, batches: total }
      },
      [wells] as const,
    )
    // More than was told is allowed: a batch can be stored before its report has got through.
    expect(count).toBeGreaterThanOrEqual(written)
    // A batch written in part would show here: 1,500 objects in 3 groups are not 3 × 700 = 2,100.
    expect(count).toBe(batches * batch)
    written = count
  }
  await context.close()
})

test('a datasource is an ordinary file that can be copied while it is in use', async ({ context }) => {
  const page = await openScript(context, 'data.ts')
  const found = await page.evaluate(async (path) => {
    const { data, files, wgs84 } = engine
    await data.createDatasource(path)
    await data.openDatasource(path)
    await data.createDataset(path, { name: 'Wells', type: 1, crs: wgs84 })
    const well = { geometry: { type: 'Point' as const, coordinates: [8, 50] }, values: {} }
    await data.append({ path, dataset: 'Wells' }, [well])
    // Awaited only after the appends, so that the copy and the writes overlap.
    const copying = files.copy('/Quorvi', '/Copy')
    for (let more = 0; more < 30; more++) await data.append({ path, dataset: 'Wells' }, [well])
    await copying
    const [whole, copy] = [await data.datasource(path), await data.openDatasource('/Copy/Site.pqb')]
    await data.closeDatasource(path)
    const names = (await files.list('/Quorvi')).map(({ name }) => name)
    return { count: whole.datasets[0]!.count, copied: copy.datasets[0]!.count, names }
  }, path)
  // The first well and the 30 appended during the copy make 31. How many of them the copy caught
  // depends on timing, so it only has to open and hold at least one.
  expect(found).toEqual({ count: 31, copied: expect.any(Number), names: ['Site.pqb', 'Site.pqd'] })
  expect(found.copied).toBeGreaterThan(0)
})

test('a file of an earlier version gives the room of deleted data back to the device', async ({
  context,
}) => {
  const saved = readFileSync(join(home, 'src/engine/workspace/saved/2027-01.pqb.gz'))
  const page = await openScript(context, 'data.ts')
  const sizes = await page.evaluate(
    async ([path, content]) => {
      const { data, files, wgs84, plainField } = engine
      await files.write(
        path,
        Uint8Array.from(atob(content), (letter) => letter.charCodeAt(0)),
      )
      const { datasets } = await data.openDatasource(path)
      const size = async () => (await files.list('/Quorvi')).find(({ name }) => name === 'Site.pqb')!.size
      const before = await size()
      const well = {
        geometry: { type: 'Point' as const, coordinates: [8, 50] },
        values: { NOTE: 'x'.repeat(9000) },
      }
      const spec = { name: 'Large', type: 1 as const, crs: wgs84, fields: [plainField('NOTE', 10)] }
      // 1,000 objects with 9,000 letters each are 9 million bytes, which is where the bound of 9e6
      // below comes from.
      await data.createDataset(path, spec, Array(1000).fill(well))
      const full = await size()
      await data.deleteDataset(path, 'Large')
      // Ends as soon as the size differs from the full one, as the room may come back only after
      // the deletion has answered.
      for (let second = 0; second < 30 && (await size()) === full; second++)
        await new Promise((later) => setTimeout(later, 1000))
      const after = await size()
      const left = (await data.datasource(path)).datasets
      return {
        full: full - before,
        after: after - before,
        isSame: JSON.stringify(left) === JSON.stringify(datasets),
      }
    },
    [path, gunzipSync(saved).toString('base64')] as const,
  )
  expect(sizes.full).toBeGreaterThan(9e6)
  expect(sizes.after).toBeLessThan(1e5)
  expect(sizes.isSame).toBe(true)
})

test('whoever deletes on a full device has the room, also after a restart', async ({ context }) => {
  const page = await openScript(context, 'data.ts')
  const device = await context.newCDPSession(page)
  const { origin } = new URL(page.url())
  await device.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 40_000_000 })
  // The device may be filled only once this file exists; without the wait the test would race the
  // page's start.
  await expect.poll(() => page.evaluate(() => engine.files.exists('/.spare'))).toBe(true)
  const found = await page.evaluate(async (path) => {
    const { data, files, wgs84, plainField } = engine
    await data.createDatasource(path)
    await data.openDatasource(path)
    const well = {
      geometry: { type: 'Point' as const, coordinates: [8, 50] },
      values: { NOTE: 'x'.repeat(9000) },
    }
    const spec = { type: 1 as const, crs: wgs84, fields: [plainField('NOTE', 10)] }
    // Turns an outcome into a word: the name of the error, or 'undefined' for work that succeeds
    // without a result.
    const failure = (work: Promise<unknown>) => work.then(String, (error: Error) => error.name)
    await data.createDataset(path, { ...spec, name: 'Kept' }, [well])
    await data.createDataset(path, { ...spec, name: 'Large' }, Array(1000).fill(well))
    const refused = await failure(data.append({ path, dataset: 'Kept' }, Array(2000).fill(well)))
    await data.closeDatasource(path)
    // Fills the device to the last bytes: it begins with files of 16 MiB and halves the size at
    // each refusal, until 1 becomes 0 and ends the loop. The number rises on a refusal too, so
    // each try has its own name.
    for (let size = 2 ** 24, number = 0; size > 0; number++)
      if ((await failure(files.write(`/film${number}`, new Uint8Array(size)))) !== 'undefined')
        size = Math.floor(size / 2)
    // Opening and deleting must both work while nothing is left on the device.
    await data.openDatasource(path)
    await data.deleteDataset(path, 'Large')
    const size = async () => (await files.list('/Quorvi')).find(({ name }) => name === 'Site.pqb')!.size
    for (let second = 0; second < 30 && (await size()) > 1e6; second++)
      await new Promise((later) => setTimeout(later, 1000))
    const { datasets } = await data.datasource(path)
    return { refused, size: await size(), left: datasets.map(({ name, count }) => [name, count]) }
  }, path)
  // One object in "Kept" shows that the refused append of 2,000 left nothing behind.
  expect(found).toMatchObject({ refused: 'NoRoom', left: [['Kept', 1]] })
  expect(found.size).toBeLessThan(1e6)
})

test('when the worker breaks down, calls under way fail and the next ones find everything open again', async ({
  context,
}) => {
  // Runs before the page's own scripts, so the worker they start is already of the replaced class.
  await context.addInitScript(() => {
    const { Worker: Original } = window
    window.Worker = class extends Original {
      constructor(address: string | URL, options?: WorkerOptions) {
        super(address, options)
        // The arrow function keeps the worker just made, and a later worker replaces it, so the
        // call hits the newest one.
        Object.assign(window, {
          breakWorker: () => this.dispatchEvent(new ErrorEvent('error', { message: 'no memory' })),
        })
      }
    }
  })
  const page = await openScript(context, 'data.ts')
  const found = await page.evaluate(async (path) => {
    const { data, wgs84 } = engine
    await data.createDatasource(path)
    await data.openDatasource(path)
    await data.createDataset(path, { name: 'Wells', type: 1, crs: wgs84 })
    const well = { geometry: { type: 'Point' as const, coordinates: [8, 50] }, values: {} }
    const underWay = data
      .append({ path, dataset: 'Wells' }, Array(50_000).fill(well))
      .catch(({ message }) => message)
    // Gives the append one turn of the event loop to get under way before the worker fails.
    await new Promise((resolve) => setTimeout(resolve))
    ;(window as unknown as { breakWorker(): void }).breakWorker()
    // The second append comes without opening the datasource again. Its answer also tells the fate
    // of the first: 1 if nothing of it was kept, 50,001 if all of it was.
    return [await underWay, await data.append({ path, dataset: 'Wells' }, [well])]
  }, path)
  expect(found[0]).toBe('The data worker broke down: no memory')
  // What was under way is written wholly or not at all.
  expect([[1], [50_001]]).toContainEqual(found[1])
})
