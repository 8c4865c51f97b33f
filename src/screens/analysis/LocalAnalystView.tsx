/*
 * Lists the network datasets of the account and opens the chosen one in place of the current map,
 * ready for the analysis given by type. Coming into focus either reads the lists anew or marks the
 * network that was chosen last. A choice first goes through askToSave, then open shows the loading
 * state and showNetwork loads the network, clears the old map from the store and sets up the
 * toolbar. The toolbar is left a backAction that leads back here with the same choice. If there
 * are no networks but the map has line datasets, the page offers to build one.
 */
import { useRef } from 'react'
import { StyleSheet, Text } from 'react-native'
import { OMap, OTransportationAnalyst } from '@/bridge/EngineBridge'
import {
  Button,
  Container,
  type ContainerHandle,
  EmptyView,
  LinkageList,
  type LinkageListHandle,
} from '@/components'
import { look } from '@/components/look'
import { useReading } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { ConstToolType } from '@/constants/ConstToolType'
import type { LanguagePack } from '@/language'
import { words } from '@/language'
import { forgetMap, getLayers, getPqbAndDs, type NetworkDatasource, store, useStore } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { showOutcome, tellFailure, whyFailed } from '@/utils/whyFailed'
import { askToSave } from '../map/saveOrLeave'
import { ToolbarDispatcher } from '../map/toolbar/ToolbarDispatcher'
import type { NetworkNotes } from '../map/toolbar/tools/analysis/network'
import { AnalystTools } from './AnalystTools'

type NetworkDataset = NetworkDatasource['data'][number]

interface Choice {
  parent: NetworkDatasource
  item: NetworkDataset
}

interface LocalAnalystViewProps extends Partial<Choice> {
  /** The analysis that the network is for. */
  type: string
  /** False: the list is as it was. */
  reloadData?: boolean
  /** Of whoever opened it. They come back with the page. */
  title?: string
  cb?: () => void
}

/**
 * Used for leaving this page as well as for coming back to it, so both must go by the same name.
 */
const page = 'LocalAnalystView'
const titles: Record<string, keyof LanguagePack['Analyst_Modules']> = {
  [ConstToolType.MAP_ANALYSIS_OPTIMAL_PATH]: 'OPTIMAL_PATH',
  [ConstToolType.MAP_ANALYSIS_CONNECTIVITY_ANALYSIS]: 'CONNECTIVITY_ANALYSIS',
  [ConstToolType.MAP_ANALYSIS_FIND_TSP_PATH]: 'FIND_TSP_PATH',
}

/** How networks are used, whatever the dataset. */
const setting = {
  weightFieldInfos: [{ name: 'length', ftWeightField: 'ovLength', tfWeightField: 'ovLength' }],
  edgeNameField: 'roadName',
  nodeNameField: 'OvNodeID',
  weightName: 'length',
  tolerance: 89,
}

