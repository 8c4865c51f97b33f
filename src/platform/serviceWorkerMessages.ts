/** What the service worker is told: by pages, and to take over by the version before it. Its script can share no more than types. */
export type ToServiceWorker = 'fetch the rest' | 'take over' | 'started' | { notice: LetterNotice }

/** What the device shows of a letter, by an open page or by the push service. */
export interface LetterNotice {
  title: string
  body: string
  /** Its conversation. */
  tag: string
  /** Who wrote it and when: nobody hears of it twice. */
  letter: string
}

/** What pages hear from it while the application arrives on the device. */
export interface ArrivalNews {
  /** How much of everything is here, from 0 to 1. */
  share: number
  /** What holds up the rest. */
  fault?: 'full' | 'broken'
}
