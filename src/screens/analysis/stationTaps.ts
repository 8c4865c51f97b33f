/*
 * Maps touch types to handlers that place a node, a barrier, a start or an end for a way through a
 * network. `placing` builds a handler from an engine operation and a label, and `stationTaps` is
 * made from the `stations` table once, on load. Labels are looked up at the tap, so they follow
 * the language in use then.
 */
import { type GestureEvent, OTransportationAnalyst } from '@/bridge/EngineBridge'
import { TouchType } from '@/constants/TouchType'
import type { LanguagePack } from '@/language'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

type Placing = 'addNode' | 'addBarrierNode' | 'setStartPoint' | 'setEndPoint'
type Label = keyof LanguagePack['Analyst_Labels']

/** What a tap on the map places while a way through a network is planned, and how that is labelled. */
const stations: [TouchType, Placing, Label][] = [
  [TouchType.ADD_STATIONS, 'addNode', 'NODE'],
  [TouchType.ADD_BARRIER_NODES, 'addBarrierNode', 'BARRIER_NODE'],
  [TouchType.SET_AS_START_STATION, 'setStartPoint', 'START_STATION'],
  [TouchType.SET_AS_END_STATION, 'setEndPoint', 'END_STATION'],
  [TouchType.SET_START_STATION, 'setStartPoint', 'START_STATION'],
  [TouchType.MIDDLE_STATIONS, 'addNode', 'MIDDLE_STATION'],
  [TouchType.SET_END_STATION, 'setEndPoint', 'END_STATION'],
]

const placing =
  (operation: Placing, label: Label) =>
  async ({ screenPoint }: GestureEvent): Promise<void> => {
    const isPlaced = await OTransportationAnalyst[operation](
      screenPoint,
      words().Analyst_Labels[label],
    ).catch((error: unknown) => console.warn(`Nothing can be placed here: ${error}`))
    // Strictly false: after a failed call the catch leaves undefined, which has been logged and
    // shows no toast.
    if (isPlaced === false) Toast.show(words().Application.NO_ROAD_HERE)
  }

export const stationTaps: Partial<Record<TouchType, (event: GestureEvent) => void>> = Object.fromEntries(
  stations.map(([touch, operation, label]) => [touch, placing(operation, label)]),
)
