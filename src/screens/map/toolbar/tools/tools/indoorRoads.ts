/*
 * Adds roads inside a building, either drawn with a finger or recorded while walking. Starting
 * creates the network dataset, hides the list of floors and opens the toolbar; ending removes that
 * dataset and brings the list back. In between, storing adds the lines and builds the network from
 * them. The buttons are computed when the toolbar opens, so beginning and stopping a walk reopen
 * it to bring them up to date.
 */
import { getToolAssets } from '@/assets'
import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellNoPosition } from '../../../locate'
import { storedOrTold } from '../../../storedOrTold'
import { takeStep } from '../../../takeStep'
import type { ToolbarItem, ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { isSettled } from '../edit/isSettled'
import { saveEdit } from '../edit/saveEdit'
import { isWalking, pauseWalk, recordWalk } from '../roads/recordWalk'

const { MAP_TOOL_INCREMENT: byHand, MAP_TOOL_GPSINCREMENT: byTrack } = ConstToolType

export const isIndoorRoads = (type: ToolCode): boolean => type === byHand || type === byTrack

/** Adds ways to the shown floor of a building: drawn by hand, or walked. */
export async function startIndoorRoads(isByHand: boolean): Promise<void> {
  const { CANT_USE_TRACK_TO_INCREMENT_ROAD, ILLEGAL_DATA } = words().Prompt
  try {
    // A drawn road needs no position, so the device is asked for one just for walking. The try
    // covers this question alone; later failures are not reported as a missing position.
    if (!isByHand && !(await isInside())) return Toast.show(CANT_USE_TRACK_TO_INCREMENT_ROAD)
  } catch (error) {
    return tellNoPosition(error)
  }
  // Comes before the drawing action and the toolbar, so a refusal leaves both as they were.
  if (!(await OMap.addNetWorkDataset())) return Toast.show(ILLEGAL_DATA)
  if (isByHand) {
    await OMap.setLabelColor()
    await OMap.setAction(Action.DRAWLINE)
    await OMap.setIsMagnifierEnabled(true)
  }
  GLOBAL.FloorListView?.setVisible(false)
  await open(isByHand ? byHand : byTrack)
}

async function isInside(): Promise<boolean> {
  const { longitude, latitude } = await OMap.getCurrentLocation()
  return OMap.isIndoorPoint(longitude, latitude)
}

/**
 * Called again for a tool that is already open, in order to have indoorRoadItems run once more.
 */
async function open(type: string): Promise<void> {
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  await setToolbarVisible?.(true, type, { isFullScreen: false, resetToolModuleData: true })
}

export function indoorRoadItems(type: ToolCode): ToolbarItem[] {
  const { UNDO, REDO, BEGIN, STOP, CANCEL, COMMIT } = words().Prompt
  const { IS_RECORDING, NOT_RECORDING } = words().Application
  const icons = getToolAssets().collection
  // Drawing has steps to take back, a walk has a beginning and an end. CANCEL differs too: here it
  // starts the drawing over, in the other list it cancels the whole tool.
  const steps: ToolbarItem[] = [
    { key: 'UNDO', title: UNDO, image: icons.undo, action: () => takeStep('undo') },
    { key: 'REDO', title: REDO, image: icons.redo, action: () => takeStep('redo') },
    { key: 'CANCEL', title: CANCEL, image: icons.cancel, action: drawAnew },
  ]
  const track: ToolbarItem[] = [
    {
      key: 'BEGIN',
      title: BEGIN,
      image: icons.start,
      disable: isWalking() ? IS_RECORDING : undefined,
      action: () => void begin(),
    },
    {
      key: 'STOP',
      title: STOP,
      image: icons.stop,
      disable: isWalking() ? undefined : NOT_RECORDING,
      action: stop,
    },
    { key: 'CANCEL', title: CANCEL, image: icons.cancel, action: () => GLOBAL.toolBox?.cancel() },
  ]
  const submit = { key: 'COMMIT', title: COMMIT, image: icons.submit, action: () => store(type) }
  return [...(type === byHand ? steps : track), submit].map((item) => ({ ...item, size: 'large' }))
}

/**
 * Leaves the drawing action and enters it again. Both calls are awaited, so that DRAWLINE is the
 * one that remains.
 */
async function drawAnew(): Promise<void> {
  await OMap.setAction(Action.PAN)
  await OMap.setAction(Action.DRAWLINE)
}

async function begin(): Promise<void> {
  // Compares strictly with false: a walk that answers undefined goes on, and one that was refused
  // is stopped, which also resets the buttons.
  if ((await recordWalk(stop, () => open(byTrack))) === false) await stop()
}

async function stop(): Promise<void> {
  // The pause comes first, because open makes the items ask isWalking; the other way round, BEGIN
  // would still be disabled.
  await pauseWalk()
  await open(byTrack)
}

async function store(type: ToolCode): Promise<void> {
  // A walk is paused before its points are added, so none arrive meanwhile. After a drawn line has
  // been saved, DRAWLINE is set again for the next one. The network is built last, from what has
  // been added by then.
  if (type === byTrack) {
    await stop()
    storedOrTold(await OMap.addGPSRecordset(), 'line')
  } else if (await saveEdit()) await OMap.setAction(Action.DRAWLINE)
  await OMap.buildNetwork()
}

/** Whoever has walked and not stored it is asked about that afterwards. */
export async function endIndoorRoads(): Promise<false | 'asks'> {
  // With 'asks' the function leaves early: the network dataset stays and the floors stay hidden,
  // since the tool is not over yet.
  if (!(await isSettled(saveEdit))) return 'asks'
  await pauseWalk()
  await OMap.removeNetworkDataset()
  GLOBAL.FloorListView?.setVisible(true)
  // Not awaited, so closing the tool does not wait for an answer about the tracks.
  void GLOBAL.unfinishedWork?.offerTracks()
  return false
}
