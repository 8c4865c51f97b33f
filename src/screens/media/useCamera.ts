import { type RefObject, useEffect, useRef, useState } from 'react'
import { type CameraFault, closeCamera, openCamera } from '@/platform/camera'

export interface CameraState {
  /** Shows what the camera sees. */
  preview: RefObject<HTMLVideoElement | null>
  /** There once the first picture has come. */
  stream?: MediaStream
  fault?: CameraFault
  open(): void
}

/** The camera, as long as the page that uses it is there. */
export function useCamera(): CameraState {
  const preview = useRef<HTMLVideoElement>(null)
  const [state, setState] = useState<Pick<CameraState, 'stream' | 'fault'>>({})
  const [attempt, setAttempt] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: every attempt opens it anew
  useEffect(() => {
    let isWanted = true
    let opened: MediaStream | undefined
    // When the page has gone, its reference has gone before.
    const video = preview.current
    const close = () => {
      if (opened) closeCamera(opened, video)
    }
    const start = async () => {
      opened = await openCamera(() => isWanted && setState({ fault: 'busy' }))
      if (!isWanted || !video) return close()
      // The device gives the camera to somebody else, or it was unplugged.
      opened.getVideoTracks()[0]?.addEventListener('ended', () => setState({ fault: 'busy' }))
      video.srcObject = opened
      await video.play()
      if (isWanted) setState({ stream: opened })
    }
    start().catch((error) => {
      close()
      if (isWanted) setState({ fault: error.code ?? 'busy' })
    })
    return () => {
      isWanted = false
      close()
    }
  }, [attempt])

  function open() {
    setState({})
    setAttempt(attempt + 1)
  }
  return { preview, ...state, open }
}
