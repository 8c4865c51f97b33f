import { BufferEndType } from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { words } from '@/language'
import { bufferEnds } from './BufferForm'
import { SettingFrame } from './SettingFrame'

/** How a route would be widened. Nothing takes these settings yet. */
export const RouteForm = ({ close }: { close(): void }) => (
  <SettingFrame title={words().Analyst_Labels.PARAMETER_SETTINGS} cancel={close}>
    <Row type="text_btn" title={words().Workspace_Tools.BUFFER_DATA} value="" />
    <Row
      type="radio_group"
      title={words().Analyst_Labels.BUFFER_TYPE}
      radioColumn={1}
      radioArr={bufferEnds()}
      defaultValue={BufferEndType.ROUND}
    />
    <Row
      type="choose_number"
      title={words().Analyst_Labels.BUFFER_RADIUS}
      unit="m"
      minValue={1}
      maxValue={50}
      defaultValue={2}
    />
  </SettingFrame>
)
