/** What the engine's operations and events take and answer. */

export type { InterpolationParams } from '@/engine/analysis/interpolateDataset'
export type { TransformationKind } from '@/engine/codes/TransformationMode'
export type { PositionReport } from '@/engine/collect/PositionReport'
export type { LayerRecord } from '@/engine/document/layerRecord'
export type { SystemFacts } from '@/engine/geometry/systems/describeSystem'
export type { PlayState } from '@/engine/plot/animation/Player'
export type { AnimationNode } from '@/engine/plot/animation/types'
export type { ChosenDatasets } from '@/engine/registration/halfMap'
export type { GuidanceReport, GuidanceTrouble } from '@/engine/roads/guidance/Guide'
export type { ClipBox, SceneFault } from '@/engine/scene/types'
export type { SelectedLayer, SelectedObject } from '@/engine/selection'
export type { AttributeCell, AttributePage, NewField } from '@/engine/services/attributes'
export type { ClipLayer } from '@/engine/services/clip'
export type { SelectionRecord, TrackedObjects } from '@/engine/services/editing'
export type { HouseHeight } from '@/engine/services/houseHeights'
export type { NavigationData } from '@/engine/services/networks'
export type { Classification } from '@/engine/services/OAIClassifyView'
export type {
  AnalysisDataset,
  AnalysisOption,
  AnalysisResult,
  AnalysisWork,
  BufferParameter,
  ThiessenOption,
} from '@/engine/services/OAnalyst'
export type { Connection, DatasetEntry, FieldEntry, PlacedDatasetEntry } from '@/engine/services/ODatasource'
export type { MediaInfo, MediaRecord } from '@/engine/services/OMediaCollector'
export type {
  ConvertDatasetParams,
  CoordSysItem,
  DatumTransformParams,
} from '@/engine/services/OProcess'
export type { ControlPointSet, RectifyDatasetParams } from '@/engine/services/ORectifyView'
export type { SpeechHandlers } from '@/engine/services/OSpeechRecognizer'
export type { AnimationCreateInfo, AnimationEntry } from '@/engine/services/plotAnimation'
export type { RoadDataset } from '@/engine/services/roadCollecting'
export type { SceneObjects } from '@/engine/services/sceneObjects'
export type { TransformationRecord } from '@/engine/services/settings'
export type { SymbolRecord } from '@/engine/services/symbolLibraries'
export type { SearchResult } from '@/engine/services/tagging'
export type { GestureEvent } from '@/engine/session/eventTable'
export type { SightFault } from '@/engine/sight/CameraWatch'
export type { AiModelInfo } from '@/engine/sight/ChosenModel'
export type { SteeringMode } from '@/engine/sight/steerMap'
export type { LegendItem } from '@/engine/view/legend'
export type { ScaleBar } from '@/engine/view/scaleBar'
export type { DatasourceConnection } from '@/engine/workspace/datasourceConnection'
export type { UserRecord } from './ConfigUtils'
export type { CollectionTarget } from './OCollector'
export type {
  GestureHandlers,
  SelectionHandlers,
} from './OMap/listeners'
export type { ViewBounds } from './OMap/settings'
export type { EditStyle } from './OMap/view'
export type { WorkspaceInfo } from './OMap/workspace'
export type { Subscription } from './subscribe'
export type { SeenObject } from './views/OVAIDetectView'
export type { MapViewHandle } from './views/OVMapView'
