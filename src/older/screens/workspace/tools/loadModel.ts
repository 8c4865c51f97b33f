/*
 * Takes a dataset row chosen by the user, finds or adds its layers on the map, and hands the
 * network to one of two analysts. Tracking and facility kinds go to the facility analyst, which
 * also needs a layer of nodes, and other kinds go to the transportation analyst. The caller's
 * loading callback spans the whole run and is passed on as the analyst's progress callback.
 */
import { type Dataset, GeoStyle, heldStyle } from '@/bridge/EngineBridge'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { type DatasetRow, shownBy } from '../datasources'
import type { AnalystSettingProps } from './AnalystSetting'
import { facilityAnalyst } from './facilityAnalyst'
import { transportationAnalyst } from './transportationAnalyst'

/** Puts a network on the map, and gives it to the analysis of this kind. */
export async function loadModel(
  { map, mapControl, mapView, setLoading }: AnalystSettingProps,
  kind: string,
  row: DatasetRow,
): Promise<void> {
  const { Workspace_Tools } = words()
  setLoading(true)
  // There is no catch, so an error reaches the caller, but only after the `finally` block has
  // ended the loading state and refreshed the map. The early returns pass through it too.
  try {
    const dataset = row.dataset as Dataset
    const network = await dataset.toDatasetVector()
    const nodes = await network?.getChildDataset()
    if (!network || !nodes) return Toast.show(Workspace_Tools.DATA_NOT_LOADED)
    const layersOf = await shownBy(map)
    // A layer that already shows this dataset is reused, so loading the network again needn't add
    // it twice.
    const edges = layersOf(row)[0]?.layer ?? (await map.addLayer(dataset, true))
    const isFacility = kind === Const.NETWORK_TRACKING || kind === Const.NETWORK_FACILITY
    if (!isFacility) {
      await edges?.setSelectable(false)
      const isLoaded = await transportationAnalyst.loadModel(mapView, mapControl, network, kind, setLoading)
      return Toast.show(isLoaded ? Workspace_Tools.DATA_LOADED : Workspace_Tools.DATA_NOT_LOADED)
    }
    const nodesRow = { ...row, name: (await nodes.getName()) ?? '', dataset: nodes, network: dataset }
    const shown = layersOf(nodesRow)[0]?.layer ?? (await map.addLayer(nodes, true))
    const look = new GeoStyle()
    look.setLineWidth(0.1)
    look.setMarkerSize(0)
    await (await shown?.getAdditionalSetting())?.setStyle(await heldStyle(look))
    // Without both layers the analyst isn't called, and the falsy value leads to the message that
    // the data wasn't loaded.
    const isLoaded =
      edges && shown && (await facilityAnalyst.loadModel(mapControl, edges, shown, network, setLoading))
    Toast.show(isLoaded ? Workspace_Tools.DATA_LOADED : Workspace_Tools.DATA_NOT_LOADED)
  } finally {
    setLoading(false)
    await map.refresh()
  }
}
