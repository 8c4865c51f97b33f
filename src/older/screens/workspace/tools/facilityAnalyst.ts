/*
 * Traces flows through a pipe network and draws the answers on the map's tracking layer. Loading a
 * network fills the module's single model and registers a long-press handler that collects node
 * numbers in a shared list. The traces turn that list into questions, ask them one after another,
 * merge the edge numbers, select those edges and draw the selection's shapes in orange. Loading
 * must come first, because until then the questions end in a message. Clearing forgets the nodes
 * but keeps the network, while disposing gives up both.
 */
import {
  Action,
  type Dataset,
  type DatasetVector,
  type Layer,
  type LegacySelection,
  type MapControl,
  OFacilityAnalyst,
  Point,
} from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { showOutcome, whyFailed } from '@/utils/whyFailed'
import { getGeoLineStyle, getGeoStyle, type Progress } from './networkStyles'

interface Model {
  mapControl: MapControl
  edges: Layer
  nodes: Layer
  progress: Progress
}

let model: Model | undefined
/**
 * Node numbers in the order they were picked. That order matters to connectedAnalyst, and the same
 * node may occur twice.
 */
let picked: number[] = []

const orange: [number, number, number] = [255, 105, 0]

/** Whether there is something to ask, and nodes to ask about. */
function isReady(needsNodes = true): boolean {
  // A missing network is reported before missing nodes, so one call shows at most one message.
  if (!model) Toast.show(words().Workspace_Tools.LOAD_NETWORK_FIRST)
  else if (needsNodes && picked.length === 0) Toast.show(words().Workspace_Tools.CHOOSE_NODES)
  return model !== undefined && (!needsNodes || picked.length > 0)
}

/**
 * Turns a long press into a picked node. A press that hits nothing leaves the list and the map as
 * they were.
 */
async function pick(at: { x: number; y: number }): Promise<void> {
  if (!isReady(false) || !model) return
  const place = await new Point().createObj(at.x, at.y)
  const hit = place && (await model.nodes.hitTestEx(place, 20))
  if (!hit || !((await hit.getCount()) > 0)) return
  const [fields] = (await hit.recordset.getFieldInfosArray()) ?? []
  // Without a field this becomes NaN, which the check below refuses just as it refuses 0. A node
  // is stored only when both its number and its shape are there, so what is listed can also be
  // marked.
  const node = Number(fields?.OVNODEID)
  const shape = await hit.recordset.getGeometry()
  if (!node || !shape) return
  picked.push(node)
  await shape.setStyle(await getGeoStyle(10, 10, ...orange))
  const map = await model.mapControl.getMap()
  await (await map?.getTrackingLayer())?.add(shape, '')
}

/** Draws the edges with these numbers. */
async function show(edges: readonly number[]): Promise<void> {
  const selection = await model?.edges.getSelection()
  if (!selection) return
  await selection.clear()
  for (const edge of edges) await selection.add(edge)
  // By the time this returns, the selection has been read into a recordset and its shapes drawn.
  // The selection can then be emptied while the drawn lines stay on the tracking layer.
  await facilityAnalyst.display(selection)
  await selection.clear()
  await model?.mapControl.setAction(Action.PAN)
}

/** Asks for each of `questions`, draws what was found and says once what wasn't. */
async function trace(
  questions: readonly (() => Promise<{ edges: number[] }>)[],
  none: string,
  failed: string,
): Promise<void> {
  model?.progress(true, words().Analyst_Prompt.ANALYSING)
  try {
    // Answers of [3, 5], [] and [5, 8] give found = [3, 5, 5, 8] and isMissing = true: the message
    // appears once, and edges 3, 5 and 8 are drawn once each.
    let found: number[] = []
    let isMissing = false
    // Each question is a function, so the next one starts only after the last has answered. If one
    // throws, the edges found so far aren't drawn.
    for (const ask of questions) {
      const { edges } = await ask()
      found = found.concat(edges)
      isMissing ||= edges.length === 0
    }
    if (isMissing) Toast.show(none)
    if (found.length > 0) await show([...new Set(found)])
  } catch (error) {
    console.warn(`${failed}: ${error}`)
    showOutcome(failed, whyFailed(error))
  } finally {
    model?.progress(false)
  }
}

