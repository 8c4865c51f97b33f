/*
 * Checks that unpackKml measures an archive by its declared size and by what really comes out,
 * using a small real archive whose declared size is overwritten.
 */
import { expect, test } from 'vitest'
import { packKml, unpackKml } from './packedKml'

/** The declared size of an archive's only file stands 24 bytes into its entry in the directory. */
async function claiming(size: number): Promise<Blob> {
  const bytes = await packKml(new Blob(['<kml/>']))
  const entry = Buffer.from(bytes).lastIndexOf('PK\x01\x02', undefined, 'latin1')
  new DataView(bytes.buffer).setUint32(entry + 24, size, true)
  return new Blob([bytes as Uint8Array<ArrayBuffer>])
}

// The free room is 1e6 bytes: 3e8 also exceeds the limit of 2 ** 28, 2e6 only the room, and 2 is
// less than the 6 bytes that come out.
test.each([
  ['would fill the device', 3e8, { code: 'too-large' }],
  ['needs more than is free', 2e6, { code: 'no-room' }],
  ['unpacks to more than it says', 2, { name: 'Damaged' }],
])('a packed file that %s is refused', async (_, size, failure) => {
  await expect(unpackKml(await claiming(size), 1e6, () => {})).rejects.toMatchObject(failure)
})

test('all texts of a packed file are read', async () => {
  const texts: string[] = []
  await unpackKml(await claiming(6), 1e6, (block) => texts.push(new TextDecoder().decode(block)))
  expect(texts).toEqual(['<kml/>'])
})
