/*
 * Checks that a slow switch of receivers can't undo a later one.
 */
import { expect, test } from 'vitest'
import { fakeService } from './fakeService'
import { OLocation } from './OLocation'

test('of two receivers chosen right after each other the later one is used', async () => {
  let name = ''
  const used: string[] = []
  let hungUp = () => {}
  // The first closing waits for `hungUp`, the second ends at once. "Slow" therefore opens last,
  // but by then the name is "Quick".
  const ends = [new Promise<void>((resolve) => (hungUp = resolve)), Promise.resolve()]
  fakeService('OLocation', {
    closeGPS: () => ends.shift(),
    setDeviceName: (chosen: string) => {
      name = chosen
    },
    openGPS: () => used.push(name),
  })
  const first = OLocation.changeDevice('Slow')
  await OLocation.changeDevice('Quick')
  hungUp()
  await first
  expect(used.at(-1)).toBe('Quick')
})