/** Asks a network of pipes what flows where. Its nodes are picked by long presses. */
export const facilityAnalyst = {
  async loadModel(
    mapControl: MapControl,
    edges: Layer,
    nodes: Layer,
    network: DatasetVector,
    progress: Progress = () => {},
  ): Promise<boolean> {
    // The old network goes first, so a failed load leaves no model at all and later questions ask
    // for a network to be loaded.
    await facilityAnalyst.dispose()
    try {
      const dataset = (await edges.getDataset()) as Dataset
      const alias = await (await dataset.getDatasource())?.getAlias()
      await OFacilityAnalyst.load({ alias }, { networkDataset: await network.getName() })
      // Set only after the engine has loaded the network, and before the gesture detector, which
      // is reached through the model.
      model = { mapControl, edges, nodes, progress }
      await facilityAnalyst.addGestureDetector()
      return true
    } catch (error) {
      console.warn(`The network can't be loaded: ${error}`)
      showOutcome(words().Workspace_Tools.NOT_LOADED, whyFailed(error))
      return false
    }
  },
  // Adds a node without marking it on the map, unlike a long press.
  addNode: (node: number) => void picked.push(node),
  // This is the live list, not a copy. Clearing replaces the array, so a caller that kept the old
  // one still sees the old nodes.
  getNodes: (): readonly number[] => picked,
  /** Draws the edges that are selected. */
  async display(selection: LegacySelection): Promise<false | undefined> {
    const map = await model?.mapControl.getMap()
    const tracking = await map?.getTrackingLayer()
    const records = await selection.toRecordset()
    if (!isReady(false) || !tracking || !records) return false
    const style = await getGeoLineStyle(1, ...orange)
    // The strict comparison also ends the loop when isEOF gives no answer. A record without a
    // shape is skipped, and moveNext still runs after `continue`.
    for (await records.moveFirst(); (await records.isEOF()) === false; await records.moveNext()) {
      const shape = await records.getGeometry()
      if (!shape) continue
      await shape.setStyle(style)
      await tracking.add(shape, '')
    }
    await records.dispose()
    await map?.refresh()
  },
  /** Fingers select edges, which turn red. */
  async startSelect(): Promise<void> {
    if (!isReady()) return
    await model?.mapControl.setAction(Action.SELECT)
    await (await model?.edges.getSelection())?.setStyle(await getGeoLineStyle(0.4, 255, 0, 0))
  },
  getGeoStyle,
  traceUp: async (weight = 'length', flag = true) => {
    if (isReady())
      await trace(
        picked.map((node) => () => OFacilityAnalyst.traceUpFromNode(node, weight, flag)),
        words().Workspace_Tools.NO_UPSTREAM,
        words().Workspace_Tools.UPSTREAM_FAILED,
      )
  },
  traceDown: async (weight = 'length', flag = true) => {
    if (isReady())
      await trace(
        picked.map((node) => () => OFacilityAnalyst.traceDownFromNode(node, weight, flag)),
        words().Workspace_Tools.NO_DOWNSTREAM,
        words().Workspace_Tools.DOWNSTREAM_FAILED,
      )
  },
  /** The way from each picked node to the next. */
  connectedAnalyst: async (weight = 'length', flag = false) => {
    // Dropping the first node makes `place` point at the predecessor: picks of [4, 9, 12] ask for
    // 4 to 9, then 9 to 12.
    if (isReady())
      await trace(
        picked
          .slice(1)
          .map((node, place) => () => OFacilityAnalyst.findPathFromNodes(picked[place], node, weight, flag)),
        words().Workspace_Tools.NOT_CONNECTED,
        words().Workspace_Tools.CONNECTIVITY_FAILED,
      )
  },
  async clear(): Promise<void> {
    picked = []
    const map = await model?.mapControl.getMap()
    await (await map?.getTrackingLayer())?.clear()
    await (await model?.edges.getSelection())?.clear()
    await model?.mapControl.setAction(Action.PAN)
  },
  async dispose(): Promise<void> {
    picked = []
    // Has to come before the model is dropped, since the detector is removed through the model's
    // map control.
    await facilityAnalyst.deleteGestureDetector()
    if (model) await OFacilityAnalyst.dispose()
    model = undefined
  },
  addGestureDetector: async () =>
    model?.mapControl.setGestureDetector({ longPressHandler: (at) => void pick(at) }),
  deleteGestureDetector: async () => model?.mapControl.deleteGestureDetector(),
}
