/*
 * Drives the pages for datasources, datasets, layers, themes and analyses against an open
 * workspace, and checks the result in the workspace itself as well as on the screen. Every test
 * gets a fresh page from the fixture below, with the same workspace opened in it. Pages are opened
 * through workspacePages.go or showTools, operated by their visible texts, and judged by what
 * layers, datasets, drawn and their like answer. Most work is done after the tap has returned, so
 * such answers are polled wherever nothing on the screen tells that it is over.
 */
import { test as anyTest, expect, type Page } from '@playwright/test'
import { Action } from '../src/engine/codes/Action'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { WorkspacePages } from './pages/workspacePages'

declare const workspacePages: WorkspacePages

/**
 * Pages lie on top of each other, and a covered one may hold a button of the same name. Anything
 * within an inert element is left out, and the last match is taken.
 */
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).and(page.locator(':not([inert] *)')).last().tap()
/** Before the page can draw that it is busy. */
const pressTwice = (page: Page, name: string) =>
  page
    .getByRole('button', { name, exact: true })
    .and(page.locator(':not([inert] *)'))
    .last()
    .evaluate((button: HTMLElement) => {
      // Both clicks happen within one callback in the browser. Two taps sent from here would leave
      // the page time between them to disable the button.
      button.click()
      button.click()
    })
const layers = (page: Page) => page.evaluate(() => workspacePages.layers())
/**
 * Without an alias the answer is that of the Field datasource, as the expectations below show.
 */
const datasets = (page: Page, alias?: string) =>
  page.evaluate((given) => workspacePages.datasets(given), alias)

/** The page shows a workspace with its map. */
const test = anyTest.extend({
  // Replaces Playwright's own page, so every test that asks for a page finds the workspace already
  // open.
  page: async ({ context }, use) => {
    const page = await openScript(context, 'workspacePages.tsx')
    await page.evaluate(() => workspacePages.open())
    await use(page)
  },
})

test('datasets are renamed and deleted where they lie, and a datasource closes with its layers', async ({
  page,
}) => {
  await page.evaluate(async () => {
    await workspacePages.buildNetwork()
    await workspacePages.go('DataManagement')
  })
  const other = page.getByRole('group', { name: 'Other' })
  await other.getByRole('button', { name: 'ways_Node' }).tap()
  await press(page, '添加到当前地图')
  await expect.poll(() => layers(page)).toContain('ways_Node@Other')
  await press(page, '属性')
  await expect(page.getByRole('row', { name: 'OvNodeID' })).toBeVisible()
  await press(page, '返回')
  await press(page, '浏览属性表')
  await expect(page.getByRole('columnheader', { name: 'OvNodeID' })).toBeVisible()
  await press(page, '返回')
  // Groups layers of both datasources, so that deleting and closing below have to find their
  // layers inside a group too.
  await page.evaluate(() =>
    workspacePages.group('G', ['Parcels@Field', 'Parcels@Other', 'ways_Node@Other', 'Wells@Field']),
  )

  const field = page.getByRole('group', { name: 'Field' })
  await field.getByRole('button', { name: 'Wells' }).tap()
  await press(page, '重命名')
  // Field already has a Parcels, so the renaming must fail. The dialog stays open for another
  // name, which the next lines rely on.
  await page.getByRole('dialog').getByRole('textbox').fill('Parcels')
  await page.getByRole('dialog').getByRole('button').last().tap()
  await expect(page.getByText('重命名失败')).toBeVisible()
  await page.getByRole('dialog').getByRole('textbox').fill('Boreholes')
  await page.getByRole('dialog').getByRole('button').last().tap()
  await expect(field.getByRole('button', { name: 'Boreholes' })).toBeVisible()
  expect(await datasets(page)).toEqual(['Boreholes', 'Parcels', 'Zones'])

  await field.getByRole('button', { name: 'Parcels' }).tap()
  await press(page, '删除')
  await page.getByRole('dialog').getByRole('button').last().tap()
  await expect(field.getByRole('button', { name: 'Parcels' })).toHaveCount(0)
  // Both datasources have a Parcels, and only the one in Field may be gone.
  expect([await datasets(page), await datasets(page, 'Other')]).toEqual([
    ['Boreholes', 'Zones'],
    ['Parcels', 'Roads', 'ways', 'ways_Node'],
  ])
  // The layer of the deleted dataset has left the group. That of the renamed one stays and carries
  // both names, the old one first.
  expect(await layers(page)).toEqual(['G', 'Parcels@Other', 'ways_Node@Other', 'Wells@Field Boreholes@Field'])

  await other.getByText('Other').tap()
  await press(page, '关闭')
  await page.getByRole('dialog').getByRole('button').last().tap()
  await expect(other).toHaveCount(0)
  // Closing Other takes its two layers out of the group, while the group and the layer from Field
  // remain.
  expect(await layers(page)).toEqual(['G', 'Wells@Field Boreholes@Field'])
})

