/*
 * Joins two groups of switches for the camera's detection view into one page. The rows come from
 * two lists, while `settings` is one list matched to them by place alone. A row is read through
 * its `read`, and a tap goes through its `turn` to the detection view, after which SettingList
 * moves the switch.
 */
import { OAIDetectView } from '@/bridge/EngineBridge'
import { getDetectModeSettings, getDetectStyleSettings } from '@/store/settingMenus'
import type { Setting } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

/**
 * The style rows come first; swapping the two groups, or adding a row to the first, shifts which
 * setting a later row gets.
 */
const rows = () => [...getDetectStyleSettings(), ...getDetectModeSettings()]

/** In the order of the rows. */
const settings: readonly Setting[] = [
  { read: () => OAIDetectView.isDrawTileEnable(), turn: (on) => OAIDetectView.setDrawTileEnable(on) },
  {
    read: () => OAIDetectView.isDrawConfidenceEnable(),
    turn: (on) => OAIDetectView.setDrawConfidenceEnable(on),
  },
  {
    read: () => OAIDetectView.getIsCountTrackedMode(),
    // Counting has no setter that takes a flag, so the switch picks between a start and a stop
    // call.
    turn: (on) => (on ? OAIDetectView.startCountTrackedObjs() : OAIDetectView.stopCountTrackedObjs()),
  },
  {
    read: () => OAIDetectView.isProjectionModeEnable(),
    turn: (on) => OAIDetectView.setProjectionModeEnable(on),
  },
  { read: () => OAIDetectView.isPOIOverlapEnable(), turn: (on) => OAIDetectView.setPOIOverlapEnable(on) },
  { read: () => OAIDetectView.isPolymerize(), turn: (on) => OAIDetectView.setIsPolymerize(on) },
]

/** How things look that are found in the camera's picture, whether they are counted, and where they go on the map. */
export const DetectStyle = ({ title }: SettingsParams) => (
  <SettingsFrame title={title}>
    <SettingList list={useSettings(rows, settings)} settings={settings} />
  </SettingsFrame>
)
