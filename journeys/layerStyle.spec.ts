/*
 * Restyles layers of several kinds by touch and judges the result by comparing what the map has
 * drawn. The helpers follow one order: restyle() opens the tools for a layer, slide() or choose()
 * changes something, and end() leaves them by Cancel or Commit. Each round takes its own picture
 * beforehand, as the changes pile up, and the last picture serves for undo, redo and reopening.
 */
import { expect, test } from './fixtures/looksMap'

test('every kind of layer is restyled by finger; Cancel gives all back, Commit is kept', async ({
  app,
  map,
}) => {
  await map.make()
  async function openMenu() {
    // Pressed only while the list is hidden, since a second press on Menu could close it.
    if (!(await app.page.getByRole('listbox').isVisible())) await app.press(map.tool('Menu'))
  }
  async function restyle(layer: string, isByMenu = false) {
    await app.tap('Layer')
    await app.tap(`${isByMenu ? 'Menu' : 'Layer Style'} ${layer}`)
    if (isByMenu) await app.tap('Layer Style')
    await expect(map.tool('Commit')).toBeInViewport()
  }
  async function slide(name: string) {
    await openMenu()
    await app.tap(name)
    await expect(app.page.getByRole('slider', { name })).toBeVisible()
    await map.drag(60)
  }
  async function choose(panel: string, choice: string) {
    await openMenu()
    await app.tap(panel)
    await app.press(app.control(choice).first())
  }
  async function end(how: 'Cancel' | 'Commit') {
    await app.press(map.tool(how))
    await expect(map.tool('Create')).toBeInViewport()
  }

  const before = await map.painted()
  await restyle('Roads')
  await slide('Line Width')
  await choose('Color', '#FF0000')
  await expect.poll(() => map.drawn()).not.toBe(before)
  await end('Cancel')
  await expect.poll(() => map.drawn()).toBe(before)

  for (const [layer, change, isByMenu] of [
    ['Roads', () => slide('Line Width')],
    ['Trees', () => choose('Color', '#FF0000')],
    ['Parcels', () => choose('Foreground', '#FF0000'), true],
    ['Names', () => choose('Font', 'Bold')],
    ['Relief', () => slide('Brightness')],
  ] as const) {
    const last = await map.painted()
    await restyle(layer, isByMenu)
    await change()
    await end('Commit')
    // The layer's name is the message of the check, so a failure tells which round of the loop it
    // was.
    await expect.poll(() => map.drawn(), layer).not.toBe(last)
  }
  const after = await map.painted()
  await app.tap('Undo')
  const step = (name: string) => app.press(app.page.getByRole('dialog').getByRole('button', { name }))
  await step('Undo')
  await expect.poll(() => map.drawn()).not.toBe(after)
  await step('Redo')
  await expect.poll(() => map.drawn()).toBe(after)
  await map.backKey()
  await app.tap('Start')
  await app.tap('Save Map')
  await app.says('Saved Successfully')
  await map.reopen('Thematic Map')
  await expect.poll(() => map.drawn()).toBe(after)
})
