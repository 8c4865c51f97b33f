import type { MenuPoint } from '@/components/Pop/menuPlace'
import { isAcross } from '@/components/useDevice'
import type { DeviceRecord } from '@/store/slices/device'

/** Where a tool asks about what it has drawn: in the corner beside its buttons, so that the drawing is seen. */
export function besideTool(device: DeviceRecord, toolbar: number): MenuPoint {
  const { width, height } = device
  const size = { width: 320, height: 180 }
  return isAcross(device)
    ? { ...size, x: width - toolbar, y: height }
    : { ...size, x: width, y: height - toolbar }
}
