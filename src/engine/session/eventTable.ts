import type { Delivery } from '@/platform/chatLine'
import type { Fix } from '@/platform/position'
import type { guidanceEvents } from '../ar/guidance/guidanceEvents'
import type { PlacementEvent, placementFault } from '../ar/things/placementEvents'
import type { ArEvent } from '../codes/ArEvent'
import type { EventConst } from '../codes/EventConst'
import type { ServiceEvent } from '../codes/ServiceEvent'
import type { DatasetRef } from '../data/types'
import type { MapDocument } from '../document/types'
import type { Change } from '../edit/PendingEdit'
import type { OnlineAnalysisResult } from '../online/serverAnalysis'
import type { PlayState } from '../plot/animation/Player'
import type { SceneDocument } from '../scene/types'
import type { SelectedObject, SelectedObjects } from '../selection'
import type { StoredObject } from '../services/cowork'
import type { Classification } from '../services/OAIClassifyView'
import type { MediaInfo } from '../services/OMediaCollector'
import type { LegendItem } from '../view/legend'
import type { ScaleBar } from '../view/scaleBar'
import type { DrawnMap } from '../view/types'
import type { Following } from './followed'
import type { DatasetMove } from './lastingRef'

/** Where a finger touched the map: in layout units of the screen, and as longitude and latitude. */
export interface GestureEvent {
  screenPoint: { x: number; y: number }
  LLPoint: { x: number; y: number }
}

/** In percent. One platform wraps it. */
type Progress = number | { progress: number }

interface FileProgress {
  talkId: string
  msgId: number
  percentage: number
}

/** Every event that the engine and its services tell, with what comes with it. Callers outside know the names. */
export interface EventTable extends Record<PlacementEvent, { id: string }> {
  mapReplaced: MapDocument | null
  /** Its path. */
  mapSaved: string
  /** All that a tool has changed was taken back. */
  mapGivenBack: undefined
  /** To be done to changed maps that nobody has saved yet, too. */
  mapsChanged: Following & { next: (document: MapDocument) => MapDocument }
  scenesChanged: (document: SceneDocument) => SceneDocument
  viewReplaced: DrawnMap | null
  chartsChanged: undefined
  dataChanged: DatasetRef
  datasetMoved: Following & DatasetMove
  objectsStored: Change[]
  /** The layer's name. */
  plotLayerMade: string
  /** Whether it begins. */
  collecting: boolean
  guided: boolean

  [EventConst.MAP_LONG_PRESS]: GestureEvent
  [EventConst.MAP_SINGLE_TAP]: GestureEvent
  [EventConst.MAP_DOUBLE_TAP]: GestureEvent
  [EventConst.MAP_TOUCH_BEGAN]: GestureEvent
  [EventConst.MAP_TOUCH_END]: GestureEvent
  [EventConst.MAP_SCROLL]: GestureEvent
  [EventConst.MAP_GEOMETRY_SELECTED]: SelectedObject
  [EventConst.MAP_GEOMETRY_MULTI_SELECTED]: SelectedObjects
  [EventConst.MAP_LEGEND_CONTENT_CHANGE]: LegendItem[]
  [EventConst.MAP_SCALEVIEW_CHANGE]: ScaleBar
  [EventConst.IS_FLOOR_HIDDEN]: { currentFloorID: string }
  [EventConst.MATCH_IMAGE_RESULT]: { result: boolean }
  [EventConst.PLOT_ANIMATION]: PlayState
  [EventConst.MEDIA_CAPTURE_TAP_ACTION]: MediaInfo
  [EventConst.USER_GEOMETRY_STORED]: StoredObject
  /** Where the callout stands on the screen. */
  [EventConst.USER_MESSAGE_CALLOUT_TAP]: { messageID: number; x: number; y: number }

  /** The photo's path. */
  [EventConst.ILLEGALLYPARK]: string
  /** The gesture, a comma, and how sure it is. */
  [EventConst.POSE_CHANGED]: { poseType: string }
  [EventConst.RECOGNIZE_IMAGE]: Classification

  [EventConst.ONLINE_ANALYST_RESULT]: OnlineAnalysisResult
  [EventConst.ONLINE_SERVICE_LOGIN]: true
  [EventConst.ONLINE_SERVICE_LOGOUT]: true
  [EventConst.ONLINE_SERVICE_UPLOADING]: Progress
  [EventConst.ONLINE_SERVICE_UPLOADED]: boolean
  [EventConst.ONLINE_SERVICE_UPLOADFAILURE]: boolean
  [EventConst.ONLINE_SERVICE_DOWNLOADING]: Progress
  [EventConst.ONLINE_SERVICE_DOWNLOADED]: boolean
  [EventConst.ONLINE_SERVICE_DOWNLOADFAILURE]: boolean
  /** The address. */
  [EventConst.ONLINE_SERVICE_REVERSEGEOCODING]: string
  [EventConst.MESSAGE_SERVICE_RECEIVE]: Delivery
  [EventConst.MESSAGE_SERVICE_SEND_FILE]: FileProgress
  [EventConst.MESSAGE_SERVICE_RECEIVE_FILE]: FileProgress
  /** The receiver's name. */
  [EventConst.LOCATION_SEARCH_DEVICE]: string

  // Nobody tells these, but callers may listen.
  [EventConst.ZANDOR_SERVICE_UPLOADING]: never
  [EventConst.ZANDOR_SERVICE_UPLOADED]: never
  [EventConst.ZANDOR_SERVICE_DOWNLOADING]: never
  [EventConst.COLLECTION_CHANGE]: never
  [EventConst.COLLECTION_SENSER_CHANGE]: never

  // In the camera's picture. Lengths are metres.
  /** A text with its unit. */
  [ArEvent.HEIGHT]: { currentHeight: string }
  [ArEvent.DISTANCE]: { current: number }
  /** Of what is measured, or of a walk. */
  [ArEvent.TOTAL_LENGTH]: { total?: number; totalLength?: number }
  [ArEvent.TOTAL_AREA]: { totalArea: number }
  [ArEvent.TO_LAST]: { tolast: number }
  [ArEvent.SEARCHING]: undefined
  [ArEvent.FOUND]: undefined
  [guidanceEvents.arrived]: undefined
  [guidanceEvents.astray]: undefined
  /** The error. */
  [placementFault]: unknown

  [ServiceEvent.REQUESTFAILED]: { serviceId: string; message: string }
  [ServiceEvent.REQUESTSUCCESS]: { serviceId: string; answer: unknown }
  [ServiceEvent.RECEIVERESPONSE]: { serviceId: string; answer: unknown }
  [ServiceEvent.DATASERVICEFINISHED]: { serviceId: string; answer: unknown }
  'com.orvane.RN.JSLocationManager.location_changed_event': Fix
}

export type EventName = keyof EventTable
