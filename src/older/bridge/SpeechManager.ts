import { logFailure } from '@/bridge/operations'
import { native } from '@/bridge/registry'

interface Handlers {
  onBeginOfSpeech?(): void
  onEndOfSpeech?(): void
  /** Browsers tell nobody how loud it is. */
  onVolumeChanged?(event: { volume: number }): void
  onError?(event: { message: string }): void
  onResult?(event: { info: string; isLast: boolean }): void
}

/** The one speech recogniser as older callers know it: whoever listens last is heard. */
export class SpeechManager {
  #isListening = false

  init = () => this.#log('init', () => native('OSpeechRecognizer').init(''))
  stopListening = () => this.#log('stopListening', () => native('OSpeechRecognizer').stop())
  /** What was said until now is dropped. */
  cancel = () => this.#log('cancel', () => this.#drop())
  destroy = () => this.#log('destroy', () => this.#drop())
  isListening = async (): Promise<boolean> => this.#isListening

  /** Ms of silence after which nobody waits for a first word any longer. */
  setVAD_BOS_Time = (time: number | string) => this.#set('setVAD_BOS_Time', 'vad_bos', time)
  /** Ms of silence after which somebody has finished. */
  setVAD_EOS_Time = (time: number | string) => this.#set('setVAD_EOS_Time', 'vad_eos', time)
  /** Phones lend the microphone once: whoever recorded would take it from the recogniser. */
  setAudioPath = (_path: string) =>
    this.#log('setAudioPath', () => Promise.reject(new Error('What is said is not recorded here')))

  startListening = (handlers: Handlers = {}) =>
    this.#log('startListening', async () => {
      const recognizer = native('OSpeechRecognizer')
      await recognizer.addListenser({
        onBeginOfSpeech: () => {
          this.#isListening = true
          handlers.onBeginOfSpeech?.()
        },
        onEndOfSpeech: () => {
          this.#isListening = false
          handlers.onEndOfSpeech?.()
        },
        onError: (message) => {
          this.#isListening = false
          handlers.onError?.({ message })
        },
        onResult: (result) => handlers.onResult?.(result),
      })
      await recognizer.start()
    })

  #set = (operation: string, key: string, value: number | string) =>
    this.#log(operation, () => native('OSpeechRecognizer').setParameter(key, String(value)))

  async #drop(): Promise<void> {
    this.#isListening = false
    await native('OSpeechRecognizer').removeListener()
    await native('OSpeechRecognizer').stop()
  }

  async #log(operation: string, work: () => Promise<void>): Promise<void> {
    try {
      await work()
    } catch (error) {
      logFailure(`SpeechManager.${operation}`, error, true)
    }
  }
}
