/*
 * Tests the shelf against a single file held in memory, whose writing can be made to fail, and
 * checks that `webAddress` throws for addresses that are no web page.
 */
import { expect, test } from 'vitest'
import type { Thing } from '../ar/things/types'
import { webAddress } from '../ar/things/webAddress'
import { ThingShelf } from './ThingShelf'

const well = (id: string): Thing => ({
  id,
  kind: 'text',
  content: 'Well',
  lon: 10,
  lat: 50,
  height: 1,
  heading: 0,
})

test('what is placed and removed at once is kept, and what the device refuses is not taken for kept', async () => {
  let text = ''
  let isFull = false
  const files = {
    exists: async () => text !== '',
    readText: async () => text,
    async write(_: string, next: unknown) {
      if (isFull) throw new Error('no room')
      text = String(next)
    },
  }
  const shelf = new ThingShelf('/account', files)
  // None of the three waits for another here, so "a" goes only if the removal builds on the
  // placing before it.
  await Promise.all([shelf.put(well('a')), shelf.put(well('b')), shelf.remove('a')])
  isFull = true
  await expect(shelf.put(well('c'))).rejects.toThrow('no room')
  isFull = false
  await shelf.put(well('d'))
  // A new shelf has nothing in memory and shows what was really written.
  const kept = await new ThingShelf('/account', files).all()
  expect(kept.map(({ id }) => id)).toEqual(['b', 'd'])
})

test.each([
  'javascript:alert(1)//http://a.b',
  'file:///etc/passwd',
  'data:text/html,x',
  'blob:http://a.b/1',
  '',
])('no web page stands at %j', (address) => expect(() => webAddress(address)).toThrow())
