/*
 * Calls the engine's functions straight from a page and compares their answers, mostly without
 * touching a screen. Single journeys cover collecting a parcel and keeping accounts; the rest
 * stands in two tables of functions with their expected outcomes, which a test runs from top to
 * bottom in one page. Rows therefore build on the data, the account and the files that earlier
 * rows have left, and can't be reordered freely. A reload or a second page in the same context
 * stands for a restart: memory is gone, storage remains.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import { bringTrackingPhone } from './fixtures/phones'
import { type Person, register } from './fixtures/team'
import type { Bridge } from './pages/bridge'
import type { Older } from './pages/olderObjects'

/**
 * Both names exist only in the opened pages. The test process has their types and nothing else, so
 * they belong in functions that evaluate runs.
 */
declare const bridge: Bridge
declare const older: Older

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
    // The steps depend on each other: the datasource is created, then opened under its alias, then
    // one of its datasets becomes the target, and only then does collecting begin.
    await OMap.createDatasource(connection)
    await OMap.openDatasource(connection, -1)
    const target = { datasourceName: 'Field', datasetName: 'Parcels', datasetType: DatasetType.REGION }
    await OCollector.setDataset(target)
    await OCollector.initCollect(OVCollectorType.REGION_HAND_POINT)
  })
  // The corners go round a square of 200 pixels in order. Its middle, (200, 400), is where the
  // second page taps to find the parcel again.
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
    // The awaits in an array run from left to right: the parcel is submitted, collecting ends, and
    // the map is saved last.
    return [await OCollector.submit(), await OCollector.stopCollect(), await OMap.saveMapName('Harbour')]
  })
  expect(saved).toEqual([true, true, 'Harbour'])
  await page.close()

  const later = await start(context)
  const opened = await later.evaluate(async () => {
    const { OMap, Action } = bridge
    const isOpen = await OMap.openMap('Harbour')
    await OMap.setAction(Action.SELECT)
    // The listener stays in the page after evaluate has returned. It writes what was selected into
    // the title, because the test can wait for that from outside.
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
  // The list replaces the recorded one and isn't added to it: whoever is missing from it loses the
  // account.
  await page.evaluate((users) => bridge.ConfigUtils.recordUsers(users), [anna])
  await page.reload()
  expect(await page.evaluate(() => bridge.ConfigUtils.getUsers())).toEqual([anna])
  const records = await page.evaluate(() => bridge.storedRecords())
  expect(records).toContain('anna')
  // Looks for a piece of each password and for the removed name, so neither a password in plain
  // text nor a leftover of the second account passes.
  expect(records).not.toMatch(/mud|boots|ben/)
})

