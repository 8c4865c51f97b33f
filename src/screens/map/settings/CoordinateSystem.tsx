/*
 * Shows the map's coordinate system, leads to copying another one, switches projection on the fly
 * and names the transfer method in use. The pages opened from here report back through `cb`, which
 * writes the chosen name into its row without reading the map again. The switch also changes what
 * the method row may show, so turning it refreshes that row as well.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { coordinateSystemSettings } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { CopiedSystem } from './copySystem'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

/**
 * Places in `settings`, counted from 0; they have to move along when an entry is added or
 * reordered.
 */
const systemRow = 0
const methodRow = 3

/** In the order of `coordinateSystemSettings`. */
const settings: readonly Setting[] = [
  { read: () => OMap.getPrjCoordSys() },
  {
    press: (list, title) =>
      NavigationService.navigate('SecondMapSettings7', {
        title,
        cb: ({ prjCoordSysName }: CopiedSystem) => list.show(systemRow, prjCoordSysName),
      }),
  },
  {
    read: () => OMap.getMapDynamicProjection(),
    async turn(on, list) {
      await OMap.setMapDynamicProjection(on)
      // Read after the switch has been set, since methodInUse asks the map whether projection is
      // on.
      list.show(methodRow, await methodInUse())
    },
  },
  {
    read: methodInUse,
    press: (list, title) =>
      NavigationService.navigate('SecondMapSettings5', {
        title,
        cb: (method: string) => list.show(methodRow, method),
      }),
  },
]

export const CoordinateSystem = ({ title }: SettingsParams) => (
  <SettingsFrame title={title}>
    <SettingList list={useSettings(coordinateSystemSettings, settings)} settings={settings} />
  </SettingsFrame>
)

/** Layers are only moved to another datum while they are projected on the fly. */
async function methodInUse(): Promise<string> {
  // SettingList compares the value with this same word to explain why the method row can't be used
  // yet.
  if (!(await OMap.getMapDynamicProjection())) return words().Map_Settings.OFF
  return (await OMap.getCoordSysTransMethod()) || words().Map_Layer.LAYER_NONE
}
