/*
 * Recolours the map after a photo from the album and lets the user adjust the result in percent.
 * Two letter tables feed the mode names, the titles on the wheels, the menu entries and the way
 * back from titles to a mode. A picked photo opens the slider tool and is matched in the engine.
 * The wheels or the menu then open the same tool again with a `selectKey`, and by that key the
 * hooks read and write one value. Ending the tool tells the engine whether to keep the colours or
 * reset them.
 */
import { getToolAssets } from '@/assets'
import { FixColorMode, OMap } from '@/bridge/EngineBridge'
import { getAlbum } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import type {
  PickerItem,
  ToolbarButton,
  ToolbarMenuItem,
  ToolCode,
  ToolHooks,
  TouchProgressInfo,
} from '../../FunctionModule'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

const { MAP_TOOL_STYLE_TRANSFER: SLIDERS, MAP_TOOL_STYLE_TRANSFER_PICKER: PICKER } = ConstToolType

export const isPictureColors = (type: ToolCode) => type === SLIDERS || type === PICKER

/** The letters by which the modes of `FixColorMode` name what they adjust, and how. */
const parts = { F: 'FILL', B: 'BORDER', L: 'LINE', T: 'MARK' } as const
const adjustments = { H: 'STYLE_CONTRAST', B: 'STYLE_BRIGHTNESS', S: 'SATURATION' } as const
type Part = keyof typeof parts
type Adjustment = keyof typeof adjustments
/**
 * The place of a letter decides its meaning: `FCM_BB` is the brightness of the border, with B from
 * `parts` first and B from `adjustments` second.
 */
type Mode = `FCM_${Part}${Adjustment}`

/**
 * `Object.keys` is typed as `string[]`. The cast holds because both tables are literals with no
 * keys beyond their type.
 */
const keysOf = <Key extends string>(table: Record<Key, unknown>) => Object.keys(table) as Key[]
/**
 * Twelve modes, part by part: F gives `FCM_FH`, `FCM_FB` and `FCM_FS`, and T ends the list with
 * `FCM_TH`, `FCM_TB` and `FCM_TS`.
 */
const modes = keysOf(parts).flatMap((part) =>
  keysOf(adjustments).map((adjustment) => ({ part, adjustment, mode: `FCM_${part}${adjustment}` as const })),
)

/**
 * Reads the texts at each call, so titles are compared in the language in use at that moment and
 * not in the one at loading.
 */
const titlesOf = ({ part, adjustment }: { part: Part; adjustment: Adjustment }) => {
  const texts = words().Map_Main_Menu
  return [texts[parts[part]], texts[adjustments[adjustment]]]
}

/** First what is to be adjusted, then how. The wheels show the keys. */
export const pickerData = (): PickerItem[] => {
  const texts = words().Map_Main_Menu
  const item = (value: string) => ({ key: value, value })
  const children = keysOf(adjustments).map((adjustment) => item(texts[adjustments[adjustment]]))
  return keysOf(parts).map((part) => ({ ...item(texts[parts[part]]), children }))
}

/** Brightness, hue and saturation of the part that was adjusted last; before the first time that is the fill. */
export function pictureMenu(): ToolbarMenuItem[] {
  // With `FCM_LS` selected last, the menu offers `FCM_LB`, `FCM_LH` and `FCM_LS`. A key that is no
  // mode counts as none.
  const { part } = modes.find(({ mode }) => mode === GLOBAL.toolBox?.state.selectKey) ?? { part: 'F' }
  return (['B', 'H', 'S'] as const).map((adjustment) => {
    const selectKey = `FCM_${part}${adjustment}`
    return {
      key: words().Map_Main_Menu[adjustments[adjustment]],
      selectKey,
      action: () => open(SLIDERS, { isFullScreen: true, isTouchProgress: true, selectKey }),
    }
  })
}

export const pictureButtons = (): ToolbarButton[] => {
  const { FROM_ALBUM } = words().Map_Tools
  const { picture, menu } = getToolAssets().buttons
  return [
    ToolbarBtnType.CANCEL,
    { type: ToolbarBtnType.STYLE_TRANSFER, title: FROM_ALBUM, image: picture, action: matchPictureStyle },
    {
      type: ToolbarBtnType.STYLE_TRANSFER_PICKER,
      title: words().Application.MENU,
      image: menu,
      action: () => open(PICKER, { containerType: 'picker' }),
    },
    ToolbarBtnType.TOOLBAR_COMMIT,
  ]
}

