import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { Bridge } from './pages/bridge'

declare const bridge: Bridge

async function start(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'bridge.ts')
  await page.evaluate(() => bridge.showMap())
  return page
}

test('a parcel tapped corner by corner is in the map, and again after a restart', async ({ context }) => {
  const page = await start(context)
  await page.evaluate(async () => {
    const { OMap, OCollector, DatasetType, OVCollectorType } = bridge
    const server = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'
    const connection = { alias: 'Field', server, engineType: 219 } as const
    await OMap.createDatasource(connection)
    await OMap.openDatasource(connection, -1)
    const target = { datasourceName: 'Field', datasetName: 'Parcels', datasetType: DatasetType.REGION }
    await OCollector.setDataset(target)
    await OCollector.initCollect(OVCollectorType.REGION_HAND_POINT)
  })
  for (const [x, y] of [
    [100, 300],
    [300, 300],
    [300, 500],
    [100, 500],
  ]) {
    await page.touchscreen.tap(x, y)
    // Two taps in a moment are a double tap.
    await page.waitForTimeout(400)
  }
  const saved = await page.evaluate(async () => {
    const { OMap, OCollector } = bridge
    return [await OCollector.submit(), await OCollector.stopCollect(), await OMap.saveMapName('Harbour')]
  })
  expect(saved).toEqual([true, true, 'Harbour'])
  await page.close()

  const later = await start(context)
  const opened = await later.evaluate(async () => {
    const { OMap, Action } = bridge
    const isOpen = await OMap.openMap('Harbour')
    await OMap.setAction(Action.SELECT)
    OMap.addGeometrySelectedListener({
      geometrySelected: ({ layerInfo, id }) => {
        document.title = `${layerInfo.path} ${id}`
      },
    })
    return isOpen
  })
  expect(opened).toBe(true)
  await later.touchscreen.tap(200, 400)
  await expect(later).toHaveTitle('Parcels@Field 1')
})

test('accounts come back with their passwords, which no record shows, and go without a trace', async ({
  context,
}) => {
  const anna = { userName: 'anna', userType: 'common_user', password: 'rain & mud' }
  const ben = { userName: 'ben', userType: 'common_user', password: 'boots' }
  const page = await openScript(context, 'bridge.ts')
  await page.evaluate((users) => bridge.ConfigUtils.recordUsers(users), [anna, ben])
  await page.evaluate((users) => bridge.ConfigUtils.recordUsers(users), [anna])
  await page.reload()
  expect(await page.evaluate(() => bridge.ConfigUtils.getUsers())).toEqual([anna])
  const records = await page.evaluate(() => bridge.storedRecords())
  expect(records).toContain('anna')
  expect(records).not.toMatch(/mud|boots|ben/)
})
