/*
 * Brings up the bar of one method and tells the strip what is being collected, into which layer
 * and how. It is called again after each change of state, such as a walk that starts or stops,
 * since the bar shows only what held when it was built.
 */
import { DatasetType, OCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { store } from '@/store'
import { presentWork } from '../../../strip/presentWork'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { notes } from '../collection/notes'
import { fingersFor, isRoadMethod, type RoadMethod, titleOf } from './methods'
import { isTarget, targetTitle } from './roadTarget'

/** Shows the buttons for a way to collect roads as they are now. */
export async function showRoads(method: RoadMethod): Promise<void> {
  const { type, setToolbarVisible, showFullMap } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  // `type` is still the bar from before this call. Between two methods the tool's data is kept;
  // coming from anything else, such as the list of datasets, it is reset.
  await setToolbarVisible?.(true, method, { isFullScreen: false, resetToolModuleData: !isRoadMethod(type) })
  notes.add({ isRecording: OCollector.getTrackTime() !== undefined })
  const { layers } = store.getState().layers
  // The store calls the datasource's name an alias, so it is renamed to fit `isTarget`. If no
  // layer shows the target, `path` stays undefined.
  const taking = layers.find(({ datasetName, datasourceAlias: datasourceName }) =>
    isTarget({ datasetName, datasourceName }),
  )
  presentWork.say({
    bar: method,
    kind: DatasetType.LINE,
    subject: words().Application.LINE,
    layer: targetTitle() || words().Prompt.SELECT_LINE_DATASET,
    path: taking?.path,
    way: titleOf(method),
    hasPositions: fingersFor(method) === undefined,
  })
}
