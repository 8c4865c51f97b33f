import { words } from '@/components/words'
import { transferData } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

const none: readonly Setting[] = []

/** The ways from one datum to another. */
export function TransferMethods({ title, cb }: SettingsParams) {
  const list = useSettings(transferData, none)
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
      <SettingList list={list} settings={(list.rows ?? []).map(() => open)} />
    </SettingsFrame>
  )
}