test('new datasources lie in the account, new datasets bear free names, a new layer its own', async ({
  page,
}) => {
  await page.evaluate(() => workspacePages.go('DataManagement'))
  await press(page, '新建数据源')
  // Earlier pages can hold fields of the same name, so those in inert parts are passed over, as in
  // press.
  const field = (name: string) => page.getByRole('textbox', { name }).and(page.locator(':not([inert] *)'))
  await field('请输入数据源名称').fill('Survey24')
  // The two dots lead out of the Customer folder to /Quorvi/User/Ben, which has to be refused
  // although the path begins rightly.
  await field('请输入存储路径').fill('/Quorvi/User/Customer/../Ben')
  await press(page, '确定')
  await expect(page.getByText('此存储路径不符合标准')).toBeVisible()
  // An empty path is allowed, and the datasource is then made without one being typed.
  await field('请输入存储路径').fill('')
  await press(page, '确定')
  await expect(page.getByRole('group', { name: 'Survey24' })).toBeVisible()

  // The same name is entered twice. The first round makes Plots, the second finds it taken and
  // makes Plots_1. Each round adds one dataset although the button is pressed twice.
  for (const made of [
    ['Parcels', 'Plots', 'Wells', 'Zones'],
    ['Parcels', 'Plots', 'Plots_1', 'Wells', 'Zones'],
  ]) {
    await press(page, '新建数据集')
    await press(page, 'Field')
    await press(page, '面')
    await field('请输入数据集名称').fill('Plots')
    await pressTwice(page, '确定')
    await expect.poll(() => datasets(page)).toEqual(made)
    // The new datasource must still be in view after the list has been filled again, so the list
    // has not jumped elsewhere.
    await expect(page.getByRole('group', { name: 'Survey24' })).toBeInViewport()
  }

  await page.evaluate(() => workspacePages.go('AddLayer', { type: 1 }))
  await field('请输入图层名称').fill('Zones')
  await pressTwice(page, '确定')
  // Zones is taken as a dataset, so the new one becomes Zones_1, while the entry still ends with
  // the name that was typed. The list of datasets then shows that two presses made only one.
  await expect.poll(() => layers(page)).toContain('Zones_1@Field Zones')
  expect(await datasets(page)).toEqual(['Parcels', 'Plots', 'Plots_1', 'Wells', 'Zones', 'Zones_1'])
})

test('datasets come onto the map once, layers go into groups, and one is chosen to edit', async ({
  page,
}) => {
  await page.evaluate(() => workspacePages.go('AddDataset'))
  const field = page.getByRole('group', { name: 'Field' })
  // Parcels already has a layer on the map, so it cannot be chosen a second time.
  await expect(field.getByRole('radio', { name: 'Parcels' })).toBeDisabled()
  await field.getByRole('radio', { name: 'Zones' }).tap()
  // Two quick presses must not add the layer twice; the exact list below would show a second one.
  await pressTwice(page, '添加')
  await expect.poll(() => layers(page)).toContain('Zones@Field')

  await page.evaluate(() => workspacePages.go('AddLayerGroup'))
  await page.getByRole('textbox', { name: '图层组名称' }).fill('G1')
  for (const name of ['Wells', 'Zones']) await page.getByRole('checkbox', { name }).tap()
  await press(page, '添加')
  await expect
    .poll(() => layers(page))
    .toEqual(['G1', 'Wells@Field', 'Zones@Field', 'Parcels@Field', 'Parcels@Other'])

  await page.evaluate(() => workspacePages.go('ChooseEditLayer', { isEdit: true }))
  // The layer now lies in the group, so the group has to be opened before it can be chosen.
  await press(page, 'G1')
  await press(page, 'Zones@Field')
  await expect.poll(() => page.evaluate(() => workspacePages.editable())).toEqual(['Zones@Field'])
})

