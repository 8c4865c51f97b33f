/*
 * Ties AR pictures to the services that put things into them. The simple views differ only in the
 * function that ThingsView calls when they go. The two model views run their service themselves:
 * one follows the application's state, the other resumes once on mounting, and both destroy it on
 * unmounting.
 */
import { useEffect, useRef } from 'react'
import { StyleSheet } from 'react-native'
import { appState } from '@/platform/appState'
import { orientation } from '@/platform/orientation'
import { OARNavigationView } from '../OARNavigationView'
import { OARImage, OARText, OARVideoView, OARWebView } from '../OARPlacement'
import { OCastModelOperateView, OProjectModelView } from '../OProjectModelView'
import { ArView, type ArViewProps } from './ArView'

/** The camera's picture, whose service lets go of all that it has put there when the view goes. */
function ThingsView({ release, ...more }: ArViewProps & { release(): unknown }) {
  // Holds the function of the first render, so the effect needs no dependencies and lets go once,
  // on unmounting, not at each render.
  const end = useRef(release)
  useEffect(() => () => void end.current(), [])
  return <ArView {...more} />
}

export const OVARImageView = (props: ArViewProps) => <ThingsView {...props} release={OARImage.onDestroy} />
export const OVARVideoView = (props: ArViewProps) => (
  <ThingsView {...props} release={OARVideoView.onDestroy} />
)
export const OVARWebView = (props: ArViewProps) => <ThingsView {...props} release={OARWebView.onDestroy} />
export const OVARTextView = (props: ArViewProps) => <ThingsView {...props} release={OARText.onDestroy} />
/**
 * Here the path is cleared, where the other views call onDestroy.
 */
export const OVARNavigationView = (props: ArViewProps) => (
  <ThingsView {...props} release={OARNavigationView.clearNavPath} />
)

/** Nobody looks at a model behind a locked screen: it waits. */
export function OVProjectModelView(props: ArViewProps) {
  useEffect(() => {
    // Only changes of state are handled here; mounting itself calls neither of the two.
    const end = appState.onChange((isActive) =>
      isActive ? OProjectModelView.onResume() : OProjectModelView.onPause(),
    )
    return () => {
      // The following ends first, so that no change of state can resume a service that is being
      // destroyed.
      end()
      void OProjectModelView.onDestory()
    }
  }, [])
  return <ArView {...props} />
}

export function OVCastModelOperateView({
  language: _language,
  ...more
}: ArViewProps & { language?: string }) {
  useEffect(() => {
    // This view asks for upright orientation before its service resumes. Neither call is waited
    // for.
    void orientation.lock('PORTRAIT')
    void OCastModelOperateView.onResume()
    return () => void OCastModelOperateView.onDestroy()
  }, [])
  return <ArView {...more} customStyle={styles.belowHeader} />
}

/**
 * Leaves the upper 45 units free and cuts off what would reach beyond the frame.
 */
const styles = StyleSheet.create({
  belowHeader: { position: 'absolute', top: 45, left: 0, right: 0, bottom: 0, overflow: 'hidden' },
})
