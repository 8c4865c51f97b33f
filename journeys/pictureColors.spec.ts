/*
 * Recolours a map from a two-coloured picture twice: the first time it is undone with Cancel, the
 * second time kept with Commit, saved and read back after a reopening. Both rounds compare what
 * `map.drawn()` gives with a state taken by `map.painted()`, so `before` has to be taken ahead of
 * the first round and `after` ahead of saving.
 */
import { expect, test } from './fixtures/looksMap'

test('a map takes on the colours of a picture, and has its own again after Cancel', async ({ app, map }) => {
  await map.make()
  // Half red, half yellow.
  const picture = await app.page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 64 })
    const context = canvas.getContext('2d')!
    for (const [color, left] of [
      ['#D02020', 0],
      ['#F0C000', 32],
    ] as const) {
      context.fillStyle = color
      context.fillRect(left, 0, 32, 64)
    }
    // A data URL has a header up to the comma; only the part behind it is base64 that
    // `Buffer.from` can decode below.
    return canvas.toDataURL('image/png').split(',')[1]!
  })
  async function takeColors() {
    await app.tap('Tools')
    await app.tap('AI Cartography')
    // The wait starts before the press, or a chooser that opens at once would be missed.
    const chooser = app.page.waitForEvent('filechooser')
    await app.press(app.page.getByText('Choose from album'))
    const buffer = Buffer.from(picture, 'base64')
    await (await chooser).setFiles([{ name: 'sunset.png', mimeType: 'image/png', buffer }])
    await app.press(app.page.getByRole('button', { name: /^Add \(/ }))
  }
  const before = await map.painted()
  await takeColors()
  await expect.poll(() => map.drawn()).not.toBe(before)
  await app.press(map.tool('Cancel'))
  await expect.poll(() => map.drawn()).toBe(before)

  await takeColors()
  await expect(map.tool('Commit')).toBeInViewport()
  await expect.poll(() => map.drawn()).not.toBe(before)
  await app.press(map.tool('Commit'))
  await expect(map.tool('Create')).toBeInViewport()
  const after = await map.painted()
  await app.tap('Start')
  await app.tap('Save Map')
  await app.says('Saved Successfully')
  await map.reopen('Thematic Map')
  await expect.poll(() => map.drawn()).toBe(after)
})