test('an object gets another value, and its dataset other fields', async ({ page }) => {
  const wells = () => page.evaluate(() => workspacePages.valuesOfWells())
  await page.evaluate(() => workspacePages.go('LayerAttributeObj'))
  // Finds the row by its header and not by its position, so it is the third object wherever the
  // row stands.
  const last = page.getByRole('row').filter({ has: page.getByRole('rowheader', { name: '3' }) })
  await last.getByRole('gridcell').last().tap()
  await page.getByRole('grid').getByRole('textbox').fill('Ford')
  await page.keyboard.press('Enter')
  // Only the third object has changed; the others still hold no value at all, not an empty text.
  await expect.poll(wells).toEqual([{ Name: null }, { Name: null }, { Name: 'Ford' }])
  await press(page, '返回')

  // Opens the page with two objects selected and the second as the one shown. The values
  // afterwards prove that object 2 was written and object 1 left alone.
  await page.evaluate(() => workspacePages.openSelected([1, 2], 2))
  await page.getByRole('textbox', { name: 'Name' }).fill('Mill')
  await press(page, '确定')
  await expect(page.getByText('编辑成功')).toBeVisible()
  await expect.poll(wells).toEqual([{ Name: null }, { Name: 'Mill' }, { Name: 'Ford' }])

  await press(page, '编辑')
  await page.getByRole('row', { name: 'Name' }).tap()
  // The same text serves two steps: the press before led to the fields, this one edits the field
  // whose row was tapped.
  await press(page, '编辑')
  await page.getByRole('textbox', { name: '名称' }).fill('Owner')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  const owner = page.getByRole('row', { name: 'Owner' })
  await expect(owner).toBeVisible()
  // Renaming the field keeps its values, so Mill is now found under Owner.
  expect(await wells()).toContainEqual({ Owner: 'Mill' })
  // While the dataset is locked, deleting is refused with a message and the field must survive it.
  await page.evaluate(() => workspacePages.lockWells(true))
  await owner.tap()
  await press(page, '删除')
  await expect(page.getByText('这些数据已锁定')).toBeVisible()
  await page.evaluate(() => workspacePages.lockWells(false))
  // The row is still chosen after the refusal, so deleting works at once without another tap.
  await press(page, '删除')
  await expect(owner).toHaveCount(0)
  // The objects outlive their only listed field and are left with nothing in them.
  expect(await wells()).toEqual([{}, {}, {}])
})

test('what was chosen for one thing goes over to no other that its page is opened with', async ({ page }) => {
  const name = page.getByRole('textbox', { name: 'Name' })
  await page.evaluate(() => workspacePages.go('LayerAttributeObj', { filter: 'OvID=1' }))
  // Typed but never confirmed, so it must not turn up with the next object.
  await name.fill('Mill')
  await page.evaluate(() => workspacePages.go('LayerAttributeObj', { filter: 'OvID=2' }))
  // Waits until the page shows object 2, otherwise the empty name could be checked on the page of
  // object 1.
  await expect(page.getByRole('textbox', { name: 'OvID' })).toHaveValue('2')
  await expect(name).toHaveValue('')

  const width = page.getByText(/^[\d.]+ mm$/)
  await page.evaluate(() => workspacePages.go('ThemeStyle'))
  await expect(width).toHaveText('0.4 mm')
  await press(page, '增加')
  await expect(width).toHaveText('0.5 mm')
  // The page is opened anew without confirming, so the width is back at 0.4 and the step of 0.1 is
  // forgotten.
  await page.evaluate(() => workspacePages.go('ThemeStyle'))
  await expect(width).toHaveText('0.4 mm')
})

