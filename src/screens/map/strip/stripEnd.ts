import { createListeners } from '@/platform/listeners'

let end = 0
const listeners = createListeners()

/** Where the strip above the map ends, for what lies at the top of the map, too; 0 while there is none. */
export const stripEnd = {
  say(next: number): void {
    end = next
    listeners.tell()
  },
  now: () => end,
  subscribe: listeners.add,
}
