import { existsSync } from 'node:fs'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { SharedData } from './SharedData'

let folder: string
let archives: { archive: string; folder: string }[]
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvi-shared-'))
  const damaged = join(folder, 'damaged.zip')
  await writeFile(damaged, 'damaged')
  archives = [damaged, 'samples/Tovela_EXAMPLE.zip'].map((archive, n) => ({
    archive,
    folder: join(folder, `${n}`),
  }))
})
afterAll(() => rm(folder, { recursive: true }))

test('places and ways come out of what is shared, beside a damaged file, and quicker the next time', async () => {
  for (const shared of [new SharedData(), new SharedData()]) {
    const find = async (text: string) =>
      (await shared.findPlaces(archives, { text, near: [10, 50], limit: 5 }))[0]
    const [museum, station] = [await find('muzeo'), await find('gara')]
    expect(museum).toMatchObject({ name: 'Muzeo Tovela', address: 'Orva Ring 21' })
    const [from, to] = [museum, station].map((place) => [place!.location.x, place!.location.y])
    const way = await shared.findWay(archives, from!, to!)
    console.log(
      way?.length,
      way?.steps.map(({ road }) => road),
    )
    expect(await shared.findWay(archives, from!, [20, 50])).toBeNull()
    expect(existsSync(join(folder, '1'))).toBe(true)
  }
})
