import { Action, type LayerRecord, OCollector, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import {
  getLayers,
  type PickedKind,
  setCurrentLayer,
  setCurrentSymbol,
  setCurrentTemplateInfo,
  store,
} from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { mayStore } from '../../../CrossingQuestion'
import { storedOrTold } from '../../../storedOrTold'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { collectionTarget, drawingStyle } from './collectionTarget'
import { dropSpareLayers } from './dropSpareLayers'
import { givePresets } from './givePresets'
import { keepOnMap } from './keepOnMap'
import { notes } from './notes'
import { sayHowManyAreStored, sayWhatIsCollected } from './sayWhatIsCollected'
import { giveUpSearches, searchPosition } from './searchPosition'
import { watchTrack } from './watchTrack'
import { isTrack, kinds, wayOf } from './ways'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Objects were collected: an open attribute table reads its page anew. */
    NEEDREFRESHTABLE?: boolean
  }
}

type Asked = string | object

interface Unfinished {
  id: string
  mode: number
  /** The kind of the template that was collected. */
  purpose?: PickedKind
}

/** The map with its new layer, and then each object, on the way to the device. Nothing may end the collection before. */
let storing: Promise<unknown> = Promise.resolve()
/** The position that was asked for last, while the device looks for it. */
let locating: ReturnType<typeof searchPosition> | undefined

async function becomeCurrent(): Promise<void> {
  const tool = await ToolbarDispatcher.getParams().toolNamed?.('collectionModule')
  tool?.setModuleData()
}

