import { getToolAssets } from '@/assets'
import { FixColorMode, OMap } from '@/bridge/EngineBridge'
import { getAlbum } from '@/components'
import { words } from '@/components/words'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { Toast } from '@/utils/toast'
import type { PickerItem, ToolbarButton, ToolCode, ToolHooks, TouchProgressInfo } from '../../FunctionModule'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

const { MAP_TOOL_STYLE_TRANSFER: SLIDERS, MAP_TOOL_STYLE_TRANSFER_PICKER: PICKER } = ConstToolType

export const isPictureColors = (type: ToolCode) => type === SLIDERS || type === PICKER

/** The letters by which the modes of `FixColorMode` name what they adjust, and how. */
const parts = { F: 'FILL', B: 'BORDER', L: 'LINE', T: 'MARK' } as const
const adjustments = { H: 'STYLE_CONTRAST', B: 'STYLE_BRIGHTNESS', S: 'SATURATION' } as const
type Part = keyof typeof parts
type Adjustment = keyof typeof adjustments
type Mode = `FCM_${Part}${Adjustment}`

const keysOf = <Key extends string>(table: Record<Key, unknown>) => Object.keys(table) as Key[]

const modes = Object.fromEntries(
  keysOf(parts).flatMap((part) =>
    keysOf(adjustments).map((adjustment) => [`FCM_${part}${adjustment}`, { part, adjustment }] as const),
  ),
) as Record<string, { part: Part; adjustment: Adjustment }>

/** First what is to be adjusted, then how. */
export const pickerData = (): PickerItem[] =>
  keysOf(parts).map((part) => ({
    key: part,
    value: words().Map_Main_Menu[parts[part]],
    children: keysOf(adjustments).map((adjustment) => ({
      key: `FCM_${part}${adjustment}` satisfies Mode,
      value: words().Map_Main_Menu[adjustments[adjustment]],
    })),
  }))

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

const open = (type: string, options: ToolbarVisibleParams = {}) =>
  ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, { isFullScreen: false, ...options })

/** Gives the map the colours of a picture. They can be adjusted, and given back as they were. */
export function matchPictureStyle(): void {
  getAlbum({
    assetType: 'Photos',
    groupTypes: 'All',
    maxSize: 1,
    callback([picture]) {
      if (picture) match(picture.uri)
      ToolbarDispatcher.getParams().showFullMap?.(true)
      void open(SLIDERS)
    },
  })
}

function match(uri: string): void {
  const { IMAGE_RECOGNITION_ING, IMAGE_RECOGNITION_FAILED } = words().Prompt
  const { setContainerLoading } = ToolbarDispatcher.getParams()
  setContainerLoading?.(true, IMAGE_RECOGNITION_ING)
  OMap.matchPictureStyle(uri, ({ result }) => {
    setContainerLoading?.(false)
    if (!result) return Toast.show(IMAGE_RECOGNITION_FAILED)
    // Whoever has left the tool meanwhile doesn't want the colours any more.
    if (!isPictureColors(ToolbarDispatcher.getParams().type ?? '')) void OMap.resetMapFixColorsModeValue(true)
  })
}

export async function endPictureColors(isKept: boolean): Promise<false> {
  await OMap.resetMapFixColorsModeValue(!isKept)
  return false
}

const codeOf = (mode: string) => FixColorMode[mode as Mode]

export const pictureColorHooks = {
  pickerConfirm: ({ selectKey }) =>
    open(SLIDERS, { isFullScreen: true, isTouchProgress: true, selectKey: selectKey[1] }),
  pickerCancel: () => open(SLIDERS),
  async getTouchProgressInfo(mode): Promise<TouchProgressInfo | undefined> {
    if (!modes[mode]) return undefined
    const { part, adjustment } = modes[mode]
    const texts = words().Map_Main_Menu
    const title = `${texts[parts[part]]} · ${texts[adjustments[adjustment]]}`
    return { title, value: await OMap.getMapFixColorsModeValue(codeOf(mode)), range: [-100, 100], unit: '%' }
  },
  tryTouchProgressInfo: (value, mode) => OMap.updateMapFixColorsMode(codeOf(mode), value, true),
  setTouchProgressInfo: (value, mode) => OMap.updateMapFixColorsMode(codeOf(mode), value),
} satisfies ToolHooks
