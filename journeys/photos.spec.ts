/*
 * Follows photos and films from the camera or the album to the map, through restarts and removal.
 * Each test makes a map of its own and works through the `app` and `map` fixtures, with a camera
 * put in by script and a fixed position, so that places can be compared with exact numbers. What
 * the screen shows is checked first, and in two tests the stored objects are read as well.
 * `filmAsOnIPhones` changes the browser's media functions for the one test that adds it.
 */
import { taggedPicture } from '../src/engine/media/testPicture'
import type { App } from './fixtures/app'
import { expect, test } from './fixtures/land'
import { testCamera } from './fixtures/testCamera'

const marks = 'Label/Label_Customer#.pqb'

test.beforeEach(async ({ context }) => {
  // A script of this kind runs when a page loads, so it is added before a test begins to use the
  // application.
  await context.addInitScript(testCamera)
  await context.grantPermissions(['geolocation'])
  // Photos taken here are expected at this place: the first test reads it back as [0.005, 0.002],
  // longitude first.
  await context.setGeolocation({ longitude: 0.005, latitude: 0.002, accuracy: 4 })
})

test('a photo stands on the map where it was taken, with its name, after a restart, too @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  await app.tap('Tools')
  await app.picture('tools')
  await app.tap('Camera')
  await expect(app.control('Take photo')).toBeEnabled()
  await app.settled()
  await app.picture('camera')
  await app.tap('Take photo')
  await expect(app.control('Confirm')).toBeVisible()
  await app.settled()
  await app.picture('review')
  await app.tap('Confirm')
  await app.says('Collect Success')
  // Until it gets a name, the photo is called by the time it was taken, so the pattern asks only
  // for the form of a date.
  const photo = app.page.getByRole('button', { name: /^20\d\d-\d\d-\d\d \d/ }).and(app.inReach)
  await expect(photo).toBeVisible()
  await app.settled()
  await app.picture('callout')
  await app.press(photo)
  await app.press(app.page.getByRole('button', { name: /^Name/ }))
  await app.field().fill('Pump 7')
  await app.picture('name')
  await app.tap('Confirm')
  await expect(app.page.getByText('Pump 7')).toBeVisible()
  await app.settled()
  await app.picture('edit')
  await app.tap('Save')
  await app.says('Saved Successfully')

  // From here on everything has to come from what was stored, as the application starts anew.
  await app.restart()
  await map.open()
  await expect(app.control('Pump 7')).toBeVisible()
  await app.tap('Attribute')
  await expect(app.page.getByText('Pump 7').and(app.inReach)).toBeVisible()
  await app.picture('table')
  await app.press(app.page.getByText('View', { exact: true }).and(app.inReach))
  await app.press(app.page.getByRole('button', { name: /jpg$/ }).and(app.inReach))
  await app.picture('viewer')
  expect(await map.stored(marks, 'Default_Tagging')).toMatchObject([
    { geometry: { coordinates: [0.005, 0.002] } },
  ])
})

