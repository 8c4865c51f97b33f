import { type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import type { CameraWatch, Seen, SightFault } from '@/engine/sight/CameraWatch'

interface Properties<Answer> {
  camera: CameraWatch<Answer>
  /** The whole picture is seen, with bars where the frame has another shape. */
  isWhole?: boolean
  /** Layout units at its top over which something else lies. */
  coveredTop?: number
  /** Told what keeps the camera or its model from working, and nothing once they work. */
  onFault?: (fault?: SightFault) => void
  /** Lies exactly on the picture, of which `part` is seen. */
  children?: (seen: Seen<Answer>, part: Part) => ReactNode
}

/** Sides in parts of a picture. */
export interface Part {
  left: number
  top: number
  right: number
  bottom: number
}

interface Size {
  width: number
  height: number
}

/** What the camera shows, filling its frame, as long as this is there. */
export function CameraPicture<Answer>({
  camera,
  isWhole = false,
  coveredTop = 0,
  onFault,
  children,
}: Properties<Answer>) {
  const stage = useRef<View>(null)
  const video = useRef<HTMLVideoElement>(null)
  const [frame, setFrame] = useState<Size>()
  const [picture, setPicture] = useState<Size>()
  const seen = useSyncExternalStore(camera.onChange, camera.snapshot)
  const tell = useRef(onFault)
  tell.current = onFault

  useEffect(() => {
    let end: (() => void) | undefined
    // Whoever moves the picture out of sight doesn't need the camera.
    const observer = new IntersectionObserver(([entry]) => {
      end?.()
      end = entry?.isIntersecting ? camera.show(video.current!) : undefined
    })
    observer.observe(stage.current as unknown as HTMLElement)
    return () => {
      observer.disconnect()
      end?.()
    }
  }, [camera])
  useEffect(() => void tell.current?.(seen.fault), [seen.fault])

  const pick = isWhole ? Math.min : Math.max
  const scale = frame && picture && pick(frame.width / picture.width, frame.height / picture.height)
  const size = scale && picture && { width: picture.width * scale, height: picture.height * scale }
  const place =
    size && frame
      ? { ...size, left: (frame.width - size.width) / 2, top: (frame.height - size.height) / 2 }
      : StyleSheet.absoluteFillObject
  const hidden = (side: 'width' | 'height') =>
    size && frame ? Math.max(0, (1 - frame[side] / size[side]) / 2) : 0
  const [across, down] = [hidden('width'), hidden('height')]
  const top = down + (size ? coveredTop / size.height : 0)
  const part = { left: across, top, right: 1 - across, bottom: 1 - down }
  return (
    <View
      ref={stage}
      onLayout={({ nativeEvent: { layout } }) => setFrame({ width: layout.width, height: layout.height })}
      style={styles.frame}
    >
      <View style={[styles.picture, place]}>
        <video
          ref={video}
          muted
          playsInline
          aria-hidden
          onResize={({ currentTarget: { videoWidth: width, videoHeight: height } }) =>
            setPicture({ width, height })
          }
          style={{ width: '100%', height: '100%', transform: camera.isMirror ? 'scaleX(-1)' : undefined }}
        />
        {children?.(seen, part)}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden', backgroundColor: '#000000' },
  picture: { position: 'absolute' },
})
