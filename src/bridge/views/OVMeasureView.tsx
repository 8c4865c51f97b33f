/*
 * Wraps the AR picture for measuring, once for distances and once for areas, with the service as
 * the only difference. A page shows or hides the picture through the ref, and hiding unmounts
 * ArView. On iOS the service's session also starts and ends with the application's state.
 */
import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { appState } from '@/platform/appState'
import { platform } from '@/platform/platform'
import { OMeasureAreaView, OMeasureView } from '../OMeasureView'
import { ArView, type ArViewProps } from './ArView'

export interface MeasureViewHandle {
  /** Hidden, the picture gives the camera back, and ends what is measured in it. */
  setVisible(isVisible: boolean): void
}

interface MeasureViewProps extends Omit<ArViewProps, 'ref'> {
  ref?: Ref<MeasureViewHandle>
}

interface MeasuringViewProps extends MeasureViewProps {
  service: Pick<typeof OMeasureView, 'startARSession' | 'endARSession' | 'setEnableSupport'>
}

function MeasuringView({ ref, service, ...props }: MeasuringViewProps) {
  const [isVisible, setIsVisible] = useState(true)
  // The handle is made anew when visibility changes, so that setVisible compares with the present
  // state and not with that of the first render.
  useImperativeHandle(
    ref,
    () => ({
      setVisible(next) {
        // Support is asked for only on the way from hidden to shown; a repeated setVisible(true)
        // doesn't ask again.
        if (next && !isVisible) void service.setEnableSupport(true)
        setIsVisible(next)
      },
    }),
    [isVisible, service],
  )
  // iPhones take the camera away from whoever goes to the background.
  useEffect(() => {
    // On other platforms nothing is subscribed, and the effect has no cleanup.
    if (platform.os === 'ios')
      return appState.onChange(
        (isActive) => void (isActive ? service.startARSession() : service.endARSession()),
      )
  }, [service])
  return isVisible && <ArView {...props} />
}

export const OVMeasureView = (props: MeasureViewProps) => <MeasuringView {...props} service={OMeasureView} />
export const OVMeasureAreaView = (props: MeasureViewProps) => (
  <MeasuringView {...props} service={OMeasureAreaView} />
)
