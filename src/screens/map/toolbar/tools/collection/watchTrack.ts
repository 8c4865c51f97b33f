import { OCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { appState } from '@/platform/appState'
import { dateText } from '@/utils/dateText'
import { GLOBAL } from '@/utils/GLOBAL'

/** Positions come every two seconds. After such a silence, in ms, the system has held them back. */
const silence = 15_000

let end = () => {}

/**
 * Browsers may give no positions while the screen is locked or another application is in front. Whoever comes back to
 * a track that was held up is told since when. It goes on by itself: a device that is put away again unanswered records.
 */
export function watchTrack(stop: () => unknown): void {
  end()
  end = appState.onChange((isActive) => {
    const last = OCollector.getTrackTime()
    if (!isActive || !last || Date.now() - last < silence) return
    const { Application, Map_Main_Menu } = words()
    GLOBAL.SimpleDialog?.set({
      text: `${Application.TRACK_HELD_UP}\n${dateText(last, 'time')}`,
      confirmText: Application.TRACK_GO_ON,
      cancelText: Map_Main_Menu.COLLECTION_STOP,
      cancelAction: stop,
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  })
}

watchTrack.end = () => end()
