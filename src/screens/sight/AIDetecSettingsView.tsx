/*
 * Lets the user choose the detection model: `ModelSettings` gets two further models from here,
 * along with the engine's calls that read and set the one in use.
 */
import { OAIDetectView } from '@/bridge/EngineBridge'
import { type FurtherModel, ModelSettings } from './ModelSettings'

const further: readonly FurtherModel[] = [
  {
    ...{ key: 'DETECT_DUSTBIN_MODEL', name: 'detect_lajixiang_300' },
    ...{ title: 'DETECT_DUSTBIN_MODEL', icon: 'classify_dustbin' },
  },
  { key: 'ROAD_MODEL', name: 'road_crack_detect', title: 'ROAD_MODEL', icon: 'classify_road' },
]

/** Which model finds things in the camera's picture. */
export const AIDetecSettingsView = () => (
  <ModelSettings further={further} inUse={OAIDetectView.getDetectInfo} use={OAIDetectView.setDetectInfo} />
)
