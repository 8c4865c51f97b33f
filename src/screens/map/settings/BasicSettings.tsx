/*
 * Shows the basic settings of the open map as a list, with values read from the engine or the
 * store. Rows with `turn` are switched in place and write straight back. Rows with `press` lead
 * away: the colors to a tool on the map, the angle to an input page whose callback sets it,
 * updates the row and returns. The name of the map can only be read.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { setMapScaleView, store } from '@/store'
import { basicSettings } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { nameOfOpenMap } from '../nameOfOpenMap'
import { toolNamed } from '../toolbar/toolNamed'
import { attempt } from './attempt'
import { colorModeName } from './colorModeName'
import { isAngle } from './numberText'
import type { Setting, SettingsList } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

/**
 * Index of the angle in `settings`, counted from 0. It has to move along when a row is put in or
 * taken out before it, or the new angle would be shown in another row.
 */
const angleRow = 4

/** In the order of `basicSettings`. */
const settings: readonly Setting[] = [
  { read: nameOfOpenMap },
  {
    read: () => store.getState().setting.mapScaleView,
    turn: (on) => store.dispatch(setMapScaleView(on)),
  },
  { read: () => OMap.isEnableRotateTouch(), turn: (on) => OMap.enableRotateTouch(on) },
  { read: () => OMap.isEnableSlantTouch(), turn: (on) => OMap.enableSlantTouch(on) },
  { read: async () => `${Number((await OMap.getMapAngle()).toFixed(2))}°`, press: askForAngle },
  { read: colorModeName, press: () => openOnMap('MAP_COLOR_MODE') },
  {
    read: async () => (await OMap.getMapBackgroundColor())?.toUpperCase(),
    press: () => openOnMap('MAP_BACKGROUND_COLOR'),
  },
  { read: () => OMap.isAntialias(), turn: (on) => OMap.setAntialias(on) },
  { read: () => OMap.getMarkerFixedAngle(), turn: (on) => OMap.setMarkerFixedAngle(on) },
  { read: () => OMap.getTextFixedAngle(), turn: (on) => OMap.setTextFixedAngle(on) },
  { read: () => OMap.getFixedTextOrientation(), turn: (on) => OMap.setFixedTextOrientation(on) },
  { read: () => OMap.isOverlapDisplayed(), turn: (on) => OMap.setOverlapDisplayed(on) },
  { read: () => OMap.isMagnifierEnabled(), turn: (on) => OMap.setIsMagnifierEnabled(on) },
]

export const BasicSettings = ({ title }: SettingsParams) => (
  <SettingsFrame title={title}>
    <SettingList list={useSettings(basicSettings, settings)} settings={settings} />
  </SettingsFrame>
)

/** These are chosen with the map in view. */
async function openOnMap(type: 'MAP_COLOR_MODE' | 'MAP_BACKGROUND_COLOR') {
  // Without such a tool nothing happens.
  await (await toolNamed('mapSettingModule'))?.action(type)
}

function askForAngle(list: SettingsList, headerTitle: string) {
  const { Prompt } = words()
  const cb = (text: string) =>
    attempt(async () => {
      // A text that is no angle leaves the input page open, so that it can be corrected.
      if (!isAngle(text)) return Toast.show(Prompt.ROTATION_ANGLE_ERROR)
      // The row changes only after the engine has taken the angle; otherwise both the row and the
      // page stay as they are.
      if (!(await OMap.setMapAngle(Number(text)))) return
      // Going through `Number` drops what was typed needlessly: "045" is shown as "45°".
      list.show(angleRow, `${Number(text)}°`)
      NavigationService.goBack('InputPage')
    })
  // The row holds "30°", the input page gets "30". As long as no rows are there, it gets an empty
  // text.
  const placeholder = String(list.rows?.[angleRow]?.value ?? '').replace('°', '')
  NavigationService.navigate('InputPage', { headerTitle, placeholder, type: 'number', cb })
}
