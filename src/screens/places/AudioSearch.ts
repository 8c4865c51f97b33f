/*
 * Turns a spoken sentence into a search for places nearby, or opens the search page when nothing
 * remains to look for. The audio dialog closes once there is an answer or the search page takes
 * over.
 */
import { AudioKeywords } from '@/constants/AudioKeywords'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { heardIn } from './heardIn'
import { isInScene } from './isInScene'
import { nearby, PoiSearchUtils } from './PoiSearchUtils'

/** Looks for the places that somebody has asked for. */
export const AudioSearch = {
  async search(text: string): Promise<void> {
    const spoken = text.toLowerCase().trim()
    if (!spoken) return
    const { SEARCH } = AudioKeywords.keywords
    // The first listed word that fits wins, so a longer word must stand before a shorter one that
    // it begins with. Without a match the whole sentence is the content.
    const start = SEARCH.split(',').find((word) => spoken.startsWith(word))
    const content = spoken.slice(start?.length ?? 0).trim()
    const title = heardIn(spoken, AudioKeywords.searchKeys)?.word
    if (!title && !content) {
      GLOBAL.AudioDialog?.setVisible(false)
      return NavigationService.navigate('PointAnalyst', { type: 'pointSearch' })
    }
    await PoiSearchUtils.SearchCategories(
      { title, content, radius: nearby, is3D: isInScene() },
      (answer) => answer && GLOBAL.AudioDialog?.setVisible(false),
    )
  },
}
