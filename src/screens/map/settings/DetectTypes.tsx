/*
 * Offers a switch for each type of object that can be detected. Settings and rows both come from
 * getDetectTypesSettings, which keeps them in the same order. The settings are built once, when
 * the module loads, and keep just the key; the titles come from the rows.
 */
import { OAIDetectView } from '@/bridge/EngineBridge'
import { getDetectTypesSettings } from '@/store/settingMenus'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

const settings = getDetectTypesSettings().map(
  ({ key = '' }): Setting => ({
    // The view answers with the whole list of types in use, so a switch is on when its key is
    // among them.
    read: async () => (await OAIDetectView.getDetectArrayToUse()).includes(key),
    turn: (on) => OAIDetectView.setDetectItemEnable(key, on),
  }),
)

/** What is looked for in the camera's picture. */
export const DetectTypes = ({ title }: SettingsParams) => (
  <SettingsFrame title={title}>
    <SettingList list={useSettings(getDetectTypesSettings, settings)} settings={settings} />
  </SettingsFrame>
)