/** The networks of the account. The chosen one takes the place of the open map, and ways are planned on it. */
export function LocalAnalystView(params: LocalAnalystViewProps) {
  const { type, reloadData = true } = params
  const datasources = useStore(({ localData }) => localData.userPqbAndDs)
  const frame = useRef<ContainerHandle>(null)
  const list = useRef<LinkageListHandle>(null)
  // Undefined until the first reading has ended, then whether there are line datasets to build a
  // network from. The networks themselves don't come from here but through the store.
  const [hasRoads, getData, setHasRoads] = useReading(
    () =>
      whileLoading(frame, async () => {
        // Read from the store at the time of the call, so a reading started later uses the account
        // of that moment.
        const { userName } = store.getState().user.currentUser
        await store.dispatch(getPqbAndDs({ userName }))
        return (await OMap.getAllLineDatasets()).length > 0
      }),
    (error) => {
      tellFailure(words().Profile.GET_DATA_FAILED, error)
      // Ends the undetermined state after a failure. The empty view then appears without the offer
      // to build a network, as nothing is known about the roads.
      setHasRoads(false)
    },
  )
  // Whoever comes back from building a network finds it here.
  usePageFocus(() => {
    // An empty list is read again even if reloadData is false, since there would be nothing to
    // select in it.
    if (reloadData || datasources.length === 0) return void getData()
    const leftIndex = datasources.findIndex(({ title }) => title === params.parent?.title)
    // findIndex gives -1 when the former datasource is gone or none was given. Math.max turns that
    // into 0, so the data of the first datasource is read and not that of undefined; the list
    // isn't empty at this point.
    const { data } = datasources[Math.max(0, leftIndex)]!
    list.current?.select({
      leftIndex,
      rightIndex: data.findIndex(({ title }) => title === params.item?.title),
    })
  })

  async function open(choice: Choice) {
    const { LOADING_MODULE, LOADING_MODULE_FAILED } = words().Analyst_Prompt
    frame.current?.setLoading(true, LOADING_MODULE)
    try {
      await showNetwork(type, choice, () => {
        GLOBAL.mapController?.move({ bottom: 'default', left: 'default' })
        // The choice is spread after params to replace an older one, and reloadData comes last so
        // that the focus handler selects the network instead of reading everything again.
        NavigationService.navigate(page, { ...params, ...choice, reloadData: false })
      })
      frame.current?.setLoading(false)
      // Reached only when showNetwork has run to its end. After an error the page stays open with
      // its list, so another network can be chosen.
      NavigationService.goBack(page)
    } catch (error) {
      console.warn(`The network can't be loaded: ${error}`)
      frame.current?.setLoading(false)
      showOutcome(LOADING_MODULE_FAILED, whyFailed(error))
    }
  }

  // The list hands back titles, which are looked up again to get the full records that loading
  // needs. If either isn't found, nothing happens. The question about saving comes before open,
  // because opening makes the store forget the current map.
  function choose(datasource: string | undefined, dataset: string) {
    const parent = datasources.find(({ title }) => title === datasource)
    const item = parent?.data.find(({ title }) => title === dataset)
    if (parent && item) void askToSave(() => open({ parent, item }))
  }

  const { Analyst_Labels, Analyst_Modules } = words()
  // A type that isn't in titles gives an empty header.
  const title = titles[type]
  return (
    <Container ref={frame} headerProps={{ title: title ? Analyst_Modules[title] : '' }}>
      {datasources.length === 0 ? (
        // Nothing is said before the networks were looked for.
        hasRoads !== undefined && <EmptyView>{hasRoads ? <NetworkOffer /> : null}</EmptyView>
      ) : (
        <LinkageList
          ref={list}
          data={datasources}
          titles={[Analyst_Labels.DATA_SOURCE, Analyst_Labels.DATA_SET]}
          adjustmentWidth
          onRightPress={({ parent, item }) => choose(parent.title, item.title)}
        />
      )}
    </Container>
  )
}

/** Leads to where a network is built of the roads that there are. */
function NetworkOffer() {
  const { Application, Prompt } = words()
  return (
    <>
      <Text style={[styles.offer, { fontSize: size.fontSize.fontSizeLg }]}>{Application.NO_NETWORK_YET}</Text>
      <Button title={Prompt.NEW_NAV_DATA} onPress={() => NavigationService.navigate('CreateNavDataPage')} />
    </>
  )
}

/**
 * The steps build on each other: the engine loads first, then the store, the toolbar and the views
 * around the map follow. An error in any of the awaited steps goes up to open, which reports it.
 */
async function showNetwork(type: string, { parent, item }: Choice, backAction: () => void): Promise<void> {
  const { title: alias, server, engineType } = parent
  const { result, layerInfo } = await OTransportationAnalyst.load(
    { alias, server, engineType },
    { networkDataset: item.datasetName, ...setting },
  )
  // Must stay before forgetMap, so that after a refusal the store still holds the map it had.
  if (!result) throw new Error(`The engine refused ${item.datasetName}`)
  await store.dispatch(forgetMap())
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, {
    ...{ containerType: 'table', isFullScreen: false, resetToolModuleData: true },
  })
  // Comes after the toolbar call, which asks for the tool's data to be reset, so that the way back
  // is added to the new data.
  ToolbarDispatcher.addData<NetworkNotes>({ backAction })
  await AnalystTools.clear(type)
  // The layers are fetched once the network is loaded, so the store holds the new ones before the
  // legend and the scale are refreshed.
  await store.dispatch(getLayers())
  GLOBAL.legend?.getLegendData()
  GLOBAL.scaleView?.getInitialData()
  await OMap.setLayerFullView(layerInfo.path)
}

const styles = StyleSheet.create({
  offer: { maxWidth: 420, marginBottom: 20, color: look.quiet, textAlign: 'center' },
})
