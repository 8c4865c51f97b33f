import { BufferEndType } from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { bufferEnds } from './BufferForm'
import { SettingFrame } from './SettingFrame'

/** How a route would be widened. Nothing takes these settings yet. */
export const RouteForm = ({ close }: { close(): void }) => (
  <SettingFrame title="参数设置" cancel={close}>
    <Row type="text_btn" title="缓冲数据" value="" />
    <Row
      type="radio_group"
      title="缓冲类型"
      radioColumn={1}
      radioArr={bufferEnds}
      defaultValue={BufferEndType.ROUND}
    />
    <Row type="choose_number" title="缓冲半径" unit="m" minValue={1} maxValue={50} defaultValue={2} />
  </SettingFrame>
)
