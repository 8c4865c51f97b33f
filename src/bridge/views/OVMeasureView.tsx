import { useEffect } from 'react'
import { appState } from '@/platform/appState'
import { platform } from '@/platform/platform'
import { OMeasureAreaView, OMeasureView } from '../OMeasureView'
import { ArView, type ArViewProps } from './ArView'

type Measuring = Pick<typeof OMeasureView, 'startARSession' | 'endARSession'>

/** iPhones take the camera away from whoever goes to the background. */
function useRest({ startARSession, endARSession }: Measuring): void {
  useEffect(() => {
    if (platform.os === 'ios')
      return appState.onChange((isActive) => void (isActive ? startARSession() : endARSession()))
  }, [startARSession, endARSession])
}

export function OVMeasureView(props: ArViewProps) {
  useRest(OMeasureView)
  return <ArView {...props} />
}

export function OVMeasureAreaView(props: ArViewProps) {
  useRest(OMeasureAreaView)
  return <ArView {...props} />
}