test('a table says whose it is while its rows are still on their way', async ({ page }) => {
  const rows = page.getByRole('rowheader')
  await page.evaluate(() => workspacePages.go('LayerAttributeObj'))
  await expect(rows).toHaveCount(3)
  await page.evaluate(() => {
    // A dataset whose name is known but whose rows never arrive, which holds the page in its
    // loading state for as long as the check needs.
    const dataset = { getName: async () => 'Springs', toDatasetVector: () => new Promise(() => {}) }
    return workspacePages.go('LayerAttributeObj', { dataset })
  })
  await expect(page.getByText('Springs')).toBeVisible()
  // Those of the table before would be written into this one.
  await expect(rows).toHaveCount(0)
})

test('a field is described on a page of its own, which closes once the dataset has it', async ({ page }) => {
  await page.evaluate(() =>
    workspacePages.go('LayerAttributeAdd', {
      // Runs inside the browser, where the test's variables are out of reach. It leaves its mark
      // on the body, which is read as the attribute data-fields below.
      callBack: () => {
        document.body.dataset.fields = 'one more'
      },
    }),
  )
  // The dataset has that one.
  await page.getByRole('textbox', { name: '名称' }).fill('Name')
  await page.getByRole('textbox', { name: '别名' }).fill('Depth')
  await page.getByRole('radio', { name: '双精度' }).tap()
  await page.getByRole('radio', { name: '否' }).tap()
  await press(page, '确认')
  await expect(page.getByText('属性添加失败')).toBeVisible()
  // The page has stayed open after the refusal, so only the name needs changing; the other entries
  // are kept.
  await page.getByRole('textbox', { name: '名称' }).fill('Depth')
  await page.evaluate(() => workspacePages.lockWells(true))
  await press(page, '确认')
  await expect(page.getByText('这些数据已锁定')).toBeVisible()
  await page.evaluate(() => workspacePages.lockWells(false))
  // The third try goes through with nothing typed again, so the lock has cost none of the entries.
  await press(page, '确认')
  await expect(page.locator('body')).toHaveAttribute('data-fields', 'one more')
  // Once the field is made the page has closed by itself, and its button is gone with it.
  await expect(page.getByRole('button', { name: '确认' })).toHaveCount(0)

  // Given the data of an existing field, the same page edits that field, and its button now bears
  // another text.
  await page.evaluate(() =>
    workspacePages.go('LayerAttributeAdd', {
      data: { name: 'Depth', caption: 'Depth', type: 7, isRequired: false },
    }),
  )
  await page.getByRole('textbox', { name: '名称' }).fill('Reach')
  await press(page, '确定')
  await expect(page.getByText('设置成功')).toBeVisible()
  const first = () => page.evaluate(async () => (await workspacePages.valuesOfWells())[0])
  // Depth has become Reach and did not stay beside it.
  expect(await first()).toEqual({ Name: null, Reach: null })

  await page.evaluate(() => workspacePages.openSelected([1], 1))
  // A comma is taken as the decimal sign, so 13,5 is stored as the number 13.5 and not as text or
  // 135.
  await page.getByRole('textbox', { name: 'Reach' }).fill('13,5')
  await press(page, '确定')
  await expect.poll(first).toEqual({ Name: null, Reach: 13.5 })
})

/**
 * Answers with the kinds of shapes the analysis has drawn on the map, an empty list when there are
 * none.
 */
const drawn = (page: Page) => page.evaluate(() => workspacePages.drawn())

test('zones and overlays of what is chosen, and nothing is left of one that fails', async ({ page }) => {
  await page.evaluate(() => workspacePages.showTools('analyst'))
  // Pressed before anything is set, which has to bring a message and no result.
  await press(page, '分析')
  await expect(page.getByText('请设置缓冲区分析')).toBeVisible()
  await press(page, '设置')
  await press(page, '缓冲数据')
  await press(page, 'Parcels@Field')
  await press(page, '确定')
  await press(page, '分析')
  await expect.poll(() => drawn(page)).toEqual(['Polygon'])
  await press(page, '清除')
  // Clearing has to finish before the overlay begins, so that no zone is left over from the first
  // part.
  await expect.poll(() => drawn(page)).toEqual([])

  await page.getByRole('tab', { name: '叠加分析' }).tap()
  await press(page, '设置')
  await page.getByRole('radio', { name: '面/面叠加' }).tap()
  // Both buttons bear the same text, so the index tells them apart: Parcels goes to the first,
  // Zones to the second.
  for (const [row, dataset] of ['Parcels', 'Zones'].entries()) {
    await page.getByRole('button', { name: '面图层', exact: true }).nth(row).tap()
    await page.getByRole('group', { name: 'Field' }).getByRole('button', { name: dataset }).tap()
  }
  await press(page, '确定')
  await press(page, '分析')
  await expect.poll(() => layers(page)).toContain('clip@Field')
  // The full list shows that the overlay left its result and nothing else, no half-made dataset
  // beside it.
  expect(await datasets(page)).toEqual(['Parcels', 'Wells', 'Zones', 'clip'])
})

