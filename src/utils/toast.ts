import { createListeners } from '@/platform/listeners'

export interface ToastOptions {
  /** Milliseconds. */
  duration?: number
  /** Distance from the top; below zero from the bottom; 0 is the middle. */
  position?: number
  shadow?: boolean
  animation?: boolean
  /** Milliseconds before it shows. */
  delay?: number
}

export interface Message extends Required<ToastOptions> {
  id: number
  text: string
}

const DURATION = { TOAST_SHOT: 2000, TOAST_LONG: 3500 }
const POSITION = { CENTER: 0, TOP: 100, BOTTOM: -80 }

const usual = {
  duration: DURATION.TOAST_SHOT,
  position: POSITION.TOP,
  shadow: true,
  animation: true,
  delay: 0,
}

let messages: readonly Message[] = []
let count = 0
const listeners = createListeners()

function change(next: readonly Message[]) {
  messages = next
  listeners.tell()
}

/** What the host shows at this moment, the newest last. */
export const shown = {
  now: () => messages,
  subscribe: listeners.add,
}

/** Short messages above everything else. `ToastHost` draws them. */
export const Toast = {
  DURATION,
  POSITION,
  show(text: string, options: ToastOptions = {}): void {
    const message = { ...usual, ...options, id: ++count, text }
    setTimeout(() => {
      change([...messages, message])
      setTimeout(() => change(messages.filter((other) => other !== message)), message.duration)
    }, message.delay)
  },
}
