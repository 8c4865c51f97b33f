/*
 * Carries out what the buttons of the road tool ask for. `begin` sets up a dataset and shows the
 * track bar; after that, most actions look at the bar that is up. For a method by hand they work
 * on the drawing through `takeStep`, `saveEdit` and the map's action, otherwise on the positions
 * through the increment calls of `OMap`. `GLOBAL.INCREMENT_DATA` is the shared target, and
 * `preType` in the toolbar's data remembers the method while the datasets are listed.
 */
import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { getLayers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { storedOrTold } from '../../../storedOrTold'
import { takeStep } from '../../../takeStep'
import type { ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { dropSpareLayers } from '../collection/dropSpareLayers'
import { keepOnMap } from '../collection/keepOnMap'
import { searchPosition } from '../collection/searchPosition'
import { isSettled } from '../edit/isSettled'
import { saveEdit } from '../edit/saveEdit'
import { askForRoad } from '../roadCleaning/askForRoad'
import { mayDrop } from './mayDrop'
import { fingersFor, isRoadMethod, type RoadMethod } from './methods'
import { pauseWalk, recordWalk } from './recordWalk'
import { roadTarget } from './roadTarget'
import { showRoads } from './showRoads'

const { MAP_INCREMENT_GPS_TRACK, MAP_INCREMENT_CHANGE_METHOD, MAP_INCREMENT_CHANGE_NETWORK, MAP_TOPO_EDIT } =
  ConstToolType

interface Notes {
  /** The way to collect that was on before the list of datasets. */
  preType: RoadMethod
}

/**
 * Read at the moment of the press, so a button acts for the bar that is up then.
 */
const shown = (): ToolCode | undefined => ToolbarDispatcher.getParams().type

/** What the buttons of the tool do. */
export const roadAction = {
  /** Roads go into their own dataset until another one is chosen. Without one the map stays as it was. */
  async begin(): Promise<void> {
    try {
      await keepOnMap(async () => {
        // If the creation throws, the assignment doesn't happen and an earlier target stays as it
        // was.
        GLOBAL.INCREMENT_DATA = await OMap.createDefaultDataset(words().Application.OWN_ROADS)
      })
      await store.dispatch(getLayers(-1))
      await showRoads(MAP_INCREMENT_GPS_TRACK)
      GLOBAL.FloorListView?.setVisible(false)
    } catch (error) {
      // The full map was asked for before `begin` ran, so a failure has to take that back here.
      ToolbarDispatcher.getParams().existFullMap?.()
      tellFailure(words().Prompt.CREATE_FAILED, error)
    }
  },

  async start(): Promise<void> {
    if (!roadTarget()) return
    const going = await recordWalk(roadAction.stop, () => showRoads(MAP_INCREMENT_GPS_TRACK))
    // Only false means that no position is to be had; undefined must not stop the recording.
    if (going === false) await roadAction.stop()
  },
  async stop(): Promise<void> {
    await pauseWalk()
    // A walk goes on while the datasets are listed, so it can also end there. The bar is drawn
    // again only if it is the track's own; otherwise the list would be pushed aside.
    if (shown() === MAP_INCREMENT_GPS_TRACK) await showRoads(MAP_INCREMENT_GPS_TRACK)
  },
  /** Looking for satellites may take long. Nobody waits for it. */
  addPoint(): void {
    if (roadTarget()) void searchPosition(OMap.startGpsIncrement)
  },

  async undo(): Promise<void> {
    const isByHand = fingersFor(shown()) !== undefined
    // Drawing by hand and positions have separate histories. In both, only an exact false means
    // that nothing was left to undo.
    if ((await (isByHand ? takeStep('undo') : OMap.undoIncrement())) === false)
      Toast.show(words().Application.NOTHING_TO_UNDO)
  },
  async redo(): Promise<void> {
    const isByHand = fingersFor(shown()) !== undefined
    if ((await (isByHand ? takeStep('redo') : OMap.redoIncrement())) === false)
      Toast.show(words().Application.NOTHING_TO_REDO)
  },

  async cancel(): Promise<void> {
    const action = fingersFor(shown())
    if (action !== undefined) {
      await OMap.cancel()
      // The same action is set again after the cancel, so that the fingers can start the next road
      // without choosing the method anew.
      await OMap.setAction(action)
    } else if (await mayDrop()) {
      // Recording ends before the points are cleared, or new positions could arrive in the emptied
      // road. `mayDrop` asks only from two positions on.
      await roadAction.stop()
      await OMap.clearIncrementPoints()
    }
  },
  /** What can't be stored stays, to be submitted again. */
  async submit(): Promise<void> {
    if (!roadTarget()) return
    const action = fingersFor(shown())
    if (action !== undefined) {
      // The drawing action is set again only after a save that succeeded; otherwise the map is
      // left as it is.
      if (await saveEdit()) await OMap.setAction(action)
      return
    }
    // The walk is ended first, so the road doesn't grow while it is being stored.
    await roadAction.stop()
    try {
      storedOrTold(await OMap.submitIncrement(), 'line')
    } catch (error) {
      tellFailure(words().Prompt.SAVE_FAILED, error, whyNotDrawn(error))
    }
  },

  /** Shows the four ways to collect. */
  async changeMethod(): Promise<void> {
    // Unlike the list of datasets, this one pauses the walk, since another method would drop it
    // anyway.
    await pauseWalk()
    await open(MAP_INCREMENT_CHANGE_METHOD)
  },
  async methodSelected(method: RoadMethod): Promise<void> {
    const choose = () => roadAction.methodSelected(method)
    // Both the drawing and the walk must be dealt with before anything changes. A no to either
    // leaves points, action and bar alone. `choose` repeats the whole call, checks included.
    if (!(await isSettled(saveEdit, choose)) || !(await mayDrop())) return
    await OMap.clearIncrementPoints()
    // Methods that live on positions have no finger action, so there the fingers move the map.
    await OMap.setAction(fingersFor(method) ?? Action.PAN)
    await showRoads(method)
  },
  /** Shows the datasets that can take roads. A walk goes on meanwhile. */
  async changeNetwork(): Promise<void> {
    // Has to be read before `open`, which puts the list's own code in place of the method's.
    const type = shown()
    await open(MAP_INCREMENT_CHANGE_NETWORK)
    // Opened from the list of methods, the code is no method and isn't noted. `goOn` then uses an
    // earlier note, or the track if there is none.
    if (isRoadMethod(type)) ToolbarDispatcher.addData<Notes>({ preType: type })
  },
  showDatasets: () => open(MAP_INCREMENT_CHANGE_NETWORK),
  /** Back from the datasets to what was done before. */
  async goOn(): Promise<void> {
    await showRoads(ToolbarDispatcher.getData<Notes>().preType ?? MAP_INCREMENT_GPS_TRACK)
  },
  /** Hands over to the tools that clean roads up. */
  async topoEdit(): Promise<void> {
    // The checks run from left to right and stop at the first no, so nothing is saved when the
    // user wants to keep the walk. The points are cleared only after all three.
    if (!roadTarget() || !(await mayDrop()) || !(await saveEdit())) return
    await OMap.clearIncrementPoints()
    await OMap.setAction(Action.SELECT)
    await open(MAP_TOPO_EDIT)
    askForRoad()
  },

  async close(type: ToolCode): Promise<'asks' | undefined> {
    // Closing goes back one step here: from merging to the datasets, from the datasets to
    // collecting. The tool itself stays open.
    if (type === MAP_INCREMENT_CHANGE_NETWORK || type === 'MERGE_DATASET') {
      await (type === 'MERGE_DATASET' ? roadAction.showDatasets() : roadAction.goOn())
      return
    }
    if (!(await isSettled(saveEdit))) return 'asks'
    const { CONFIRM_EXIT, YES, NO } = words().Prompt
    GLOBAL.AlertDialog?.setDialogVisible(true, {
      value: CONFIRM_EXIT,
      confirmBtnTitle: YES,
      cancelBtnTitle: NO,
      confirmAction: endRoads,
    })
    // 'asks' means that the tool isn't closed yet; `endRoads` does that once the user has said
    // yes.
    return 'asks'
  },
}

/** Ends the collecting of roads. Whoever has walked and not stored it is asked about that. */
export async function endRoads(): Promise<void> {
  // Recording stops before the tool is taken down, so no position comes in between.
  await pauseWalk()
  await OMap.cancelIncrement(GLOBAL.INCREMENT_DATA)
  GLOBAL.toolBox?.close()
  GLOBAL.FloorListView?.setVisible(true)
  ToolbarDispatcher.setData()
  await dropSpareLayers()
  await store.dispatch(getLayers(-1))
  // Not awaited: whoever waits for the end of the tool needn't wait for this offer.
  void GLOBAL.unfinishedWork?.offerTracks()
}

/**
 * Only the datasets get a 'list'; the methods and the cleaning tools get a 'table'.
 */
async function open(type: string): Promise<void> {
  const containerType = type === MAP_INCREMENT_CHANGE_NETWORK ? 'list' : 'table'
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, { containerType, isFullScreen: false })
}
