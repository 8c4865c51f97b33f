import { OMap, OProcess } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { showOutcome, unplaced, whyFailed } from '@/utils/whyFailed'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { makeNewestCurrent } from './makeNewestCurrent'
import { notes } from './notes'

/** Lays the chosen datasets over the map. What can't be added stays chosen, and the list stays open. */
export async function addDatasets(): Promise<void> {
  const { PLEASE_ADD_DATASET, ADD_SUCCESS, ADD_FAILED } = words().Prompt
  const chosen = Object.entries(notes.chosen).filter(([, names]) => names.length > 0)
  if (chosen.length === 0) return Toast.show(PLEASE_ADD_DATASET)
  const failed = []
  let shown: string[] = []
  let reason = ''
  for (const [alias, names] of chosen) {
    const layers = await addFrom(alias, names, shown).catch((error: unknown) => {
      console.warn(`The datasets of ${alias} can't be added: ${error}`)
      reason ||= whyFailed(error)
      return []
    })
    if (layers.length === 0) failed.push([alias, names] as const)
    shown = [...shown, ...layers]
  }
  notes.choose(Object.fromEntries(failed))
  if (failed.length < chosen.length) await makeNewestCurrent(true)
  if (failed.length > 0)
    return showOutcome(`${ADD_FAILED}: ${failed.map(([alias]) => datasourceTitle(alias)).join(', ')}`, reason)
  await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
  GLOBAL.dialog?.setDialogVisible(true)
  const added = chosen.flatMap(([alias, names]) => names.map((name) => [alias, name] as const))
  const isKnown = await Promise.all(
    added.map((dataset) => OProcess.hasPrjCoordSys(...dataset).catch(() => true)),
  )
  showOutcome(ADD_SUCCESS, isKnown.includes(false) ? unplaced() : '')
}

/** Answers the names of the new layers. `shown` are those that came with them from other datasources. */
async function addFrom(alias: string, names: readonly string[], shown: readonly string[]): Promise<string[]> {
  const layers = await OMap.addLayers([...names], alias, shown)
  for (const { layerName, description } of layers) {
    const style = styleIn(description)
    if (style) await OMap.setLayerStyle(layerName, JSON.stringify(style))
  }
  return layers.map(({ layerName }) => layerName)
}

/** A dataset's description is anybody's text; some hold the style that the dataset was made with. */
function styleIn(description: string): unknown {
  try {
    return JSON.parse(description)?.geoStyle
  } catch {
    return undefined
  }
}
