/*
 * Hands rejected work to `succeeds` and checks the answer, the toast's text and the logged error.
 */
import { expect, test, vi } from 'vitest'
import { HttpError } from '@/platform/http'
import { succeeds } from './whyFailed'

/**
 * `vi.mock` is moved above the imports, so what its factory uses must be hoisted too.
 */
const said = vi.hoisted(() => vi.fn())
vi.mock('./toast', () => ({ Toast: { show: said } }))

// Reasons are found by `code` or `name`, so plain errors carrying these will do. Where none is
// found, the title stands alone, without a second line.
test.each([
  ['a full device', Object.assign(new Error('x'), { code: 'no-room' }), /^Not saved\n.*no room left/],
  ['a full device, as the browser says it', new DOMException('x', 'QuotaExceededError'), /no room left/],
  ['a locked dataset', Object.assign(new Error('x'), { name: 'ReadOnly' }), /^Not saved\n.*locked/],
  ["a name that data can't have", Object.assign(new Error('x'), { name: 'BadName' }), /Invalid dataset name/],
  [
    'a road that somebody has deleted',
    Object.assign(new Error('x'), { name: 'NotFound' }),
    /no longer there/,
  ],
  ['a server out of reach', new HttpError('unreachable', 'x'), /^Not saved\n./],
  ['what nobody has words for', new Error('x'), /^Not saved$/],
  ['nothing at all', undefined, /^Not saved$/],
])('what fails for %s says so, and the log has the reason', async (_, error, text) => {
  const log = vi.spyOn(console, 'warn').mockReturnValue()
  expect(await succeeds(Promise.reject(error), 'Not saved')).toBe(false)
  // Calls pile up over the cases, so only the last belongs to this one.
  expect(said.mock.lastCall?.[0]).toMatch(text)
  expect(log).toHaveBeenCalledWith('Not saved', error)
})
