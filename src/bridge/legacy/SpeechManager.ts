import { logFailure } from '../operations'
import { native } from '../registry'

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

  // Browsers keep no recording, and decide by themselves when somebody has finished.
  async setAudioPath(_path: string): Promise<void> {}
  async setVAD_BOS_Time(_time: number | string): Promise<void> {}
  async setVAD_EOS_Time(_time: number | string): Promise<void> {}

  startListening = (handlers: Handlers) =>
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
