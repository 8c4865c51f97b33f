/*
 * Checks how forwarded `OMap` operations treat failures, with small services put in the engine's
 * place, and that the types of `forward` reject a wrong table.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { OMap } from './OMap/OMap'
import { forward } from './operations'
import { provide } from './registry'

const log = vi.spyOn(console, 'error').mockImplementation(() => {})
// Clears the recorded calls but keeps the spy silent, as the tests share it.
afterEach(() => log.mockClear())

const login = { openMapName: () => Promise.reject(new Error('No such map')) }

test('what the engine reports reaches the caller and stays out of the log', async () => {
  provide('OMap', login)
  // A rejected promise is an answer of the engine: the guard catches only what is thrown during
  // the call itself.
  await expect(OMap.openMapName('Harbour')).rejects.toThrow('No such map')
  expect(log).not.toHaveBeenCalled()
})

test('a call that the engine never got yields nothing and is logged without its arguments', async () => {
  // Throws at once instead of rejecting, as when a call breaks before the engine has it.
  const fail = () => {
    throw new Error('out of order')
  }
  provide('OMap', { openMapName: fail, submit: fail, saveMapName: fail })
  expect(OMap.openMapName('secret')).toBeUndefined()
  expect(log.mock.calls).toEqual([['OMap.openMapName: out of order']])
  // The same failure ends in three ways: `openMapName` logs it and yields nothing, `saveMapName`
  // resolves to the error, and `submit` throws it.
  expect(await OMap.saveMapName('secret')).toEqual(new Error('out of order'))
  expect(() => OMap.submit()).toThrow('out of order')
})

test('the build breaks on an operation that the engine lacks, or that nobody forwards', () => {
  // @ts-expect-error: nothing has this name
  forward('OMap', { openMapNamed: [], closeMap: [] })
  // @ts-expect-error: the engine has it, the table doesn't
  void forward('OMap', { closeMap: [] }).openMapName
})