test('a way through a network leads between places that were pressed long', async ({ page }) => {
  await page.evaluate(() => workspacePages.showTools('analyst'))
  await page.getByRole('tab', { name: '网络分析' }).tap()
  await press(page, '路径分析')
  const places = await page.evaluate(() => workspacePages.buildNetwork())
  await press(page, '设置')
  await page.getByRole('button', { name: 'ways' }).tap()
  await expect(page.getByText('加载数据成功')).toBeVisible()
  for (const [count, place] of places.entries()) {
    // A press of 900 ms on one spot counts as a long one, which sets a place. Waiting for each to
    // be drawn keeps the two from running together.
    await stroke(page, [place], 900)
    await expect.poll(() => drawn(page)).toHaveLength(count + 1)
  }
  await press(page, '分析')
  // The way follows its two ends. Its kind is matched by part of the word, so a line of several
  // pieces passes as well.
  await expect.poll(() => drawn(page)).toEqual(['Point', 'Point', expect.stringContaining('LineString')])

  await page.getByRole('tab', { name: '追踪分析' }).tap()
  // Changing to tracing removes the places and the way of the former analysis.
  await expect.poll(() => drawn(page)).toEqual([])
  await press(page, '设置')
  await page.getByRole('button', { name: 'ways' }).tap()
  await expect(page.getByRole('button', { name: 'ways' })).toHaveCount(0)
  // The press is repeated until a point is drawn, as nothing on the screen tells when the network
  // is ready to take one.
  await expect
    .poll(async () => {
      await stroke(page, [places[0]!], 900)
      return drawn(page)
    })
    .toContain('Point')
  await press(page, '下游追踪')
  await expect.poll(() => drawn(page)).toContain('LineString')
})

test('a layer gets its themes, and a class another colour', async ({ page }) => {
  const themes = () => page.evaluate(() => workspacePages.themes())
  await page.evaluate(() => workspacePages.go('ThemeEntry'))
  await press(page, '单值专题图')
  await expect(page.getByRole('row')).toHaveCount(3)
  await press(page, '添加')
  // Adds a class for a value typed by hand, so the table grows by one row.
  await page.getByRole('dialog').getByRole('textbox').fill('7')
  await page.getByRole('dialog').getByRole('button').last().tap()
  await expect(page.getByRole('row')).toHaveCount(4)
  await press(page, '确定')
  await expect.poll(themes).toEqual(['unique'])
  await page.evaluate(() => workspacePages.editTheme('单值专题图'))
  // Opened again, the theme still lists the added value, so it was stored with the theme and not
  // just shown.
  await expect(page.getByRole('textbox', { name: '单值' }).last()).toHaveValue('7')
  await press(page, '返回')

  await press(page, '分段设色专题图')
  await page.getByRole('button', { name: '风格' }).first().tap()
  // The first press confirms the style of the class, the second the theme as a whole.
  await press(page, '确定')
  await press(page, '确定')
  await expect.poll(themes).toEqual(['range', 'unique'])
  await press(page, '标签专题图')
  const larger = page.getByRole('status').filter({ hasText: '11' })
  // Presses the button again until the size reads 11. Each try waits a second at most, so a press
  // that came too early is followed by another.
  await expect(async () => {
    await press(page, '增加')
    await expect(larger).toBeVisible({ timeout: 1000 })
  }).toPass()
  await press(page, '确定')
  await expect.poll(themes).toContain('label')
  await page.evaluate(() => workspacePages.editTheme('标签专题图'))
  // The larger size has been kept in the theme and is shown when it is edited again.
  await expect(larger).toBeVisible()
  await press(page, '返回')

  await press(page, '返回')
  await page.evaluate(async () => {
    await workspacePages.group('G', ['Parcels@Field', 'Wells@Field'])
    // This time the themes are made for a layer that lies in a group.
    await workspacePages.go('ThemeEntry', { isThemeLayer: true })
  })
  await press(page, '标签专题图')
  await press(page, '确定')
  // Looks at the last four only, since the themes made before stand in front. The new one has
  // taken the place of the Parcels layer within the group and carries a name of its own.
  await expect
    .poll(async () => (await layers(page)).slice(-4))
    .toEqual(['G', 'Parcels#4@Field Parcels@Field', 'Wells@Field', 'Parcels@Other'])
})

