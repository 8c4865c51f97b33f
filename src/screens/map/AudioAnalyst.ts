import { OMap } from '@/bridge/EngineBridge'
import { AudioKeywords } from '@/constants/AudioKeywords'
import { AudioSearch } from '../places/AudioSearch'
import { heardIn } from '../places/heardIn'
import { locate } from './locate'

type Command = keyof typeof AudioKeywords.keywords

const commands: Partial<Record<Command, (back: () => void) => unknown>> = {
  LOCATION: locate,
  CLOSE: (back) => back(),
  ZOOM_IN: () => OMap.zoom(2),
  ZOOM_OUT: () => OMap.zoom(0.5),
}

/** Does what was said to the map. Whatever is no command is a place to look for. */
export const AudioAnalyst = {
  /** `back` leaves the map. */
  analyst(text: string, back: () => void): void {
    const spoken = text.toLowerCase()
    const command = commands[heardIn(spoken, AudioKeywords.keywords)?.key ?? 'SEARCH']
    if (command) command(back)
    else void AudioSearch.search(spoken)
  },
}
