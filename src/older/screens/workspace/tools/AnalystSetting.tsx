/*
 * Shows the settings of one analysis in a panel over the screen, steered from outside through the
 * ref. `showSetting` stores the kind and `getSetting` turns it into a form, or into a list of
 * network datasets whose choice goes to `loadModel`. Which side of an overlay is choosing its
 * dataset is kept here and not in the form, so that `close` and the back key can end that choice
 * before they end the panel.
 */
import { type ReactNode, type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import {
  DatasetType,
  type LayerEntry,
  type MapControl,
  type Map as OpenMap,
  type Workspace,
} from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import type { DatasetRow } from '../datasources'
import { allLayers } from '../mapLayers'
import { BufferForm } from './BufferForm'
import { DatasetChoice } from './DatasetChoice'
import { loadModel } from './loadModel'
import { OverlayForm, type OverlaySide } from './OverlayForm'
import type { BufferSetting, OverlaySetting } from './PopList'
import { RouteForm } from './RouteForm'

export interface AnalystSettingHandle {
  showSetting(kind: string, isVisible?: boolean): void
  /**
   * Tells the stored state, which can be true for a kind that has no form and so shows nothing.
   */
  isVisible(): boolean
  /** Closes the choice of a dataset for an overlay, or else the panel. */
  close(): void
  chooseLayerIsVisible(): boolean
  /** The layer of the map that shows a dataset of this name. */
  checkContainsDataset(name: string): Promise<LayerEntry['layer'] | undefined>
  /** Gives a network to the analysis whose settings are shown. */
  loadModel(row: DatasetRow): Promise<void>
  /**
   * The form for the current kind, whether or not the panel is visible.
   */
  getSetting(): ReactNode
}

export interface AnalystSettingProps {
  map: OpenMap
  mapControl: MapControl
  mapView?: unknown
  workspace: Workspace
  setLoading(isLoading: boolean): void
  bufferSetting?: BufferSetting
  setBufferSetting(setting: BufferSetting): void
  overlaySetting?: Partial<OverlaySetting>
  setOverlaySetting(setting: Partial<OverlaySetting>): void
}
export type FormProps = AnalystSettingProps & { close(): void }

/** What an analysis works on, above the whole screen. */
export function AnalystSetting({
  ref,
  type,
  ...props
}: AnalystSettingProps & { ref?: Ref<AnalystSettingHandle>; type?: string }) {
  // `type` counts for the first render alone. Later the kind changes through `showSetting`.
  const [kind, setKind] = useState(type ?? Const.BUFFER)
  const [isVisible, setVisible] = useState(false)
  const [asking, ask] = useState<OverlaySide>()
  const hide = () => setVisible(false)
  // Goes back one step at a time: the first call ends the choice for an overlay, the next one
  // hides the panel. The forms get `hide` instead, as they are finished with the whole panel.
  const close = () => (asking ? ask(undefined) : hide())
  const load = async (row: DatasetRow) => {
    // Hidden first, so that the panel does not cover the screen while the network loads.
    hide()
    await loadModel(props, kind, row)
  }

  function getSetting(): ReactNode {
    if (kind === Const.BUFFER) return <BufferForm {...props} close={hide} />
    if (kind === Const.OVERLAY) return <OverlayForm {...props} close={hide} asking={asking} ask={ask} />
    if (kind === Const.ROUTE) return <RouteForm close={hide} />
    // An unknown kind gives null, which below means neither a panel nor a hold on the back key.
    if (!networks.includes(kind)) return null
    const choose = (row: DatasetRow) => void load(row)
    return (
      <DatasetChoice
        {...props}
        title={words().Workspace_Tools.CHOOSE_LAYER}
        type={DatasetType.Network}
        cancel={hide}
        choose={choose}
      />
    )
  }
  // Has no dependency list, so the handle is renewed with each render and its functions see the
  // current kind and visibility.
  useImperativeHandle(ref, () => ({
    showSetting(next, isShown = true) {
      setKind(next)
      setVisible(isShown)
      // Drops an unfinished choice, or an overlay opened again would start in the middle of it.
      ask(undefined)
    },
    isVisible: () => isVisible,
    close,
    chooseLayerIsVisible: () => asking !== undefined,
    // The first match counts when several layers show the same dataset.
    checkContainsDataset: async (name) =>
      (await allLayers(props.map)).find(({ datasetName }) => datasetName === name)?.layer,
    loadModel: load,
    getSetting,
  }))
  const setting = isVisible && getSetting()
  useBackKey(Boolean(setting), close)
  return setting ? <View style={styles.panel}>{setting}</View> : null
}

const networks: readonly string[] = [
  ...[Const.NETWORK_ROUTE, Const.NETWORK_TSP, Const.NETWORK_FACILITY, Const.NETWORK_TRACKING],
]

const styles = StyleSheet.create({
  panel: { position: 'absolute', inset: 0, zIndex: 1000, backgroundColor: look.surface },
})
