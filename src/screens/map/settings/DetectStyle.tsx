import { OAIDetectView } from '@/bridge/EngineBridge'
import { getDetectStyleSettings } from '@/store/settingMenus'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

/** In the order of `getDetectStyleSettings`. */
const settings: readonly Setting[] = [
  { read: () => OAIDetectView.isDrawTileEnable(), turn: (on) => OAIDetectView.setDrawTileEnable(on) },
  {
    read: () => OAIDetectView.isDrawConfidenceEnable(),
    turn: (on) => OAIDetectView.setDrawConfidenceEnable(on),
  },
  {
    read: () => OAIDetectView.getIsCountTrackedMode(),
    turn: (on) => (on ? OAIDetectView.startCountTrackedObjs() : OAIDetectView.stopCountTrackedObjs()),
  },
]

/** How the frames round found things look, and whether these are counted. */
export const DetectStyle = ({ title }: SettingsParams) => (
  <SettingsFrame title={title}>
    <SettingList list={useSettings(getDetectStyleSettings, settings)} settings={settings} />
  </SettingsFrame>
)
