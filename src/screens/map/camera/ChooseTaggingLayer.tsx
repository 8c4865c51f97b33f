/*
 * Lists the user's layers of marks, makes the chosen one current and begins there what `type`
 * names. For `aiDetect` it starts collecting and then goes back. The types in `tools` are handed
 * the layer's datasource and dataset, but only if the layer is a TAGGINGLAYER; otherwise the user
 * is told so and sent to the layer manager.
 */
import { StyleSheet } from 'react-native'
import { DatasetType, type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { Container, EmptyView, RowList } from '@/components'
import { layerIcon } from '@/components/layerIcon'
import { SettingRow } from '@/components/Row/SettingRow'
import { useReadList } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { setCurrentLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { layerTitle } from '../layerTitle'
import { collectTargets } from '../toolbar/tools/camera/aiModule'
import { openAtDatum, openWithCamera } from '../toolbar/tools/camera/openInCamera'
import { userName } from '../toolbar/tools/start/account'

type Target = Required<Pick<LayerRecord, 'datasourceAlias' | 'datasetName'>>

/** What can be done with the camera into a layer of marks. */
const tools: Record<string, (target: Target) => Promise<void>> = {
  aiClassify: (target) => openWithCamera('ClassifyView', target),
  illegallyParkCollect: (target) => openWithCamera('IllegallyParkView', target),
  arMeasureCollect(target) {
    // The target travels through GLOBAL and not as an argument, so it has to be there before the
    // next step opens.
    GLOBAL.MeasureCollectData = target
    return openAtDatum('arMeasureCollect')
  },
}

/** Asks which of the user's marks take what a tool collects, and begins it there. */
export function ChooseTaggingLayer({ type }: { type: string }) {
  const [layers] = useReadList(() => OMap.getTaggingLayers(userName()), [])
  const { Prompt } = words()

  async function choose(layer: LayerRecord) {
    // This comes first and is awaited, because `collectTargets` is given no layer and `storeSeen`
    // takes the current one from the store.
    await store.dispatch(setCurrentLayer(layer))
    if (type === 'aiDetect') {
      await collectTargets()
      return NavigationService.goBack('ChooseTaggingLayer')
    }
    // `Object.hasOwn` keeps out inherited names: `tools['toString']` would be a function too. With
    // an unknown type the layer becomes current and nothing else happens.
    const begin = Object.hasOwn(tools, type) ? tools[type] : undefined
    if (!begin) return
    const { datasourceAlias = '', datasetName = '' } = layer
    if (LayerUtils.getLayerType(layer) === 'TAGGINGLAYER') return begin({ datasourceAlias, datasetName })
    Toast.show(Prompt.PLEASE_SELECT_PLOT_LAYER)
    NavigationService.navigate('LayerManager')
  }
  // While `layers` is undefined the list is empty, but EmptyView stays away: it needs a list that
  // was read and has no entries.
  return (
    <Container headerProps={{ title: Prompt.CHOOSE_LAYER }}>
      {layers?.length === 0 && <EmptyView />}
      <RowList
        data={layers ?? []}
        rowHeight={letters(64)}
        renderRow={(layer) => (
          <SettingRow
            icon={layerIcon(DatasetType.CAD)}
            title={layerTitle(layer)}
            onPress={() => void choose(layer)}
          />
        )}
        style={styles.list}
      />
    </Container>
  )
}

const styles = StyleSheet.create({ list: { flex: 1 } })
