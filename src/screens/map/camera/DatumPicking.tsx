import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { TextBtn } from '@/components'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Pages } from '@/utils/navigation/pages'
import { Toast } from '@/utils/toast'
import { showOutcome, unplacedPlan } from '@/utils/whyFailed'
import type { Coordinate } from '../../navigation/CoordinateInputView'
import { MapSelectPoint } from '../../navigation/MapSelectPoint'
import type { PointPicking } from '../../navigation/plannedRoute'
import type { MapScreen } from '../MapScreen'

interface Request {
  /** Longitude and latitude that the page had. They come back to it unless another point is confirmed. */
  before?: Coordinate
  /** What the page was opened with. */
  pageParams: Pages['EnterDatumPoint']
}

export interface DatumPickingHandle {
  /** Call it before the map comes to the front. */
  begin(request: Request): void
  /** A tap on the map, as longitude and latitude. */
  choose(point: Coordinate): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    datumPicking?: DatumPickingHandle | null
  }
}

/** The coordinates below the map. */
const panelHeight = 100

interface View {
  center: Coordinate
  /** N of "1:N". */
  scale: number
}

/** From farther away nobody finds the place where they stand: N of "1:N". */
const farthest = 150_000

/** Brings the map to a place, and answers what it showed before. */
async function lookCloser(place?: Coordinate): Promise<View> {
  const seen = { center: await OMap.getMapCenter(), scale: await OMap.getMapScale() }
  if (place)
    await Promise.all([OMap.moveToPoint(place), seen.scale > farthest && OMap.setScale(1 / farthest)])
  return seen
}

async function lookBack({ center, scale }: View): Promise<void> {
  await OMap.setMapCenter(center.x, center.y)
  await OMap.setScale(1 / scale)
}

/** Marks the chosen point on the map. */
const markerTag = 118083

interface DatumPickingProps {
  ref: Ref<DatumPickingHandle>
  screen: Pick<MapScreen, 'showFullMap' | 'switchAr'>
  isFullMap(): boolean
  /** Another page is in front. */
  isCovered: boolean
}

/** Lets the user tap on the open map where they stand. It stays the map that it is, so that nothing of it is at stake. */
export function DatumPicking({ ref, screen, isFullMap, isCovered }: DatumPickingProps) {
  const [request, setRequest] = useState<Request>()
  const header = useRef<PointPicking>(null)
  const hadCamera = useRef(false)
  const isPicking = request !== undefined && !isCovered

  /** To the centimetre. On a plan without a coordinate system nobody can say where on the earth they stand. */
  async function choose(point: Coordinate) {
    if (!(await OMap.showMarker(point.x, point.y, markerTag))) return showOutcome('', unplacedPlan())
    const [x, y] = [point.x, point.y].map((degrees) => Number(degrees.toFixed(7))) as [number, number]
    header.current?.updateLatitudeAndLongitude({ x, y })
  }
  useImperativeHandle(ref, () => ({
    begin(next) {
      hadCamera.current = GLOBAL.showAIDetect === true
      void screen.switchAr(false)
      GLOBAL.SELECTPOINTLATITUDEANDLONGITUDE = next.before
      setRequest(next)
    },
    choose,
  }))

  const latest = useRef(screen)
  latest.current = screen
  // biome-ignore lint/correctness/useExhaustiveDependencies: it begins once, when the map has come to the front
  useEffect(() => {
    if (!isPicking) return
    // A route that shows has the map to itself.
    const wasFull = isFullMap()
    latest.current.showFullMap(true)
    GLOBAL.mapController?.setVisible(true)
    GLOBAL.mapController?.move({ bottom: panelHeight })
    GLOBAL.TouchType = TouchType.MAP_SELECT_POINT
    header.current?.setVisible(true)
    const seen = lookCloser(request.before)
    if (request.before) void choose(request.before)
    return () => {
      header.current?.setVisible(false)
      GLOBAL.TouchType = TouchType.NORMAL
      GLOBAL.mapController?.reset()
      latest.current.showFullMap(wasFull)
      void OMap.deleteMarker(markerTag)
      void seen.then(lookBack)
    }
  }, [isPicking])

  function end(point = request?.before) {
    if (!request) return
    setRequest(undefined)
    if (hadCamera.current) void screen.switchAr(true)
    GLOBAL.SELECTPOINTLATITUDEANDLONGITUDE = point
    NavigationService.navigate('EnterDatumPoint', request.pageParams)
  }
  function confirm() {
    const point = GLOBAL.SELECTPOINTLATITUDEANDLONGITUDE
    end(point)
    if (point) Toast.show(words().Profile.MAP_AR_DATUM_MAP_SELECT_POINT_SUCCEED)
  }
  return (
    <MapSelectPoint
      ref={header}
      headerProps={{
        title: words().Map_Main_Menu.SELECT_POINTS,
        selectPointType: 'selectPoint',
        backAction: () => end(),
        headerRight: <TextBtn btnText={words().Map_Settings.CONFIRM} btnClick={confirm} />,
      }}
    />
  )
}