/** What older callers ask for by objects, in this order, and what has come of it. */
const calls: [what: string, ask: () => Promise<unknown>, outcome: unknown][] = [
  [
    'a group of symbols is made, and takes a copy of a symbol',
    async () => {
      const markers = await older.markers()
      const groups = (await (await markers.getRootGroup())!.getChildGroups())!
      const own = (await groups.create('Own'))!
      const post = (await markers.findSymbol(1))!
      const id = (await markers.addToGroup(post, own))!
      const twice = await groups.create('Own')
      // The copy has an id of its own, above 1, and is the first in its group, at index 0.
      // Creating a second group of the same name gives undefined.
      return [id > 1, await own.getCount(), await own.indexOf(id), await markers.contains(id), twice]
    },
    [true, 1, 0, true, undefined],
  ],
  [
    'a symbol moves to a group and lies otherwise on its place; another one goes',
    async () => {
      const markers = await older.markers()
      // Needs the group that the row before has made.
      const own = (await markers.findGroup('Own'))!
      // Removing the same symbol twice answers true and then false. After the restart, symbol 3
      // has to be still missing.
      const moved = [await markers.moveTo(2, own), await markers.remove(3), await markers.remove(3)]
      // A new marker object gets only the id of symbol 2, so the origin has to be set and read by
      // way of that id.
      const marker = Object.assign(new older.SymbolMarker(), {
        _OVSymbolId: (await markers.findSymbol(2))!._OVSymbolId,
      })
      await marker.setOrigin(1, 2)
      return [...moved, await marker.getOrigin()]
    },
    [true, true, false, { x: 1, y: 2 }],
  ],
  [
    'a symbol is drawn, in another colour as another picture, until it is let go of',
    async () => {
      const symbol = (await (await older.markers()).findSymbol(1))!
      const style = new older.GeoStyle()
      style.setPointColor(255, 0, 0)
      // Setting a style answers with a new picture. Both have to be PNG data, and they have to
      // differ, or the red colour has had no effect.
      const pictures = [await symbol.draw(40, 40), await symbol.setSymbolStyle(await older.heldStyle(style))]
      await symbol.dispose()
      const isPicture = pictures.map((each) => /^data:image\/png/.test(String(each)))
      return [...isPicture, pictures[0] !== pictures[1], await symbol.getName()]
    },
    [true, true, true, undefined],
  ],
  [
    'a query finds what lies beside a plot, the last first',
    async () => {
      const plots = (await (await older.plots()).toDatasetVector())!
      const records = (await plots.getRecordset(false, 2))!
      // Steps on to the second record, whose shape the query then takes as its object.
      await records.moveNext()
      const query = (await new older.QueryParameter().createObj())!
      await query.setSpatialQueryObject((await records.getGeometry())!)
      await query.setSpatialQueryMode(older.QueryParameter.QUERYMODE.TOUCH)
      // Descending order is what puts Cedar before Ash in the outcome.
      await query.setOrderBy(['Name DESC'])
      const found = await plots.query(query)
      return found!.geo.features.map(({ properties }) => properties.Name)
    },
    ['Cedar', 'Ash'],
  ],
  [
    'a class of a theme keeps its caption and its style on the map',
    async () => {
      const dataset = await older.plots()
      const theme = (await new older.ThemeUnique().makeDefault(
        (await dataset.toDatasetVector())!,
        'Name',
        13,
      ))!
      const item = (await theme.getItem(0))!
      const style = new older.GeoStyle()
      style.setLineWidth(2)
      await item.setCaption('Ash & elm')
      await item.setStyle(await older.heldStyle(style))
      await (await older.map()).addThemeLayer(dataset, theme, true)
      // The map is saved after the theme layer was added, since the reload later looks for the
      // caption and the line width in it.
      await older.OMap.saveMap('')
      // The heading comes first, then the class with its new caption, then Birch, which was left
      // as it was.
      return (await older.legend()).slice(0, 3)
    },
    ['Name', 'Ash & elm', 'Birch'],
  ],
  [
    'a sign is as large as it was made',
    async () => {
      const sign = (await new older.Callout().createObj({ _OVMapViewId: await older.viewId() }))!
      await sign.setContentView('Gate')
      await sign.setWidth(120)
      await sign.setHeight(50)
      await sign.showAtXY(0.0015, 0.0005)
      // Measured in the document and not asked of the sign, so width and height must have reached
      // the screen.
      const frame = document.querySelector('[aria-label=Gate] > div')!.getBoundingClientRect()
      return [frame.width, frame.height]
    },
    [120, 50],
  ],
  [
    'a locked dataset takes no names',
    async () => {
      const dataset = await older.plots()
      // Written as a function because the same change is tried twice, under the lock and after it.
      // A refused change has no result, which the optional access turns into undefined.
      const name = async () =>
        (await (await dataset.toDatasetVector())!.setFieldValuesByNames({ Name: 'Ash' }, 0))?.result
      await dataset.setReadOnly(true)
      const locked = [await dataset.isReadOnly(), await name()]
      await dataset.setReadOnly(false)
      return [...locked, await dataset.isReadOnly(), await name()]
    },
    [true, undefined, false, true],
  ],
]

test('what older callers ask for by objects is done, and is there after a restart', async ({ context }) => {
  const page = await openScript(context, 'olderObjects.ts')
  await page.evaluate(() => older.open())
  // Each row is a step with its own name in the report. A failed expectation throws, so the rows
  // after it don't run on data that isn't there.
  for (const [what, ask, outcome] of calls)
    await test.step(what, async () => expect(await page.evaluate(ask)).toEqual(outcome))

  await page.reload()
  const kept = await page.evaluate(async () => {
    // The reload has emptied the page's memory, so everything is opened and looked up anew.
    await older.open()
    const markers = await older.markers()
    const own = (await markers.findGroup('Own'))!
    // The group holds two symbols: the copy of symbol 1 and symbol 2, which was moved there.
    const symbols = [await own.getCount(), await markers.contains(3)]
    const layer = (await (await older.map()).getLayer(0))!
    // The cast takes the theme's type from what createObjClone resolves to, without undefined. It
    // checks nothing at run time.
    const theme = (await layer.getTheme()) as NonNullable<
      Awaited<ReturnType<InstanceType<typeof older.ThemeUnique>['createObjClone']>>
    >
    const item = (await theme.getItem(0))!
    const width = (await older.readStyle((await item.getStyle())!)).getLineWidth()
    // Clearing comes after the other symbol checks because it empties the library, down to a count
    // of 0.
    await markers.clear()
    const left = await (await markers.getRootGroup())!.getCount()
    return [...symbols, await item.getCaption(), width, left, await markers.fromFile()]
  })
  expect(kept).toEqual([2, false, 'Ash & elm', 2, 0, true])
})

