/*
 * Shows and changes the map's centre, its scale and whether visible scales are on, and leads on to
 * one further page. An entry of `settings` serves the row at the same place in `rangeSettings`.
 * SettingList hands typed texts to an enter function, which checks them, passes them to the map
 * and answers the text to show. An answer of undefined, after a refused text or a false from the
 * map, keeps the fields open.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { rangeSettings } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { digitsOnMap } from './digitsOnMap'
import { formatCoordinate, formatNumberToString, formatTyped, isNumber, isScale } from './numberText'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

/** In the order of `rangeSettings`. */
const settings: readonly Setting[] = [
  { read: readCenter, fields: ['x:', 'y:'], enter: enterCenter },
  {
    read: async () => `1:${formatNumberToString(Math.round(Number(await OMap.getMapScale())))}`,
    fields: ['1:'],
    enter: enterScale,
  },
  { read: () => OMap.isVisibleScalesEnabled(), turn: (on) => OMap.setVisibleScalesEnabled(on) },
  {
    press: (_, title) =>
      NavigationService.navigate('SecondMapSettings3', { title, rightBtn: words().Map_Settings.COPY }),
  },
]

export const BoundsSettings = ({ title }: SettingsParams) => (
  <SettingsFrame title={title}>
    <SettingList list={useSettings(rangeSettings, settings)} settings={settings} />
  </SettingsFrame>
)

async function readCenter() {
  const [center, digits] = await Promise.all([OMap.getMapCenter(), digitsOnMap()])
  // EditableRow splits the value at the slash to fill the x and y fields, so the pair has to be
  // joined by it.
  return center && [center.x, center.y].map((value) => formatCoordinate(value, digits)).join('/')
}

async function enterCenter(texts: readonly string[]) {
  if (!texts.every(isNumber)) return refuse('MAP_CENTER_ERROR')
  const [x = 0, y = 0] = texts.map(Number)
  return (await OMap.setMapCenter(x, y)) ? texts.map(formatTyped).join('/') : undefined
}

/**
 * The row shows and takes the number behind "1:", but the map is given a ratio: 25000 typed is set
 * as 1 / 25000 = 0.00004.
 */
async function enterScale([text = '']: readonly string[]) {
  if (!isScale(text)) return refuse('MAP_SCALE_ERROR')
  return (await OMap.setMapScale(1 / Number(text))) ? `1:${formatTyped(text)}` : undefined
}

function refuse(reason: 'MAP_CENTER_ERROR' | 'MAP_SCALE_ERROR'): undefined {
  Toast.show(words().Prompt[reason])
}
