import { AudioKeywords } from '@/constants/AudioKeywords'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { heardIn } from './heardIn'
import { nearby } from './PoiSearchUtils'

/** Looks for the places that somebody has asked for. */
export const AudioSearch = {
  async search(text: string): Promise<void> {
    const spoken = text.toLowerCase().trim()
    if (!spoken) return
    const { SEARCH } = AudioKeywords.keywords
    const start = SEARCH.split(',').find((word) => spoken.startsWith(word))
    const content = spoken.slice(start?.length ?? 0).trim()
    const keyWords = heardIn(spoken, AudioKeywords.searchKeys)?.word ?? content
    if (!keyWords) {
      GLOBAL.AudioDialog?.setVisible(false)
      return NavigationService.navigate('PointAnalyst', { type: 'pointSearch' })
    }
    if (await GLOBAL.PoiInfoContainer?.search(keyWords, { radius: nearby }))
      GLOBAL.AudioDialog?.setVisible(false)
  },
}
