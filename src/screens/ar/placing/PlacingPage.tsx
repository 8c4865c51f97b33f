import { useEffect, useState } from 'react'
import { onPlacementFault } from '@/bridge/EngineBridge'
import { BottomBar } from '@/components'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName, usePageParams } from '@/utils/navigation/page'
import { ArPage } from '../ArPage'
import { type Placeable, placeables } from './placeables'
import { placementPages } from './placementPages'
import { tellNotPlaced } from './tellNotPlaced'

interface Params {
  /** Longitude and latitude of where the device stands. */
  point: { x: number; y: number }
}

/** The engine's view needs so long, in ms, until it can be told where it is. */
const settling = 1000

/** Things of one kind are placed in the camera's picture, moved and deleted. They are kept as they stand. */
function PlacingPage({ thing }: { thing: Placeable }) {
  const { point } = usePageParams<Params>()
  const page = usePageName()
  const [getData] = useState(() => placementPages(thing))

  useEffect(() => onPlacementFault(tellNotPlaced), [])
  useEffect(() => () => thing.leavePlace(), [thing])
  useEffect(() => {
    if (!point) return
    const timer = setTimeout(() => thing.setPosition(point.x, point.y), settling)
    return () => clearTimeout(timer)
  }, [thing, point])

  return (
    <ArPage title={thing.title()} view={thing.Picture} back={() => NavigationService.goBack(page)}>
      <BottomBar getData={getData} />
    </ArPage>
  )
}

export const ARVideoView = () => <PlacingPage thing={placeables.video} />
export const ARImageView = () => <PlacingPage thing={placeables.image} />
export const ARWebView = () => <PlacingPage thing={placeables.web} />
export const ARTextView = () => <PlacingPage thing={placeables.text} />
