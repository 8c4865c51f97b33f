import { type ComponentProps, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { OMapSuspension } from '@/bridge/OMapSuspension'
import { logFailure } from '@/bridge/operations'
import { native } from '@/bridge/registry'
import { type MapViewHandle, OVMapView } from '@/bridge/views/OVMapView'
import { platform } from '@/platform/platform'
import { IOS_TOP } from '@/platform/screenMetrics'
import { scaleSize } from '@/platform/screenShape'

interface Properties extends ComponentProps<typeof View> {
  ref?: Ref<MapSuspensionHandle>
  /** The map can be used from then on. */
  onGetInstance?(handle: MapViewHandle): void
  addCalloutByLongPress?: boolean
}

export interface MapSuspensionHandle {
  /** The middle of the small map, seen from the left end of the header's lower edge. */
  setVisible(isVisible: boolean, point?: { x?: number; y?: number }): void
}

/** In design units. */
const [side, header] = [400, 88]

/** Without a point it lies in the corner, below the header. */
function placeAround(point: { x?: number; y?: number } = {}) {
  const size = scaleSize(side)
  const { x = size / 2, y = size / 2 } = point
  const top = scaleSize(header) + (platform.os === 'ios' ? IOS_TOP : 0)
  return { width: size, height: size, left: x - size / 2, top: y - size / 2 + top }
}

/** A small map that floats over another one and shows the open map, until `OMapSuspension` opens another. */
export function OVMapSuspension({
  ref,
  onGetInstance,
  addCalloutByLongPress: _long,
  style: _style,
  ...more
}: Properties) {
  const [place, setPlace] = useState<ReturnType<typeof placeAround>>()
  useImperativeHandle(
    ref,
    () => ({
      setVisible: (isVisible, point) => setPlace(isVisible ? placeAround(point) : undefined),
    }),
    [],
  )
  return place && <SmallMap {...more} style={[styles.box, place]} onGetInstance={onGetInstance} />
}
OVMapSuspension.Image = OVMapView.Image

function SmallMap({
  onGetInstance,
  ...more
}: Pick<Properties, 'onGetInstance'> & ComponentProps<typeof View>) {
  const frame = useRef<View>(null)
  const tell = useRef(onGetInstance)
  tell.current = onGetInstance

  useEffect(() => {
    const service = native('OMapSuspension')
    const placed = service.place(frame.current as unknown as HTMLElement)
    const open = async () => {
      const id = await placed
      if (await OMapSuspension.openMap(id)) tell.current?.({ _OVMapViewId: id })
    }
    const failed = (error: unknown) => logFailure('OVMapSuspension', error)
    open().catch(failed)
    return () => void placed.then(service.remove).catch(failed)
  }, [])
  return <View {...more} role="application" ref={frame} />
}

const styles = StyleSheet.create({
  box: {
    position: 'absolute',
    overflow: 'hidden',
    borderRadius: 12,
    boxShadow: '0 2px 10px rgba(0, 0, 0, 0.35)',
  },
})
