/*
 * Checks radiusList by step and by count, along with input that it must refuse.
 */
import { expect, test } from 'vitest'
import { radiusList } from './radiusList'

/**
 * The cases override parts of these. Unchanged they give seven steps, the ceiling of 20 / 3, from
 * 10 to 28, and then the end, 30.
 */
const usual = { start: '10', end: '30', step: '3', count: '3', isCounted: false }

test.each([
  [{}, [10, 13, 16, 19, 22, 25, 28, 30]],
  [{ step: '25' }, [10, 30]],
  [{ start: '0.1', end: '0.4', step: '0.1' }, [0.1, 0.2, 0.3, 0.4]],
  [{ step: '0' }, undefined],
  [{ step: '' }, undefined],
  [{ step: '1e-9' }, undefined],
  [{ start: '30' }, undefined],
  [{ isCounted: true }, [10, 20, 30]],
  [{ isCounted: true, count: '1' }, [30]],
  [{ isCounted: true, count: '2.5' }, undefined],
  [{ isCounted: true, count: '1001' }, undefined],
])('%j gives %j', (changes, list) => expect(radiusList({ ...usual, ...changes })).toEqual(list))
