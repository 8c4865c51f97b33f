import { words } from '@/language'

/** What the picker shows, and the engine's number for it. */
export interface Choice {
  key: string
  value: number
}

const stretched = 1
const equalized = 3

/** How the picture's bands become colours. A histogram can't be equalised for a stretched picture. */
export function displayModes(stretchType: number): Choice[] {
  const { DISPLAY_MODE_COMPOSITE, DISPLAY_MODE_STRETCHED } = words().Map_Layer
  return [DISPLAY_MODE_COMPOSITE, DISPLAY_MODE_STRETCHED]
    .map((key, value) => ({ key, value }))
    .filter(({ value }) => stretchType !== equalized || value !== stretched)
}

/** How the values of the picture are spread over the brightness of the screen. */
export function stretchTypes(displayMode: number): Choice[] {
  const texts = words().Map_Layer
  return [
    texts.STRETCH_TYPE_NONE,
    texts.STRETCH_TYPE_STANDARDDEVIATION,
    texts.STRETCH_TYPE_MINIMUMMAXIMUM,
    texts.STRETCH_TYPE_HISTOGRAMEQUALIZATION,
    texts.STRETCH_TYPE_HISTOGRAMSPECIFICATION,
    texts.STRETCH_TYPE_GAUSSIAN,
  ]
    .map((key, value) => ({ key, value }))
    .filter(({ value }) => displayMode !== stretched || value !== equalized)
}
