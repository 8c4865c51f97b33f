/*
 * Offers the transfer methods, with a row for none of them on top. That row sets the map at once,
 * reports to `cb` and goes back. The others open the form of their parameters and hand `cb` on, so
 * that the method is set and reported from there.
 */
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { type SettingRow, transferData } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

const unset: readonly Setting[] = []
/**
 * The first row has to match `none` in the settings below; the rest follow transferData in both
 * lists.
 */
const methods = (): SettingRow[] => [
  { title: words().Map_Layer.LAYER_NONE, iconType: 'text', value: '' },
  ...transferData(),
]

/** The ways from one datum to another. Without one, data come to the map as their own systems know it. */
export function TransferMethods({ title, cb }: SettingsParams) {
  const page = usePageName()
  const list = useSettings(methods, unset)
  const none: Setting = {
    // `title` is the tapped row's here, so `cb` receives the word for no method. When the map
    // refuses, the page stays open and `cb` isn't called.
    async press(_, title) {
      const { SETTING_SUCCESS, SETTING_FAILED } = words().Prompt
      if (!(await OMap.setCoordSysTransMethodAndParams({ coordSysTransMethod: '' })))
        return Toast.show(SETTING_FAILED)
      cb?.(title)
      NavigationService.goBack(page)
      Toast.show(SETTING_SUCCESS)
    },
  }
  const open: Setting = {
    press: (_, title) =>
      NavigationService.navigate('SecondMapSettings6', {
        title,
        cb,
        rightBtn: words().Map_Settings.CONFIRM,
      }),
  }
  return (
    <SettingsFrame title={title}>
      <SettingList list={list} settings={[none, ...transferData().map(() => open)]} />
    </SettingsFrame>
  )
}
