/*
 * Runs shareToCloud against a real store, with the cloud and the toast replaced. Each test decides
 * how the upload and the opening to others end, then looks at the progress in the store, the
 * messages shown and the answer. The clock is faked, so the moment for which a finished share
 * stays listed passes at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { HttpError } from '@/platform/http'
import { createAppStore } from './createAppStore'
import { shareToCloud, stopSharing } from './shareToCloud'

const cloud = { upload: vi.fn(), shareData: vi.fn() }
vi.mock('@/utils/cloudOf', () => ({ cloudOf: () => cloud }))
/**
 * Hoisted because the mock below reads it as soon as the toast module is loaded, before ordinary
 * constants exist. `cloud` needs no such care: it is read only when cloudOf is called.
 */
const said = vi.hoisted(() => vi.fn())
vi.mock('@/utils/toast', () => ({ Toast: { show: said } }))

const map = { module: 'MAP_EDIT', name: 'City' }
const request = { ...map, path: '/City.zip', fileName: 'City.zip', type: 'WORKSPACE' } as const

let store: ReturnType<typeof createAppStore>['store']
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  said.mockClear()
  store = createAppStore().store
})

type Report = (percent: number) => void

test('a share tells in tenths how far it is, and is gone a moment after it is open to all', async () => {
  const seen: (number | undefined)[] = []
  store.subscribe(() => seen.push(store.getState().online.share[0]?.progress))
  cloud.upload.mockImplementation(async (_path, _name, _type, report: Report) => {
    for (const percent of [3, 11, 19, 20, 64, 99, 100]) report(percent)
    return '7'
  })
  cloud.shareData.mockResolvedValue(true)
  expect(await store.dispatch(shareToCloud(request))).toBe('7')
  expect(said).toHaveBeenCalledWith('Shared Successfully')
  vi.advanceTimersByTime(2000)
  // 11 and 19 both count as 0.1, and 99 is still 0.9. No value comes twice, so a report within the
  // same tenth doesn't reach the store. The last look finds the list empty.
  expect(seen).toEqual([0, 0.1, 0.2, 0.6, 0.9, 1, undefined])
})

test.each([
  ['it never arrives', new HttpError('unreachable', 'no network'), true, 'Failed to Share\nNetwork Error'],
  ['others may not see it yet', '7', false, expect.stringContaining('only you can see it')],
  [
    'nobody knows who may see it',
    '7',
    new Error('no answer'),
    expect.stringContaining('only you can see it'),
  ],
])('never says that all went well when %s, and another share can begin', async (_, id, isOpen, message) => {
  // An Error in the table makes the call fail; anything else is its result.
  const answer = (value: unknown) => async () => {
    if (value instanceof Error) throw value
    return value
  }
  cloud.upload.mockImplementation(answer(id))
  cloud.shareData.mockImplementation(answer(isOpen))
  // The second round shows that a failed share leaves nothing behind that blocks the next, and
  // that each round adds exactly one message.
  for (let round = 1; round <= 2; round++) {
    await store.dispatch(shareToCloud(request))
    expect(said.mock.calls.map(([text]) => text)).toEqual(Array(round).fill(message))
    vi.advanceTimersByTime(2000)
    expect(store.getState().online.share).toEqual([])
  }
})

test('a share that is stopped ends without a word', async () => {
  // This upload ends only when its signal is aborted.
  cloud.upload.mockImplementation(
    (_path, _name, _type, _report, signal: AbortSignal) =>
      new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason))),
  )
  const sharing = store.dispatch(shareToCloud(request))
  stopSharing(map)
  expect(await sharing).toBe(false)
  // The clock wasn't moved: a stopped share leaves the list at once.
  expect(store.getState().online.share).toEqual([])
  expect(said).not.toHaveBeenCalled()
})