test('a film joins the photos of a place, and what was removed stays away', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  await app.tap('Tools')
  await app.tap('Camera')
  await expect(app.control('Take photo')).toBeEnabled()
  await app.tap('Take photo')
  await app.tap('Confirm')
  const photo = () => app.page.getByRole('button', { name: /^20\d\d-\d\d-\d\d \d/ }).and(app.inReach)
  await app.press(photo())
  await app.tap('Add files')
  await app.picture('sources')
  await app.tap('Take photo')
  await expect(app.control('Take photo')).toBeEnabled()
  await app.tap('Video')
  await app.tap('Begin')
  // The clock shows the time that is left, so it reads fifty-odd seconds soon after the start.
  // Waiting for it also makes sure that filming has begun before the back key ends it.
  await expect(app.page.getByRole('timer')).toHaveText(/00:5\d/)
  await app.picture('filming')
  // As a swipe, the key ends the film alone.
  await map.backKey()
  await expect(app.control('Confirm')).toBeVisible()
  await app.picture('film')
  await app.tap('Confirm')
  const film = () => app.page.getByRole('button', { name: /webm$/ }).and(app.inReach)
  // The finished film shows its length instead, and 00:00 would fail.
  await expect(film()).toContainText(/00:0[1-9]/)
  const first = () => app.page.getByRole('button', { name: /jpg$/ }).and(app.inReach)
  // Held for 700 ms, as a long press brings up the keys for deleting.
  await first().click({ delay: 700 })
  await app.picture('deleting')
  // A second tap meets nothing: the film takes a moment to be looked at anew.
  await app.settled()
  await app.page.getByRole('button', { name: /^Delete .*jpg$/ }).dblclick()
  await app.tap('Complete')
  // Whoever leaves without a thought is asked, and can stay.
  await map.backKey()
  await app.tap('Cancel')
  await expect(film()).toBeVisible()
  await map.backKey()
  await app.press(app.page.getByRole('menuitem', { name: 'Save', exact: true }))
  await app.says('Saved Successfully')
  await expect(photo()).toBeVisible()
  await app.restart()
  await map.open()
  await app.press(photo())
  // Both halves of the change must have lasted: the film is still there and the photo is not.
  await expect(film()).toContainText(/00:0[1-9]/)
  await expect(first()).toHaveCount(0)
  await app.picture('again')
  await app.press(film())
  await app.picture('viewer')
  await map.backKey()
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
  await map.backKey()
  await expect(app.control('Mark')).toBeVisible()

  // With the last object that shows it a film goes, once nothing can be undone any more.
  await app.tap('Mark')
  await app.tap('Edit Object')
  await map.tapAt([0.005, 0.002])
  await map.use('Delete')
  await expect(photo()).toHaveCount(0)
  // Gives undefined if there is no such folder, which neither check below would accept.
  const kept = async () => (await app.files.list('/Quorvi/User/Customer/Data/Media'))?.length
  // The object is gone from the map, but its files must stay as long as the deletion can be
  // undone.
  expect(await kept()).toBeGreaterThan(0)
  await map.use('Cancel')
  await app.settled()
  await app.picture('deleted')
  await map.back()
  // The files go some time after the map is left, hence the repeated look.
  await expect.poll(kept).toBe(0)
})

/** Records as an iPhone does, loads of a film only what somebody goes to, and keeps the microphone to itself. */
function filmAsOnIPhones(): void {
  // Leaves MP4 as the only kind the page may choose, which is why the film's name ends in "mp4"
  // below.
  MediaRecorder.isTypeSupported = (kind) => kind === 'video/mp4'
  const { addEventListener } = HTMLVideoElement.prototype
  // Drops listeners for "loadeddata" without a word and passes all others on with their own
  // element. Code that waits for this event alone would wait forever.
  HTMLVideoElement.prototype.addEventListener = function (this: HTMLVideoElement, ...given: unknown[]) {
    if (given[0] !== 'loadeddata') Reflect.apply(addEventListener, this, given)
  }
  const { getUserMedia } = navigator.mediaDevices
  // Any request that includes sound is refused, while one for the picture alone goes through. The
  // page has to ask again without sound to film at all.
  navigator.mediaDevices.getUserMedia = async (wanted) => {
    if (wanted?.audio) throw new DOMException('The user has refused', 'NotAllowedError')
    return getUserMedia(wanted)
  }
}

