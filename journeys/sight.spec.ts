/*
 * Tries out the recognition of pictures in a real page: arm gestures, models a user brings along,
 * and models fetched from a service. Fixtures are read here and cross into the page as base64
 * text, since arguments of evaluate must be serializable; the page's tools turn them back into
 * pictures or files. Answers return as plain values, and the checks are made on this side.
 */
import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { SightTools } from './pages/sight'

declare const sightTools: SightTools

const fixtures = join(import.meta.dirname, 'fixtures/models')
const base64 = async (name: string) => (await readFile(join(fixtures, name))).toString('base64')

test('arms say six things, and nothing while they hang', async ({ context }) => {
  const page = await openScript(context, 'sight.ts')
  for (const name of ['up', 'down', 'left', 'right', 'shrink', 'magnify', 'rest']) {
    const seen = await page.evaluate(
      async (photo) => {
        const picture = await sightTools.picture(photo)
        // Neither a missing pose nor a pose without a gesture says anything, and both count as
        // rest, which is what the photo of that name has to give.
        return (await sightTools.sight().pose(picture))?.gesture ?? 'rest'
      },
      await base64(`poses/${name}.jpg`),
    )
    expect(seen).toBe(name)
  }
})

test("a user's own models see what their labels say; a file that is none is refused, and the last one stays", async ({
  context,
}) => {
  const page = await openScript(context, 'sight.ts')
  const models = { boxes: await base64('boxes.tflite'), colours: await base64('colours.tflite') }
  const seen = await page.evaluate(async (models) => {
    const { files, finder, teller, sight, plain, fileOf } = sightTools
    const use = async (chosen: typeof finder, name: string, content: Blob | string) => {
      await files.write(`/${name}.tflite`, content)
      // The boxes' labels keep the leading "???" line, and the others drop its four characters.
      // Thus green is at index 2 for boxes but at index 1 for colours; a wrong offset would yield
      // a wrong name.
      await files.write(`/${name}.txt`, '???\nred\ngreen\nblue\n'.slice(name === 'boxes' ? 0 : 4))
      const paths = { ModelPath: `/${name}.tflite`, LabelPath: `/${name}.txt` }
      return chosen.use({ ModelType: 'ABSOLUTE_FILE_PATH', ...paths })
    }
    // The order matters: both good models are taken first, then the finder is offered a model for
    // the teller's work, a file cut to 900 bytes and a plain letter. What it finds afterwards must
    // still come from the boxes.
    const isUsed = [
      await use(finder, 'boxes', await fileOf(models.boxes)),
      await use(teller, 'colours', await fileOf(models.colours)),
      await use(finder, 'colours', await fileOf(models.colours)),
      await use(finder, 'damaged', (await fileOf(models.boxes)).slice(0, 900)),
      await use(finder, 'letter', 'Dear all, this is no model.'),
    ]
    const boxes = await sight().things(plain('#00FF00'), finder.own)
    const classes = await sight().classes(plain('#0000FF'), teller.own)
    return {
      isUsed,
      boxes: boxes.map((box) => [finder.nameOf(box.label), box.left, box.top, box.right, box.bottom]),
      likeliest: teller.nameOf(classes[0]!.label),
    }
  }, models)
  expect(seen.isUsed).toEqual([true, true, false, false, false])
  const [[name, ...sides]] = seen.boxes as [[string, ...number[]]]
  expect(name).toBe('green')
  // The model sees the picture between bars.
  expect(sides.map((side) => side.toFixed(2))).toEqual(['0.20', '0.23', '0.80', '0.77'])
  expect(seen.likeliest).toBe('blue')
})

test('a model that was downloaded is exactly the one that was published, or nothing of it stays', async ({
  context,
}) => {
  const page = await openScript(context, 'sight.ts')
  const archives = await page.evaluate(
    async (model) => {
      const { files, fileOf } = sightTools
      // Both archives are built at the same paths and differ only in their labels, so they are
      // packed one after the other. The bytes become an ordinary array to survive the way out of
      // the page.
      const pack = async (labels: string) => {
        await files.write('/packed/citycase.tflite', await fileOf(model))
        await files.write('/packed/citycase.txt', labels)
        await files.zip(['/packed/citycase.tflite', '/packed/citycase.txt'], '/packed.zip')
        const content = new Uint8Array(await (await files.content('/packed.zip')).arrayBuffer())
        return Array.from(content)
      }
      return { published: await pack('red\ngreen\nblue\n'), changed: await pack('Click here\n') }
    },
    await base64('colours.tflite'),
  )
  const digest = createHash('sha256').update(Buffer.from(archives.published)).digest('hex')
  // The download route reads this variable when a request comes in, so assigning it later changes
  // the answer without a new route.
  let given = archives.changed
  // Two entries carry the same file name, and only the second is by the expected publisher. As
  // only its download is answered here, choosing by file name alone would not do.
  await page.route('**/models/web/datas.json*', (route) =>
    route.fulfill({
      json: {
        content: [
          { id: 1, fileName: 'citycase.zip', userName: 'somebody' },
          { id: 2, fileName: 'citycase.zip', userName: 'quorvi.models' },
        ],
      },
    }),
  )
  await page.route('**/models/web/datas/2/download', (route) => route.fulfill({ body: Buffer.from(given) }))
  const fetchIt = () =>
    page.evaluate(async (digest) => {
      const { modelDownloads, fetchModel, hasModel, files, said } = sightTools
      // The service is moved to the page's own origin, where the routes above catch its requests.
      const service = `${location.origin}/models`
      Object.assign(modelDownloads, {
        ...{ service, publisher: 'quorvi.models', digests: { citycase: digest } },
      })
      const isFetched = await fetchModel('DUSTBIN_MODEL', 'citycase')
      // Lets work that is already queued run before looking for a left-over archive.
      await new Promise((resolve) => setTimeout(resolve))
      const isLeft = await files.exists('/Quorvi/Cache/citycase.zip')
      return { isFetched, isThere: await hasModel('citycase'), isLeft, said: said().at(-1) ?? '' }
    }, digest)
  // The changed archive doesn't match the digest of the published one, so neither the model nor
  // the zip may remain. The same call then succeeds with the right bytes.
  expect(await fetchIt()).toMatchObject({ isFetched: false, isThere: false, isLeft: false })
  given = archives.published
  expect(await fetchIt()).toMatchObject({ isFetched: true, isThere: true, isLeft: false })
})