test('a touch of the map is collected into the edited layer', async ({ page }) => {
  await page.evaluate(() => workspacePages.showTools('collection'))
  await press(page, '开始采集')
  // Touching and submitting are repeated together until a fourth object is there, because the
  // first touch can come before collecting is ready. That may add more than one, so the check asks
  // for more than 3.
  await expect
    .poll(async () => {
      await page.touchscreen.tap(150, 90)
      await press(page, '提交')
      return page.evaluate(() => workspacePages.wells())
    })
    .toBeGreaterThan(3)
})

const show = (page: Page, name: Parameters<WorkspacePages['showView']>[0]) =>
  page.evaluate((each) => workspacePages.showView(each), name)

test('the edited layer brings its operations, of which one is active, and a hidden drawer comes back', async ({
  page,
}) => {
  await page.evaluate(() => workspacePages.showTools('data_edit'))
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // Asks the map what a finger on it would do now, so the buttons are compared with the real
  // state.
  const fingers = () => page.evaluate(() => workspacePages.fingersDo())
  await button('编辑节点').tap()
  await expect(button('编辑节点')).toHaveAttribute('aria-pressed', 'true')
  await expect.poll(fingers).toBe(Action.VERTEXEDIT)
  await page.evaluate(() => workspacePages.callPopList('select'))
  // Choosing another operation from outside must release the button too, or the toolbar would show
  // two as active.
  await expect(button('编辑节点')).toHaveAttribute('aria-pressed', 'false')
  expect(await fingers()).toBe(Action.SELECT)
  await page.evaluate(() => workspacePages.callPopList('addNode'))
  expect(await fingers()).toBe(Action.VERTEXADD)
  await page.getByRole('tab', { name: '点编辑' }).tap()
  // Merging areas makes no sense for points, so it leaves the list while moving stays.
  await expect(button('合并面')).toHaveCount(0)
  await expect(button('移动')).toBeVisible()

  await page.evaluate(() => workspacePages.showSetting('route'))
  await expect(page.getByRole('heading', { name: '参数设置' })).toBeVisible()
  await button('取消').tap()
  await expect(page.getByRole('heading', { name: '参数设置' })).toHaveCount(0)

  await page.evaluate(() => workspacePages.showTools(''))
  await show(page, 'toolbars')
  const { height } = page.viewportSize()!
  // A place on the upper edge of the drawer, from which the stroke pulls it down to 20 pixels
  // above the bottom of the screen.
  const edge = { x: 195, y: height - 185 }
  await stroke(page, [edge, { ...edge, y: height - 20 }], 100)
  await expect(button('新建图层')).toHaveCount(0)
  // With the drawer gone, a button remains by which it can be brought back.
  await expect(button('Tools').locator('img')).toBeVisible()
  await button('Tools').tap()
  await expect(button('新建图层')).toBeVisible()
  await button('显示密码').tap()
  // Showing the password turns the field into an ordinary one, seen by its type.
  await expect(page.getByPlaceholder('Portal')).not.toHaveAttribute('type', 'password')
  // What its listener answers ends nothing when the drawer goes.
  await show(page, 'map')
  // The next view is fully there, so taking the drawer away has not broken the page.
  await expect(page.getByText('4 – 7')).toBeVisible()
})

