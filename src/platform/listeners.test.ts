/*
 * Checks that listeners can fail, or end themselves or each other, while news is being told. Each
 * case gives the first of three listeners something to do after it has heard, and compares who
 * heard which of two pieces of news.
 */
import { expect, test, vi } from 'vitest'
import { createListeners } from './listeners'

type Ends = Record<'first' | 'second', () => void>

const fail = () => {
  throw new Error('broken')
}

test.each<[string, (end: Ends) => void, string]>([
  [
    'the fault of one keeps the news from nobody else',
    fail,
    'first 1, second 1, third 1, first 2, second 2, third 2',
  ],
  ['one that ends itself goes alone', (end) => end.first(), 'first 1, second 1, third 1, second 2, third 2'],
  ['one that another has just ended is silent', (end) => end.second(), 'first 1, third 1, first 2, third 2'],
])('%s', (_, happens, heard) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const listeners = createListeners<number>()
  const told: string[] = []
  const hear = (name: string) => (news: number) => void told.push(`${name} ${news}`)
  // The first listener uses `end` only when told, and by then it is filled.
  const end: Ends = {
    first: listeners.add((news) => {
      hear('first')(news)
      happens(end)
    }),
    second: listeners.add(hear('second')),
  }
  listeners.add(hear('third'))
  listeners.tell(1)
  listeners.tell(2)
  expect(told.join(', ')).toBe(heard)
  // The first listener throws at both pieces of news.
  expect(log).toHaveBeenCalledTimes(happens === fail ? 2 : 0)
  log.mockRestore()
})