test("an iPhone's film has its picture and its length; one that can't begin says why", async ({
  app,
  context,
  map,
  viewport,
}) => {
  await context.addInitScript(filmAsOnIPhones)
  await map.make('Map View', 'MAP_EDIT', viewport!)
  await app.tap('Tools')
  await app.tap('Camera')
  await app.tap('Video')
  // The first call keeps the real recorder in `window.recorder`. The default counts only while
  // nothing is kept there, so a later call with true finds the real one although `MediaRecorder`
  // itself is undefined by then.
  const setRecorder = (isThere: boolean) =>
    app.page.evaluate((isThere) => {
      const { recorder = MediaRecorder } = window as { recorder?: typeof MediaRecorder }
      Object.assign(window, { recorder, MediaRecorder: isThere ? recorder : undefined })
    }, isThere)
  await setRecorder(false)
  await app.tap('Begin')
  await app.says("This browser can't record films")
  await app.picture('none')
  await setRecorder(true)
  await app.tap('Begin')
  await app.says('this film has no sound')
  await expect(app.page.getByRole('timer')).toHaveText(/00:5\d/)
  await app.picture('silent')
  await app.tap('Stop')
  await app.tap('Confirm')
  const film = app.page.getByRole('button', { name: /^20\d\d-\d\d-\d\d \d/ }).and(app.inReach)
  // The callout has to show a picture of the film even though "loadeddata" was never heard.
  await expect(film.locator('div').first()).toHaveCSS('background-image', /blob:/)
  await app.settled()
  await app.picture('callout')
  await app.press(film)
  // A starved recorder loses the end of so short a film.
  await expect(app.page.getByRole('button', { name: /mp4$/ })).toContainText(/00:0\d/)
  await app.picture('edit')
})

async function choosePictures(app: App, pictures: { name: string; buffer: Buffer }[]): Promise<void> {
  // The wait begins before the tap that opens the chooser, since the event could otherwise pass
  // unnoticed. It is awaited only after the tap.
  const chooser = app.page.waitForEvent('filechooser')
  await app.press(app.page.getByText('Choose from album'))
  await (await chooser).setFiles(pictures.map((picture) => ({ ...picture, mimeType: 'image/jpeg' })))
  await app.press(app.page.getByRole('button', { name: /^Add \(/ }))
}

test('a tour joins the pictures of a day by their way; one picture is none', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  // The picture is drawn in the page, which has a canvas, and comes back as a plain list of
  // numbers that can cross over to the test.
  const content = await app.page.evaluate(async () => {
    const canvas = new OffscreenCanvas(80, 60)
    canvas.getContext('2d')!.fillRect(0, 0, 40, 60)
    const jpeg = await canvas.convertToBlob({ type: 'image/jpeg' })
    return [...new Uint8Array(await jpeg.arrayBuffer())]
  })
  // All pictures share one file name, so they differ only in the place and time written into them.
  const taken = (place: [number, number], time: string) => ({
    name: 'DSC_0001.jpg',
    buffer: Buffer.from(taggedPicture(place, `2027:01:31 ${time}`, Uint8Array.from(content))),
  })
  await app.tap('Tools')
  const begin = async (name: string) => {
    await app.tap('Tour')
    await app.field().fill(name)
    await app.tap('Confirm')
  }
  await begin('Alone')
  await choosePictures(app, [taken([0.001, 0], '09:00:00')])
  await app.says('You have to select two medias at least')
  await begin('Visit')
  // Given out of order, at 12, 8 and 10 o'clock. The line has to follow the time, so `way` below
  // begins with the second picture, goes on to the third and ends with the first.
  await choosePictures(app, [
    taken([0.009, 0.001], '12:00:00'),
    taken([0.001, 0.001], '08:00:00'),
    taken([0.005, 0.008], '10:00:00'),
  ])
  await app.says('Visit')
  await expect(app.page.getByRole('button', { name: '2027-01-31 10:00:00' })).toBeVisible()
  await app.settled()
  await app.picture('tour')
  await app.tap('Tools')
  await app.tap('Camera')
  await app.tap('Choose from album')
  // The bare picture carries no place, so the application falls back on the present position and
  // says so.
  await choosePictures(app, [{ name: 'scan.jpg', buffer: Buffer.from(content) }])
  await app.says('it stands where you are now')
  const objects = await map.stored(marks, 'Visit')
  // Six digits allow a difference of less than 0.0000005 in each coordinate.
  const near = ([x, y]: number[]) => [expect.closeTo(x!, 6), expect.closeTo(y!, 6)]
  const way = [
    [0.001, 0.001],
    [0.005, 0.008],
    [0.009, 0.001],
  ]
  // The line is the last object in the dataset of the tour.
  expect(objects.at(-1)?.geometry).toEqual({ type: 'LineString', coordinates: way.map(near) })
  // The tour with a single picture was refused, so there must be nothing to read under its name.
  await expect(map.stored(marks, 'Alone')).rejects.toThrow()
})
