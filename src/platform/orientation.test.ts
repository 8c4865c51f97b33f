/*
 * Fakes the screen, the window and the focus with `show`, then checks the settled size and which
 * way the window lies.
 */
import { expect, test, vi } from 'vitest'
import { orientation } from './orientation'
import { settledSize } from './windowSize'

/** How a device of fingers gives the window to the application. */
function show(screenType: string, width: number, height: number, isTyping = false) {
  vi.stubGlobal('screen', { orientation: { type: screenType } })
  vi.stubGlobal('window', { innerWidth: width, innerHeight: height })
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  vi.stubGlobal('document', { activeElement: { tagName: isTyping ? 'INPUT' : 'BODY' } })
}

// 507 by 820 is higher than wide, so the type of the screen doesn't matter. 412 by 380 is wider,
// and counts as upright only because the screen says "portrait".
test.each([
  ['a phone that lies across', 'landscape-primary', 844, 390, 'LANDSCAPE'],
  ['half of a tablet that lies across', 'landscape-primary', 507, 820, 'PORTRAIT'],
  ['half of a phone that is held upright', 'portrait-primary', 412, 380, 'PORTRAIT'],
])('the window on %s', (_, screenType, width, height, expected) => {
  show(screenType, width, height)
  expect(orientation.current()).toBe(expected)
})

// The order of the steps counts, as the settled height outlives a call: 350 right after typing
// still gives 700, while 350 after a fresh 700 is taken, and 600 by 350 lies across.
test('a keyboard changes neither sizes nor orientation, and a lower window does', () => {
  const after = (height: number, isTyping?: boolean) => {
    show('landscape-primary', 600, height, isTyping)
    return [settledSize().height, orientation.current()]
  }
  expect(after(700)).toEqual([700, 'PORTRAIT'])
  expect(after(350, true)).toEqual([700, 'PORTRAIT'])
  // The field is closed, and its keyboard is still there.
  expect(after(350)).toEqual([700, 'PORTRAIT'])
  expect(after(700)).toEqual([700, 'PORTRAIT'])
  expect(after(350)).toEqual([350, 'LANDSCAPE'])
})