test('legend, layers and scale of the map, charts beside it, and symbols to draw with', async ({ page }) => {
  await show(page, 'map')
  await expect(page.getByText('4 – 7')).toBeVisible()
  // The length on the scale depends on the screen, so only its form is checked: a whole number of
  // metres.
  await expect(page.getByText(/^\d+ m$/)).toBeVisible()
  await page.getByRole('checkbox', { name: 'Wells@Field' }).tap()
  await expect(page.getByRole('checkbox', { name: 'Wells@Field' })).not.toBeChecked()

  await show(page, 'charts')
  // Charts are pictures, so their accessible names are what can be read. They have to carry the
  // figures, as in 5 of 10 trees giving 50 %.
  for (const name of [
    'Depth: Wells January 12, Wells May 30',
    'River: Level 3.1 3.4',
    'Trees: Oak 5 (50 %)',
    'Pressure: 6.5 (0 – 10)',
  ])
    await expect(page.getByRole('img', { name })).toBeVisible()

  await show(page, 'plots')
  await press(page, '14')
  // The symbol has to be active before the map is touched, otherwise the touch would place
  // nothing.
  await expect.poll(() => page.evaluate(() => workspacePages.isPlotting())).toBe(true)
  await page.touchscreen.tap(150, 200)
  expect(await page.evaluate(() => workspacePages.submit())).toBe(true)
  // Submitting has put the symbol into a layer whose name contains PlotEdit_; the rest of the name
  // is left open.
  expect(await layers(page)).toContainEqual(expect.stringContaining('PlotEdit_'))
})

test('a workspace is saved, copied beside itself and closed', async ({ page }) => {
  await show(page, 'workspace')
  await press(page, 'Works.ovwu')
  for (const [list, name] of [
    ['数据源', 'Other'],
    ['地图', 'Legacy'],
  ] as const) {
    await press(page, list)
    await expect(page.getByRole('listitem').filter({ hasText: name }).first()).toBeVisible()
    await press(page, '返回')
  }
  // Waits for the message with the given text and closes it, since it would cover the buttons
  // needed next.
  const answer = async (text: string) => {
    await expect(page.getByRole('alertdialog', { name: text })).toBeVisible()
    await page.getByRole('button', { name: 'OK' }).tap()
  }
  await press(page, '新建数据源')
  await page.getByRole('textbox', { name: '数据源名称' }).fill('Plan')
  await page.getByRole('combobox', { name: '文件类型' }).selectOption('Google KML 文件')
  // The same form is saved twice. The first time the file is made, the second time its own name is
  // in the way.
  for (const outcome of ['新建文件成功', '此名称已存在,请重新输入']) {
    await press(page, '保存')
    await answer(outcome)
  }
  // One step back leaves the form, the other the list of datasources.
  await press(page, '返回')
  await press(page, '返回')
  await press(page, '保存')
  await answer('保存工作空间成功')
  const saveAs = async (name: string) => {
    await press(page, '另存')
    await page.getByRole('textbox', { name: '工作空间名称' }).fill(name)
    await press(page, '保存')
  }
  await saveAs('Copy')
  // After a copy the page returns to the management of the workspace. Trying the same name again
  // is then refused.
  await expect(page.getByRole('heading', { name: '工作空间管理' })).toBeVisible()
  await saveAs('Copy')
  await answer('此名称已存在,请重新输入')
  await press(page, '取消')
  await press(page, '关闭')
  // Once closed, the workspace gives way to one without a name.
  await expect(page.getByRole('button', { name: '未命名工作空间' })).toBeVisible()
})

test('an English user reads English, also where callers name a page or a tool in Chinese', async ({
  page,
}) => {
  await page.evaluate(async () => {
    // The language is set before the tools appear, so their texts are made in English from the
    // start.
    await workspacePages.speak('EN')
    await workspacePages.showTools('analyst')
  })
  await page.getByRole('tab', { name: 'Overlay Analysis' }).tap()
  await press(page, 'Analyze')
  await expect(page.getByText('Please set the overlay analysis first')).toBeVisible()
  await show(page, 'workspace')
  await expect(page.getByRole('button', { name: 'Save as' })).toBeVisible()
  // The caller still passes the Chinese title. The page has to recognise the kind of theme by it
  // and yet show its name in English.
  await page.evaluate(() => workspacePages.go('ThemeEdit', { title: '单值专题图' }))
  await expect(page.getByText('Unique Values Map')).toBeVisible()
  await expect(page.getByRole('row')).toHaveCount(3)
})
