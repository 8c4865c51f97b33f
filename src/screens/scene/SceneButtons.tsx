import { useEffect, useRef } from 'react'
import { View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { words } from '@/language'
import { float } from '../map/float'
import { between, button, type MapControllerHandle } from '../map/MapController'

/** How often a held button asks for a step, and how often the needle is turned, in ms. */
const [pace, look] = [4, 600]
const step = 0.025

interface SceneButtonsProps extends Pick<MapControllerHandle, 'setCompass'> {
  heading: number
}

/** Zooms the scene for as long as a finger stays, and says where the north is. */
export function SceneButtons({ heading, setCompass }: SceneButtonsProps) {
  const holding = useRef<ReturnType<typeof setInterval>>(undefined)
  useEffect(() => {
    const timer = setInterval(() => void OScene.getcompass().then(setCompass, () => {}), look)
    return () => {
      clearInterval(timer)
      clearInterval(holding.current)
    }
  }, [setCompass])

  const release = () => clearInterval(holding.current)
  function hold(by: number) {
    release()
    const zoom = () => void OScene.zoom(by).catch(release)
    zoom()
    holding.current = setInterval(zoom, pace)
  }
  /** Whoever looks north already goes back to where the scene opened. */
  async function faceNorth() {
    const isNorth = Math.round(await OScene.getcompass()) % 360 === 0
    await (isNorth ? OScene.resetCamera() : OScene.setHeading())
    setCompass(0)
  }

  const { icon_enlarge, icon_narrow, icon_navigation } = getPublicAssets().common
  const { ZOOM_IN, ZOOM_OUT, TURN_NORTH } = words().Application
  const zoomButton = (title: string, image: { uri: string }, by: number) => (
    <MTBtn image={image} aria-label={title} onPressIn={() => hold(by)} onPressOut={release} {...button} />
  )
  return (
    <>
      <View style={float.card}>
        {zoomButton(ZOOM_IN, icon_enlarge, step)}
        <View style={between} />
        {zoomButton(ZOOM_OUT, icon_narrow, -step)}
      </View>
      <View style={float.card}>
        <MTBtn
          image={icon_navigation}
          aria-label={TURN_NORTH}
          onPress={() => void faceNorth()}
          style={button.style}
          imageStyle={[button.imageStyle, { transform: [{ rotate: `${heading}deg` }] }]}
        />
      </View>
    </>
  )
}
