import { expect, test, vi } from 'vitest'
import { createOSpeechRecognizer, type Recogniser } from './OSpeechRecognizer'

const said = (transcript: string) => ({ results: [[{ transcript }]] })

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

test('a recogniser that never begins is given up, and nobody waits for it', async () => {
  vi.useFakeTimers()
  const service = createOSpeechRecognizer(() => ({ start() {}, stop() {} }) as Recogniser)
  const onError = vi.fn()
  await service.addListenser({ onError })
  await service.start()
  const stopped = service.stop()
  await vi.runAllTimersAsync()
  await stopped
  expect(onError).toHaveBeenCalledWith('This browser recognises no speech')
  vi.useRealTimers()
})
