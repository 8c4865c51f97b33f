/*
 * Joins one kind of placeable thing to the camera page: title and picture go to ArPage, its steps
 * to the bottom bar by way of placementPages. The last known position is kept in a ref, filled
 * from `point` and then from AR states that carry a place, and handed to the engine by
 * setPosition. Unmounting sends leavePlace.
 */
import { useEffect, useRef, useState } from 'react'
import { type ArState, onPlacementFault } from '@/bridge/EngineBridge'
import { BottomBar } from '@/components'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName } from '@/utils/navigation/page'
import { ArPage } from '../ArPage'
import { type Placeable, placeables } from './placeables'
import { placementPages } from './placementPages'
import { tellNotPlaced } from './tellNotPlaced'

interface PlacingProps {
  /** Longitude and latitude of where the device stands. */
  point?: { x: number; y: number }
}

/** Things of one kind are placed in the camera's picture, moved and deleted. They are kept as they stand. */
function PlacingPage({ thing, point }: PlacingProps & { thing: Placeable }) {
  const page = usePageName()
  /** Where the device is when a session begins. */
  const start = useRef(point)
  const [getData] = useState(() => placementPages(thing))

  useEffect(() => onPlacementFault(tellNotPlaced), [])
  useEffect(() => () => thing.leavePlace(), [thing])

  // Sends nothing while no position is known.
  const stand = () => start.current && thing.setPosition(start.current.x, start.current.y)
  // The place is taken up before stand runs, so a state with both place and compass sends the new
  // position, not the previous one. Without a compass, nothing is sent until onSouth.
  const hear = ({ place, hasCompass }: ArState) => {
    if (place) start.current = { x: place.lon, y: place.lat }
    if (hasCompass) stand()
  }
  return (
    <ArPage
      title={thing.title()}
      view={thing.Picture}
      back={() => NavigationService.goBack(page)}
      onAr={hear}
      onSouth={stand}
    >
      <BottomBar getData={getData} />
    </ArPage>
  )
}

export const ARVideoView = (given: PlacingProps) => <PlacingPage thing={placeables.video} {...given} />
export const ARImageView = (given: PlacingProps) => <PlacingPage thing={placeables.image} {...given} />
export const ARWebView = (given: PlacingProps) => <PlacingPage thing={placeables.web} {...given} />
export const ARTextView = (given: PlacingProps) => <PlacingPage thing={placeables.text} {...given} />