/**
 * The options are spread last, so a caller's `isFullScreen: true` wins over the default.
 */
const open = (type: string, options: ToolbarVisibleParams = {}) =>
  ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, { isFullScreen: false, ...options })

/** Gives the map the colours of a picture. They can be adjusted, and given back as they were. */
export function matchPictureStyle(): void {
  getAlbum({
    assetType: 'Photos',
    groupTypes: 'All',
    maxSize: 1,
    callback([picture]) {
      ToolbarDispatcher.getParams().showFullMap?.(true)
      // The tool opens even when no picture came back. Its promise is handed on rather than
      // awaited, so that matching starts while the tool is still opening.
      const opening = open(SLIDERS)
      if (picture) match(picture.uri, opening)
    },
  })
}

function match(uri: string, opening?: Promise<void>): void {
  const { IMAGE_RECOGNITION_ING, IMAGE_RECOGNITION_FAILED } = words().Prompt
  // Taken once, before the engine starts, so the same function that shows the loading sign also
  // hides it when the answer comes.
  const { setContainerLoading } = ToolbarDispatcher.getParams()
  setContainerLoading?.(true, IMAGE_RECOGNITION_ING)
  OMap.matchPictureStyle(uri, async ({ result }) => {
    setContainerLoading?.(false)
    if (!result) return Toast.show(IMAGE_RECOGNITION_FAILED)
    // A small picture is done before the tool is there.
    await opening
    // Whoever has left the tool meanwhile doesn't want the colours any more.
    if (!isPictureColors(ToolbarDispatcher.getParams().type ?? '')) void OMap.resetMapFixColorsModeValue(true)
  })
}

/**
 * The engine's flag means reset, the opposite of `isKept`: keeping passes false, and giving the
 * old colours back passes true, as in `match`.
 */
export async function endPictureColors(isKept: boolean): Promise<false> {
  await OMap.resetMapFixColorsModeValue(!isKept)
  return false
}

const codeOf = (mode: string) => FixColorMode[mode as Mode]

/** For callers who know an adjustment by its titles: first what is adjusted, then how. */
export const MatchPictureUtil = {
  getMatchPictureMode(titles: readonly string[]): number | undefined {
    // Both titles have to match, in this order. The part alone would fit three modes, and the
    // adjustment alone four.
    const found = modes.find((each) => titlesOf(each).join() === titles.join())
    return found && codeOf(found.mode)
  },
  // Looks at the second title only. The value is cut towards zero, not rounded: 12.7 shows as 12%
  // and -12.7 as -12%. An unknown title gives an empty text.
  getMatchPictureTip([, title = '']: readonly string[], value: number): string {
    const isKnown = modes.some((each) => titlesOf(each)[1] === title)
    return isKnown ? `${title}     ${Math.trunc(value)}%` : ''
  },
}

export const pictureColorHooks = {
  // The wheels hand back the titles they show, since those are their keys, so the mode has to be
  // found by its titles.
  pickerConfirm({ selectKey: chosen }) {
    const found = modes.find((each) => titlesOf(each).join() === chosen.join())
    return open(SLIDERS, { isFullScreen: true, isTouchProgress: true, selectKey: found?.mode })
  },
  pickerCancel: () => open(SLIDERS),
  async getTouchProgressInfo(selectKey): Promise<TouchProgressInfo | undefined> {
    const found = modes.find(({ mode }) => mode === selectKey)
    // Without a known mode there is nothing to slide, as after `pickerCancel`, which opens the
    // tool with no key. The engine isn't asked then.
    if (!found) return undefined
    const value = await OMap.getMapFixColorsModeValue(codeOf(selectKey))
    return { title: titlesOf(found).join(' · '), value, range: [-100, 100], unit: '%' }
  },
  // Trying and setting differ just in the last argument, so both need a `mode` that is a name from
  // `FixColorMode`.
  tryTouchProgressInfo: (value, mode) => OMap.updateMapFixColorsMode(codeOf(mode), value, true),
  setTouchProgressInfo: (value, mode) => OMap.updateMapFixColorsMode(codeOf(mode), value),
} satisfies ToolHooks
