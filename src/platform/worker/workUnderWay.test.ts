/*
 * Checks that over() outlasts a failed call and a step begun after another has ended.
 */
import { expect, test } from 'vitest'
import { WorkUnderWay } from './workUnderWay'

test('work is over once the last of several steps has ended, also when one fails', async () => {
  const work = new WorkUnderWay()
  const done: string[] = []
  const step = (name: string) =>
    work.follow(new Promise((resolve) => setTimeout(() => resolve(done.push(name)), 5)))
  work.follow(Promise.reject(new Error('no room'))).catch(() => {})
  // The second step is followed only once the first has resolved, so a single wait would miss it.
  void step('photo').then(() => step('its mark'))
  await work.over()
  expect(done).toEqual(['photo', 'its mark'])
})