/** What only callers of the engine use, and what they get. Each goes on where the one before has ended. */
const operations: [operation: string, call: (who: Person) => unknown, outcome: unknown][] = [
  [
    'importWorkspaceInfo',
    async () => {
      const { OMap, OCollector, DatasetType } = bridge
      const server = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'
      const connection = { alias: 'Field', server, engineType: 219 } as const
      // The datasource made here serves a later row, too, which puts its dataset Springs there.
      await OMap.createDatasource(connection)
      await OMap.openDatasource(connection, -1)
      const target = { datasourceName: 'Field', datasetName: 'Wells', datasetType: DatasetType.POINT }
      await OCollector.setDataset(target)
      await OMap.saveMapName('Harbour')
      await OMap.exportWorkspace(['Harbour'], '/Out/Out.ovwu', true)
      // Harbour still exists when its export is brought in again, so the copy comes as Harbour_1.
      return OMap.importWorkspaceInfo({ server: '/Out/Out.ovwu' }, '', false)
    },
    ['Harbour_1'],
  ],
  [
    'moveToPoint',
    async () => {
      const [place, { OMap }] = [{ x: 11, y: 50 }, bridge]
      await OMap.moveToPoint(place)
      // Turns the place into pixels and takes away half the window. [0, 0] therefore means that it
      // lies in the middle, give or take half a pixel.
      const { x, y } = await OMap.mapToPixel(place)
      return [Math.round(x - innerWidth / 2), Math.round(y - innerHeight / 2)]
    },
    [0, 0],
  ],
  ['setCurrentFloorID', () => bridge.OMap.setCurrentFloorID('F1'), false],
  ['deleteAnimationNode', () => bridge.OMap.deleteAnimationNode('Way'), /no node "Way"/],
  ['removeByIds', () => bridge.OMediaCollector.removeByIds([1], 'Marks'), /no layer "Marks"/],
  [
    'loginWithParam',
    async ({ name, password }) => {
      const { hidden } = await bridge.signOnPage(bridge.loginPage())
      // The hidden fields of the sign-on page go along with name and password. URLSearchParams
      // encodes them, so special characters in a password don't break the form.
      const form = new URLSearchParams({ ...hidden, loginType: 'EMAIL_TYPE', username: name, password })
      return bridge.OOnlineService.loginWithParam(bridge.loginPage(), '', String(form))
    },
    true,
  ],
  ['getUserInfo', () => bridge.OOnlineService.getUserInfo(), /"nickname":"Caller_.+@quorvi.example/],
  ['getUserInfoBy', ({ email }) => bridge.OOnlineService.getUserInfoBy(email, true), /"nickname":"Caller_/],
  ['sendSMSVerifyCode', () => bridge.OOnlineService.sendSMSVerifyCode('130'), /code/],
  [
    'registerWithPhone',
    () => bridge.OOnlineService.registerWithPhone('130', 'wrong', 'Wells', 'rain and mud'),
    /code/,
  ],
  ['modifyPassword', () => bridge.OOnlineService.modifyPassword('guessed', 'rain and mud'), /password error/],
  [
    'modifyPassword',
    async ({ name, password }) => {
      const { modifyPassword, login } = bridge.OOnlineService
      // Signing in with the new password proves the change. From here on, the password that the
      // person was registered with no longer fits.
      return [await modifyPassword(password, 'rain and mud'), await login(name, 'rain and mud')]
    },
    [true, true],
  ],
  [
    'objCallBack',
    async ({ name }) => {
      const { EventConst, OOnlineService, files } = bridge
      const told: unknown[] = []
      const { addListener } = OOnlineService.objCallBack()
      // Listening starts before the upload, or its event could be missed.
      const { remove } = addListener(EventConst.ONLINE_SERVICE_UPLOADED, (event) => told.push(event))
      await files.write('/Up/published/maps.json', '[{"name":"Wells"}]')
      await files.zip(['/Up/published'], '/Up.zip')
      await OOnlineService.uploadFile('/Up.zip', `${name}.zip`)
      // Removed before the second upload, so the outcome holds one event though two files are
      // sent. The second file is for the rows on symbol libraries.
      remove()
      await OOnlineService.uploadFilebyType('/Up.zip', `${name}.symbols`, 'FILLSYMBOL')
      return told
    },
    [true],
  ],
  [
    'changeServiceVisibility',
    async ({ name }) => {
      const { publishService, changeServiceVisibility, getServiceList } = bridge.OOnlineService
      const isDone = [await publishService(`${name}.zip`), await changeServiceVisibility(name, true)]
      // The list comes as JSON text. The service is expected in its first place, and being visible
      // to others shows as the permission READ.
      return [...isDone, JSON.parse(await getServiceList(1, 9)).content[0].authorizeSetting[0].permissionType]
    },
    [true, true, 'READ'],
  ],
  [
    'deleteService',
    async ({ name }) => {
      const { deleteService } = bridge.OOnlineService
      // The second deletion finds nothing left and answers false.
      return [await deleteService(name), await deleteService(name)]
    },
    [true, false],
  ],
  [
    'getAllUserSymbolLibList',
    async ({ name }) => {
      const { changeDataVisibility, getAllUserSymbolLibList, getAllUserDataList } = bridge.OOnlineService
      await changeDataVisibility(`${name}.symbols`, true)
      const lists = [await getAllUserSymbolLibList(1), await getAllUserDataList(1)]
      return lists.map((list) => list.includes(`${name}.symbols`))
    },
    [true, true],
  ],
  [
    'deleteData of what was sent twice',
    async ({ name }) => {
      const { changeDataVisibility, deleteData, getAllUserDataList, uploadFilebyType } = bridge.OOnlineService
      const file = `${name}.symbols`
      // Sends the file under the same name again, so two entries share it. Hiding has to reach
      // both, or the list would still contain the name, and one deletion has to take both, as the
      // next one answers false.
      await uploadFilebyType('/Up.zip', file, 'FILLSYMBOL')
      const isHidden = await changeDataVisibility(file, false)
      const isSeen = (await getAllUserDataList(1)).includes(file)
      return [isHidden, isSeen, await deleteData(file), await deleteData(file)]
    },
    [true, false, true, false],
  ],
  [
    'addFeature, twice at the same time',
    async () => {
      const { DataUploadService, DataDownloadService, Feature, GeoPoint, Workspace } = bridge
      const up = (await new DataUploadService().createObj('/online/web'))!
      await up.addDataset('Field', 'Springs', 1)
      const add = async (x: number) =>
        up.addFeature(
          'Springs',
          (await new Feature().createObj([], [], (await new GeoPoint().createObj(x, 1))!))!,
        )
      // Both calls are under way before either has ended. If one overwrote what the other had
      // added, only 7 or only 8 would come back.
      await Promise.all([add(7), add(8)])
      const field = (await (await new Workspace().createObj())!.getDatasource('Field'))!
      const down = (await new DataDownloadService().createObj('/online/web'))!
      // Brings the dataset from the service into Field, so the points read below have made the
      // whole way up and down.
      await down.downloadDataset('Springs', { datasourceId: field._OVDatasourceId })
      const springs = await (await field.getDataset('Springs'))!.toDatasetVector()
      return (await springs!.query())!.geo.features.map(({ geometry }) => geometry!.coordinates[0])
    },
    [7, 8],
  ],
  [
    'cancelDownload',
    async ({ name }) => {
      const { downloadFileWithCallBack, cancelDownload } = bridge.OOnlineService
      const end = new Promise((onResult) => {
        // Not awaited, because the download has to be still running when it is cancelled. The
        // promise around it settles when the callback reports, here with false, and no file may
        // remain.
        void downloadFileWithCallBack('/Down.zip', `${name}.zip`, { onResult })
      })
      await cancelDownload()
      return [await end, await bridge.files.exists('/Down.zip')]
    },
    [false, false],
  ],
  [
    'cacheImage',
    async () => {
      const address = '/online/web/datas/Tovela_EXAMPLE/thumbnail'
      const isThere = await bridge.OOnlineService.cacheImage(address, '/Tovela.webp')
      // The size, over 1000 bytes, shows that a picture was written; the answer alone wouldn't.
      return isThere && (await bridge.files.content('/Tovela.webp')).size > 1000
    },
    true,
  ],
  ...(
    [
      ['registerWithEmail', 'a', 'b', 'c'],
      ['retrievePassword', 'a', 'b', 'c'],
      ['retrievePasswordSecond', 'a'],
      ['retrievePasswordThrid', 'a', 'b'],
      ['retrievePasswordFourth', 'a', 'b'],
      ['verifyCodeImage'],
      ['sendVerficationCode', 'a'],
      ['bindPhoneNumber', 'a', 'b'],
      ['bindEmail', 'a'],
      ['modifyNickname', 'a'],
    ] as const
  ).map(([operation, ...given]): (typeof operations)[number] => [
    operation,
    `bridge.OOnlineService.${operation}(...${JSON.stringify(given)})` as never,
    /The service sends no|An account keeps the name/,
  ]),
  ['retrievePassword of nobody', 'bridge.OOnlineService.retrievePassword("a")' as never, undefined],

  [
    'setEnableSupport',
    async () => {
      const { OMeasureView, showCamera } = bridge
      const { frame, handle, close } = await showCamera('OVMeasureView')
      const totals: unknown[] = []
      // Readings without a total are passed over, so the array counts just those that carry one.
      const readings = OMeasureView.onReadings(({ total }) => total !== undefined && totals.push(total))
      await OMeasureView.setMeasureMode('MEASURE_LINE')
      await OMeasureView.setEnableSupport(false)
      await OMeasureView.addNewRecord()
      // Without support, the new record has brought no total. With it, the next record brings the
      // first, hence 0 and then 1.
      const before = totals.length
      await OMeasureView.setEnableSupport(true)
      await OMeasureView.addNewRecord()
      const after = totals.length
      // Gives the view 50 ms to draw before its children are counted, since a change of visibility
      // needn't show at once.
      const isSeen = () => new Promise((drawn) => setTimeout(() => drawn(frame.childElementCount > 0), 50))
      handle.setVisible(false)
      const hidden = await isSeen()
      handle.setVisible(true)
      const shown = await isSeen()
      readings.remove()
      await OMeasureView.dispose()
      close()
      return [before, after, hidden, shown]
    },
    [0, 1, false, true],
  ],
  [
    'OARVideoView.onPause',
    async () => {
      const { OARVideoView, files, film, showCamera } = bridge
      await files.write('/Quorvi/User/Customer/Data/Media/well.webm', await film())
      const { frame, close } = await showCamera('OVARVideoView')
      // The video is added at the current position, so that is set first.
      await OARVideoView.setPosition(10, 50)
      await OARVideoView.addVideoAtCurrentPosition('/Quorvi/User/Customer/Data/Media/well.webm')
      // Looks the element up each time, so the checks don't hold on to one that has been replaced.
      const seen = () => frame.querySelector<HTMLVideoElement>('video[aria-label="well.webm"]')
      // The element may come some frames after the call has returned, so each frame is a new look.
      while (!seen()) await new Promise(requestAnimationFrame)
      const isResting = () => seen()!.paused
      await OARVideoView.onPause()
      const isStill = isResting()
      await OARVideoView.onResume()
      const goesOn = !isResting()
      close()
      return [isStill, goesOn]
    },
    [true, true],
  ],
]

test('what only callers of the engine use does what it says', async ({ context }) => {
  await bringTrackingPhone(context)
  // Changing the password and deleting data would disturb a shared account, so the rows get one
  // registered for this run.
  const who = await register('Caller')
  const page = await openScript(context, 'bridge.ts', process.env.QUORVI_TEAM)
  await page.evaluate(() => bridge.showMap())
  await page.touchscreen.tap(5, 5)
  for (const [operation, call, outcome] of operations) {
    // A rejected call becomes its message, which lets a row expect a failure by a pattern, as with
    // the missing node "Way". Rows that hold text instead of a function are evaluated as an
    // expression.
    const answer = await page.evaluate(call, who).catch((error: Error) => error.message)
    // Patterns are for messages and long answers; other outcomes must be equal. The operation's
    // name is given along, so a failure says which row it was.
    if (outcome instanceof RegExp) expect(answer, operation).toMatch(outcome)
    else expect(answer, operation).toEqual(outcome)
  }
})
