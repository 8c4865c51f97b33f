/*
 * Drives the speech service with hand-made recognisers in place of the browser's. The service puts
 * its handlers on the very object it is given, so a fake can call them from within its own start
 * and stop. Where silence or waiting matters, fake timers move the clock.
 */
import { expect, test, vi } from 'vitest'
import { createOSpeechRecognizer, type Recogniser } from './OSpeechRecognizer'

const said = (transcript: string) => ({ results: [[{ transcript }]] })

// The later result replaces the earlier one, so the text is "zoom in" and not "zoomzoom in". The
// handlers run inside stop() itself, so taking the listener away right after loses nothing.
test('what was said reaches the handlers once, before stopping has settled', async () => {
  const recogniser = {
    start: () => recogniser.onstart?.(),
    stop: () => {
      recogniser.onresult?.(said('zoom'))
      recogniser.onresult?.(said('zoom in'))
      recogniser.onend?.()
    },
  } as Recogniser
  const service = createOSpeechRecognizer(() => recogniser)
  const heard: unknown[] = []
  await service.setParameter('language', 'en_us ')
  await service.addListenser({
    onBeginOfSpeech: () => heard.push('begin'),
    onEndOfSpeech: () => heard.push('end'),
    onError: (message) => heard.push(message),
    onResult: (result) => heard.push(result),
  })
  await service.start()
  await service.stop()
  await service.removeListener()
  expect(recogniser.lang).toBe('en-us')
  expect(heard).toEqual(['begin', { info: 'zoom in', isLast: false }, 'end'])
})

test('a listener that fails keeps nobody from speaking again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const recogniser = {
    start: () => recogniser.onresult?.(said('zoom')),
    stop: () => recogniser.onend?.(),
  } as Recogniser
  const service = createOSpeechRecognizer(() => recogniser)
  // Throws the first time and not the second. Two calls show that the fault did not leave the
  // service listening, or the second start() would have returned at once.
  const onResult = vi.fn().mockImplementationOnce(() => {
    throw new Error('Not expected')
  })
  await service.addListenser({ onResult })
  for (let again = 0; again < 2; again++) {
    await service.start()
    await service.stop()
  }
  expect(onResult).toHaveBeenCalledTimes(2)
})

test('a recogniser that never begins is given up, and nobody waits for it', async () => {
  vi.useFakeTimers()
  const service = createOSpeechRecognizer(() => ({ start() {}, stop() {} }) as Recogniser)
  const onError = vi.fn()
  await service.addListenser({ onError })
  await service.start()
  // Not awaited yet: it settles when the time to begin runs out, and the fake clock moves in the
  // next line.
  const stopped = service.stop()
  await vi.runAllTimersAsync()
  await stopped
  expect(onError).toHaveBeenCalledWith('This browser recognises no speech')
  vi.useRealTimers()
})

test.each([
  ['who says nothing is told so', 'vad_bos', [], ['没有说话', 'end']],
  [
    'who pauses for a moment is heard to the end',
    'vad_eos',
    [50, 140],
    [{ info: 'zoom in', isLast: false }, 'end'],
  ],
])('%s', async (_, key, words, expected) => {
  vi.useFakeTimers()
  const recogniser = {
    start: () => recogniser.onstart?.(),
    stop: () => recogniser.onend?.(),
  } as Recogniser
  const service = createOSpeechRecognizer(() => recogniser)
  const heard: unknown[] = []
  await service.addListenser({
    onEndOfSpeech: () => heard.push('end'),
    onError: (message) => heard.push(message),
    onResult: (result) => heard.push(result),
  })
  await service.setParameter(key, '100')
  await service.start()
  // Words at 50 and 140 ms each start the 100 ms of silence anew, so the end comes at 240: nothing
  // is heard at 235, everything at 245. Without words, the silence is over at 100.
  for (const [n, ms] of words.entries())
    setTimeout(() => recogniser.onresult?.(said(['zoom', 'zoom in'][n]!)), ms)
  await vi.advanceTimersByTimeAsync(235)
  expect(heard).toEqual(words.length ? [] : expected)
  await vi.advanceTimersByTimeAsync(10)
  expect(heard).toEqual(expected)
  vi.useRealTimers()
})
