/*
 * Presses the back key without a browser: the popstate listener is caught by a stub and called by
 * hand.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { backKey } from './backKey'

afterEach(() => vi.unstubAllGlobals())

test('a dialog that fails at the back key closes neither the page below it nor the application', () => {
  const heard = new Map<string, () => void>()
  const history = { state: '', forward: vi.fn(), back: vi.fn() }
  vi.stubGlobal('history', history)
  vi.stubGlobal('addEventListener', (event: string, listener: () => void) => heard.set(event, listener))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const closePage = vi.fn(() => true)
  backKey.listen(closePage)
  // Added last, so it is asked first; its error counts as an answer of true, which ends the round
  // before closePage.
  const end = backKey.listen(() => {
    throw new Error('broken')
  })
  heard.get('popstate')!()
  expect(history.forward).toHaveBeenCalledOnce()
  expect(closePage).not.toHaveBeenCalled()
  end()
  heard.get('popstate')!()
  expect(closePage).toHaveBeenCalledOnce()
})
