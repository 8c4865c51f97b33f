export interface SpeechHandlers {
  onBeginOfSpeech?(): void
  onEndOfSpeech?(): void
  /** The message holds "没有说话" when nobody spoke. */
  onError?(message: string): void
  /** Called once for each utterance, so that one command runs once. */
  onResult?(result: { info: string; isLast: boolean }): void
}

/** What we use of the browser's recogniser; not every browser has one. */
export interface Recogniser {
  lang: string
  /** It listens until it is stopped, and tells what it hears at once. */
  continuous?: boolean
  interimResults?: boolean
  onstart: (() => void) | null
  onend: (() => void) | null
  onerror: ((event: { error: string }) => void) | null
  onresult: ((event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void) | null
  start(): void
  stop(): void
}

/** In ms. Some browsers have a recogniser that never begins and never says so. Who allows the microphone needs some seconds. */
const timeToBegin = 10_000

const nobodySpoke = '没有说话'

/** Voice input, one utterance at a time. */
export function createOSpeechRecognizer(makeRecogniser = browserRecogniser) {
  let language = 'zh-CN'
  /** Ms of silence after which nobody waits for a first word any longer, or for a further one. 0: the browser decides. */
  const silences = { vad_bos: 0, vad_eos: 0 }
  let handlers: SpeechHandlers = {}
  /** A listener's fault mustn't keep the recogniser from its end: everybody waits for that. */
  const tell = (news: (listener: SpeechHandlers) => void) => {
    try {
      news(handlers)
    } catch (error) {
      console.error('A listener to speech failed', error)
    }
  }
  let listening: { recogniser: Recogniser; ended: Promise<void> } | undefined

  return {
    /** Browsers want no application id of a speech service. */
    async init(_applicationId: string): Promise<void> {},
    /** The language comes as "zh_cn" or "en_us ", silences as numbers of ms. */
    async setParameter(key: string, value: string): Promise<void> {
      if (key === 'language') language = value.trim().replace('_', '-')
      if (key === 'vad_bos' || key === 'vad_eos') silences[key] = Math.max(0, Number(value) || 0)
    },
    async addListenser(next: SpeechHandlers = {}): Promise<void> {
      handlers = next
    },
    async removeListener(): Promise<void> {
      handlers = {}
    },

    async start(): Promise<void> {
      if (listening) return
      const refuse = () => tell((listener) => listener.onError?.('This browser recognises no speech'))
      const recogniser = makeRecogniser()
      if (!recogniser) return refuse()
      let text = ''
      recogniser.lang = language
      const { vad_bos: first, vad_eos: further } = silences
      if (further) Object.assign(recogniser, { continuous: true, interimResults: true })
      recogniser.onstart = () => {
        clearTimeout(silence)
        if (first)
          silence = setTimeout(() => {
            tell((listener) => listener.onError?.(nobodySpoke))
            recogniser.stop()
          }, first)
        tell((listener) => listener.onBeginOfSpeech?.())
      }
      recogniser.onerror = ({ error }) => {
        clearTimeout(silence)
        tell((listener) => listener.onError?.(error === 'no-speech' ? nobodySpoke : error))
      }
      // Some browsers report the same result several times; the last one counts.
      recogniser.onresult = ({ results }) => {
        clearTimeout(silence)
        if (further) silence = setTimeout(() => recogniser.stop(), further)
        text = Array.from(results, (result) => result[0]?.transcript ?? '').join('')
      }
      const ended = new Promise<void>((resolve) => {
        recogniser.onend = () => {
          clearTimeout(silence)
          listening = undefined
          // The voice dialog drops results that are marked as the last.
          if (text) tell((listener) => listener.onResult?.({ info: text, isLast: false }))
          tell((listener) => listener.onEndOfSpeech?.())
          resolve()
        }
      })
      let silence = setTimeout(() => {
        refuse()
        recogniser.onstart = () => recogniser.stop()
        recogniser.onend?.()
      }, timeToBegin)
      listening = { recogniser, ended }
      recogniser.start()
    },
    /** Settles when what was said until now has reached the handlers. */
    async stop(): Promise<void> {
      listening?.recogniser.stop()
      await listening?.ended
    },
  }
}

function browserRecogniser(): Recogniser | undefined {
  const { SpeechRecognition, webkitSpeechRecognition } = globalThis as {
    SpeechRecognition?: new () => Recogniser
    webkitSpeechRecognition?: new () => Recogniser
  }
  const Made = SpeechRecognition ?? webkitSpeechRecognition
  return Made && new Made()
}
