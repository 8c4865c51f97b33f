/*
 * Lists the sources of a coordinate system and opens the page of the one tapped. `cb` is handed on
 * unchanged, so the page that does the copying answers straight to the one that asked.
 */
import { copyCoordinate } from '@/store/settingMenus'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

const none: readonly Setting[] = []

/** Where to copy a coordinate system from. */
export function CopyCoordinateSystem({ title, cb }: SettingsParams) {
  // The inner title is that of the tapped row, not of this page, and it decides which page opens.
  const open = {
    press: (_: unknown, title: string) => NavigationService.navigate('SecondMapSettings4', { title, cb }),
  }
  return (
    <SettingsFrame title={title}>
      <SettingList list={useSettings(copyCoordinate, none)} settings={[open, open, open]} />
    </SettingsFrame>
  )
}