/** What the buttons of the tool do, and what others may ask of it. */
export const collectionAction = {
  /** Begins to collect in one of the ten ways: into the layer at that path, or where the chosen symbol leads. */
  async showCollection(mode?: number, layerPath?: Asked): Promise<void> {
    if (!wayOf(mode) || mode === undefined) return
    if (ToolbarDispatcher.getData().actions !== collectionAction) await becomeCurrent()
    await showBar(mode)
    await createCollector(mode, layerPath)
  },
  createCollector,

  /** Takes up a walk that was cut off, where it ended. */
  async resumeTrack({ id, mode, purpose }: Unfinished): Promise<void> {
    await becomeCurrent()
    await forgetChoice()
    await OCollector.setStyle(drawingStyle())
    await beginOnMap(async () => {
      const layer = await OCollector.resumeTrack(id)
      if (purpose) await store.dispatch(setCurrentTemplateInfo({ ...purpose, layerPath: layer.path }))
      notes.walked()
      await showBar(mode)
      await begin(mode, layer)
    })
    if (isTrack(mode)) await collectionAction.startTrack(mode)
  },

  async addPosition(): Promise<void> {
    const asked = searchPosition(() => storing.then(OCollector.addGPSPoint))
    locating = asked
    if (await asked) notes.walked()
    if (locating === asked) locating = undefined
  },
  /** Takes the device's position now and every two seconds, also in the background. */
  async startTrack(mode: number): Promise<void> {
    notes.walked()
    notes.add({ isRecording: true })
    const isShown = showBar(mode)
    watchTrack(() => collectionAction.stopTrack(mode))
    const isGoing = await searchPosition(() => storing.then(() => OCollector.startCollect(mode)))
    await isShown
    if (isGoing === false && notes.isRecording) await collectionAction.stopTrack(mode)
  },
  async stopTrack(mode: number): Promise<void> {
    giveUpSearches()
    watchTrack.end()
    await OCollector.pauseCollect()
    notes.add({ isRecording: false })
    await showBar(mode)
  },

  async undo(mode: number): Promise<void> {
    if (!(await OCollector.undo(mode))) Toast.show(words().Application.NOTHING_TO_UNDO)
  },
  async redo(mode: number): Promise<void> {
    if (!(await OCollector.redo(mode))) Toast.show(words().Application.NOTHING_TO_REDO)
  },

  /** Drops what is being collected. Nobody walks or draws it all twice for a slip of the finger: that is asked first. */
  async cancel(mode: number) {
    const { kind, method } = wayOf(mode) ?? {}
    // However often it was tapped, a finger's point is one touch away.
    if (kind === 'point' && method === 'pointDraw') return drop(mode)
    const isLittle = kind === 'point' || !notes.isWalked
    if (isLittle && (await OCollector.getPositionReport()).count < 2) return drop(mode)
    const { DELETE_CONFIRM, DELETE, CANCEL } = words().Prompt
    GLOBAL.SimpleDialog?.set({
      text: DELETE_CONFIRM,
      confirmText: DELETE,
      cancelText: CANCEL,
      confirmAction: () => drop(mode),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  },

  /**
   * Stores one object; the next one begins in the same way. What can't be stored stays, to be submitted again. Quick
   * fingers needn't wait: each submit follows the one before, and the position that was asked for.
   */
  collectionSubmit(mode: number): Promise<boolean> {
    const position = locating
    const stored = storing.then(async () => {
      if (!position || (await position)) return submit(mode)
      // Whoever has ended the search meanwhile hears that this object is not there.
      if ((await position) === undefined) Toast.show(words().Prompt.SAVE_FAILED)
      return false
    })
    storing = stored
    return stored
  },

  /** Shows the other ways to collect such objects. */
  async changeCollection(): Promise<void> {
    giveUpSearches()
    await storing
    await stop()
    const way = wayOf(notes.lastType)
    const list = way ? kinds[way.kind].list : notes.lastType
    notes.add({ lastType: list })
    await ToolbarDispatcher.getParams().setToolbarVisible?.(true, list, { isFullScreen: false })
  },

  /** Back to the choice of what to collect. */
  async showSymbol(): Promise<void> {
    giveUpSearches()
    await storing
    await stop()
    await collectionAction.openTemplate()
  },
  async openTemplate(): Promise<void> {
    const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
    showFullMap?.(true)
    await setToolbarVisible?.(true, ConstToolType.MAP_SYMBOL, { isFullScreen: true, containerType: 'tabs' })
  },

  async close(): Promise<void> {
    giveUpSearches()
    await storing
    await stop()
    const { existFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
    existFullMap?.()
    await setToolbarVisible?.(false)
    await forgetChoice()
    ToolbarDispatcher.setData()
    await OMap.setAction(Action.PAN)
    // Whoever collects again at once waits for this, and finds the tool as it was left.
    storing = dropSpareLayers().catch((error: unknown) => console.warn(`An empty layer stays: ${error}`))
    await storing
    void GLOBAL.unfinishedWork?.offerTracks()
  },
}

async function submit(mode: number): Promise<boolean> {
  try {
    if (!(await mayStore(OCollector.isCrossed))) return false
    if (!storedOrTold(await OCollector.submit(mode), wayOf(mode)?.kind ?? 'point')) return false
    GLOBAL.NEEDREFRESHTABLE = true
    notes.add({ isWalked: false })
    await sayHowManyAreStored()
    if (isTrack(mode)) await endTrack(mode)
    return true
  } catch (error) {
    tellFailure(words().Prompt.SAVE_FAILED, error, whyNotDrawn(error))
    return false
  }
}

/** Shows the buttons for a way to collect as they are now. */
async function showBar(mode: number): Promise<void> {
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  if (!setToolbarVisible) return
  notes.add({ lastType: mode })
  showFullMap?.(true)
  const content = await ToolbarDispatcher.getData().getData?.(mode)
  await setToolbarVisible(true, mode, { ...content, isFullScreen: false })
}

async function createCollector(mode: number, asked?: Asked): Promise<void> {
  const way = wayOf(mode)
  if (!way) return
  const layerPath = typeof asked === 'string' ? asked : undefined
  try {
    await beginOnMap(async () => {
      const layer = await OCollector.setDataset(await collectionTarget(way, layerPath))
      if (!layer) throw new Error('No layer takes them')
      await begin(mode, layer)
    })
  } catch (error) {
    tellFailure(words().Prompt.CREATE_FAILED, error, whyNotDrawn(error))
    // Its buttons would do nothing, and hide those of the map.
    await collectionAction.close()
  }
}

/** Settles when fingers can begin. The map is saved after that: what they collect is safe without it until submitted. */
function beginOnMap(start: () => Promise<void>): Promise<void> {
  return new Promise((begun, failed) => {
    storing = storing.then(() => keepOnMap(() => start().then(begun))).catch(failed)
  })
}

async function begin(mode: number, layer: LayerRecord): Promise<void> {
  await OCollector.setStyle(drawingStyle())
  const { layerPath, field } = store.getState().template.currentTemplateInfo
  await givePresets(layerPath ? field : [])
  await OCollector.initCollect(mode)
  sayWhatIsCollected(mode, layer)
  await sayHowManyAreStored()
  await store.dispatch(getLayers(-1))
  await store.dispatch(setCurrentLayer(layer))
  // Whoever collects where they stand wants to see it. Without a position the map stays; the first try tells them.
  if (wayOf(mode)?.method.startsWith('gps')) void OMap.moveToCurrent().catch(() => {})
}

/** The next collection asks anew what is collected. */
async function forgetChoice(): Promise<void> {
  await store.dispatch(setCurrentTemplateInfo())
  await store.dispatch(setCurrentSymbol())
}

async function stop(): Promise<void> {
  watchTrack.end()
  await OCollector.stopCollect()
  notes.add({ isRecording: false })
}

async function endTrack(mode: number): Promise<void> {
  await stop()
  await OCollector.cancel(mode)
  await showBar(mode)
}

async function drop(mode: number): Promise<void> {
  giveUpSearches()
  notes.add({ isWalked: false })
  if (isTrack(mode)) await endTrack(mode)
  else await OCollector.cancel(mode)
}
