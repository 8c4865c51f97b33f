/*
 * Shows the attributes of the selected objects, one layer at a time, with a drawer to change the
 * layer. The selection in the store gives the layers, the tab picks one of them, and its path and
 * ids make the row source for the page. The chosen row is kept in GLOBAL, so that the tool on the
 * map can hand it back when it opens this screen again. In that case preAction has to settle
 * before the table is mounted.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { ToolCode } from '@/screens/map/toolbar/FunctionModule'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { removeBackAction, type SelectedObjects, setBackAction, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { LayerUtils } from '../LayerUtils'
import type { ChosenRow, Row, RowSource } from '../table/AttributeRows'
import { AttributePage } from './AttributePage'
import { DrawerBar } from './DrawerBar'
import { highlight, showOnMap } from './showOnMap'

/** The row that the selection's table comes back to after a look at the map. */
export interface SelectedSelectionAttribute {
  /** -1 for none. */
  index: number
  /**
   * Its name finds the tab again when the screen is opened anew.
   */
  layerInfo: Partial<LayerRecord>
  data: Row
}

/**
 * Merged into the registry of GLOBAL, so that the entry is typed there while its shape stays with
 * this screen.
 */
declare module '@/utils/GLOBAL' {
  interface Registry {
    SelectedSelectionAttribute?: SelectedSelectionAttribute
  }
}

interface LayerSelectionAttributeProps {
  /** Awaited before the tables show: it selects again what a look at the map had put aside. */
  preAction?(): Promise<unknown>
  /** The tool that the map goes back to. */
  preType?: ToolCode
  selectionAttribute?: SelectedSelectionAttribute
}

/**
 * Stands for a choice that was taken back. Without a layer name it leads to the first tab, and its
 * index to no row.
 */
const none: SelectedSelectionAttribute = { index: -1, layerInfo: {}, data: [] }
const page = 'LayerSelectionAttribute'

/** The attributes of everything that is selected on the map, one table for each layer. */
export function LayerSelectionAttribute(given: LayerSelectionAttributeProps) {
  // The props of the first render are kept for good. So preAction stays the same function, and the
  // effect that runs it does not start again when the parent renders.
  const [{ preAction, preType = '', selectionAttribute }] = useState(given)
  const selection = useStore(({ layers }) => layers.selection)
  // A layer that is no longer selected is found at -1, which is lifted to 0, the first tab.
  const [tab, setTab] = useState(() => {
    const name = selectionAttribute?.layerInfo.name
    return Math.max(0, name ? selection.findIndex(({ layerInfo }) => layerInfo.name === name) : 0)
  })
  const [isReady, setReady] = useState(!preAction)
  const [isDrawerOpen, setDrawerOpen] = useState(false)
  /** Only the layer that it was left on opens on the remembered row. */
  const [firstIndex, setFirstIndex] = useState(selectionAttribute?.index ?? -1)
  // Ready is set even after a failure, or the page would stay empty.
  useEffect(() => {
    void preAction?.().finally(() => setReady(true))
  }, [preAction])

  // A ref and not a state: a second press can come before the next render, and would go back
  // twice.
  const isLeaving = useRef(false)
  async function back() {
    if (isLeaving.current) return
    isLeaving.current = true
    GLOBAL.SelectedSelectionAttribute = undefined
    NavigationService.goBack(page)
    GLOBAL.toolBox?.showFullMap()
    if (!preType) return
    // A look at the map has had a tool of its own.
    await GLOBAL.toolBox?.setVisible(true, preType, { isFullScreen: false, resetToolModuleData: true })
    await ToolbarDispatcher.getData().actions?.select?.(preType)
  }
  // The action is registered once, while back is made anew by each render. Calling it through the
  // ref reaches the newest one.
  const latestBack = useRef(back)
  latestBack.current = back
  useEffect(() => {
    void store.dispatch(setBackAction({ key: page, action: () => latestBack.current() }))
    return () => void store.dispatch(removeBackAction({ key: page }))
  }, [])

  const current = selection[tab]
  const layer = current?.layerInfo ?? {}
  function remember(chosen: ChosenRow | undefined) {
    GLOBAL.SelectedSelectionAttribute = chosen
      ? { index: chosen.index, layerInfo: layer, data: chosen.row }
      : none
  }
  // Each selected layer gets an entry, but only the one on show names an object: with three layers
  // and tab 1, the ids are [], [id] and []. The tool keeps preType, so that it can be given back
  // to this screen on return.
  async function relate({ id }: ChosenRow) {
    const objects = selection.map(({ layerInfo }, place) =>
      place === tab
        ? { layerPath: layerInfo.path ?? '', ids: [Number(id)], style: highlight() }
        : { layerPath: layerInfo.path ?? '', ids: [] },
    )
    await OMap.clearSelection()
    await showOnMap(objects, 'MAP_TOOL_ATTRIBUTE_SELECTION_RELATE', { preType })
  }

  return (
    <View style={styles.page}>
      {isReady && (
        <AttributePage
          key={layer.path}
          layer={layer}
          isSelection
          sourceFor={() => selectedRows(current)}
          firstIndex={firstIndex < 0 ? undefined : firstIndex}
          frame={{
            headerProps: {
              title: words().Map_Label.ATTRIBUTE,
              titleAtStart: true,
              backAction: () => void back(),
            },
          }}
          relateAction={relate}
          onChoose={remember}
          tabsAction={() => setDrawerOpen(true)}
        />
      )}
      <DrawerBar
        data={selection}
        index={tab}
        visible={isDrawerOpen}
        onClose={() => setDrawerOpen(false)}
        onChange={(next) => {
          // The remembered index belongs to the table that was left, and would point to an
          // unrelated row in another one. Choosing the same layer again keeps it.
          if (next !== tab) setFirstIndex(-1)
          setTab(next)
          setDrawerOpen(false)
        }}
      />
    </View>
  )
}

/**
 * Reads pages by the path of the layer. The place of a row is the number of selected ids below its
 * own: among 12, 4 and 9, id 9 is at place 1. This holds as long as the table runs by ascending
 * id; an id that isn't selected has no place.
 */
function selectedRows(selected?: SelectedObjects): RowSource {
  const { layerInfo, ids = [] } = selected ?? {}
  return {
    page: (table, at, size, mode) =>
      LayerUtils.getSelectionAttributeByLayer(table, layerInfo?.path ?? '', at, size, mode),
    placeOf: async (id) =>
      ids.includes(Number(id)) ? ids.filter((each) => each < Number(id)).length : undefined,
  }
}

const styles = StyleSheet.create({
  page: { flex: 1 },
})
