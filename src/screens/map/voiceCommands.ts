import { OMap } from '@/bridge/EngineBridge'
import { locate } from './locate'

/** The first line that holds a spoken word says what to do. */
const commands: readonly { words: string[]; run: (back: () => void) => unknown }[] = [
  { words: ['关闭', 'close'], run: (back) => back() },
  { words: ['定位', 'locate', 'location'], run: locate },
  { words: ['放大', 'zoom in'], run: () => OMap.zoom(2) },
  { words: ['缩小', 'zoom out'], run: () => OMap.zoom(0.5) },
]

/** Does what was said to the map. `back` leaves it. */
export function runVoiceCommand(spoken: string, back: () => void): void {
  const text = spoken.toLowerCase()
  commands.find(({ words }) => words.some((word) => text.includes(word)))?.run(back)
}
