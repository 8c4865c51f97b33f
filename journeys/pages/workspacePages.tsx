/*
 * Mounts a map with the older workspace pages above it and steers them through the global
 * `workspacePages`. `open` comes first: it fills two datasources, renders the navigator, waits for
 * the map and puts three layers into a new document. From then on `objectsOf` fetches the bridge's
 * objects for that document anew at each call, and `go` hands them to a page as its parameters.
 * `Tools` and `OlderView` leave their setters in variables of the module, through which the
 * methods change what React shows.
 */
import { CommonActions, NavigationContainer } from '@react-navigation/native'
import { type ReactNode, useRef, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { View } from 'react-native'
import { Provider } from 'react-redux'
import { CardStack } from '../../src/app/navigator/CardStack'
import { pageNamed } from '../../src/app/navigator/pageNamed'
import pageStyle from '../../src/app/page.css?inline'
import type { PageName } from '../../src/app/pages'
import { ToastHost } from '../../src/app/ToastHost'
import { MapView, OLanguage, OMap, OVMapView, Workspace } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { DatasetType } from '../../src/engine/codes/DatasetType'
import { EngineType } from '../../src/engine/codes/EngineType'
import { FieldType } from '../../src/engine/codes/FieldType'
import { plainField } from '../../src/engine/data/plainField'
import type { Feature } from '../../src/engine/data/types'
import { allLayers } from '../../src/engine/document/layerTree'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import { editorOf } from '../../src/engine/edit/Editor'
import { wgs84 } from '../../src/engine/geometry/crs'
import type { Geometry } from '../../src/engine/geometry/types'
import { themeOf } from '../../src/engine/theme/themeKinds'
import { trackingOf } from '../../src/engine/view/Tracking'
import { type LanguageCode, loadLanguage } from '../../src/language'
import {
  type AnalystSettingHandle,
  type BufferSetting,
  type OverlaySetting,
  PopList,
  type PopListHandle,
  Setting,
} from '../../src/older/screens/workspace'
import { openObject } from '../../src/older/screens/workspace/tools/openObject'
import { store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { NavigationService } from '../../src/utils/navigation/NavigationService'
import { olderViews } from './parts/olderViews'

const folder = '/Quorvi/User/Customer/Data/Datasource'
/**
 * Each name becomes a card beside "Map" in the navigator, so `go` can reach only the pages that
 * stand here.
 */
const names: PageName[] = [
  'DataManagement',
  'DataCollection',
  'NewDSource',
  'ChooseDatasource',
  'NewDSet',
  'ChooseEditLayer',
  'AddLayer',
  'AddDataset',
  'AddLayerGroup',
  'MapChange',
  'LayerAttributeAdd',
  'LayerAttributeEdit',
  'LayerAttributeObj',
  'ThemeEntry',
  'ThemeEdit',
  'ThemeStyle',
  'ChoosePage',
  'ColorPickerPage',
  'WorkspaceFileList',
]

/**
 * Both corners lie on the diagonal: `square(0, 0.001)` reaches from (0, 0) to (0.001, 0.001). The
 * ring ends with its first corner again.
 */
const square = (from: number, to: number): Geometry => ({
  type: 'Polygon',
  coordinates: [
    [
      [from, from],
      [to, from],
      [to, to],
      [from, to],
      [from, from],
    ],
  ],
})
const point = (x: number): Geometry => ({ type: 'Point', coordinates: [x, x] })
const line = (...coordinates: [number, number][]): Geometry => ({ type: 'LineString', coordinates })
/**
 * `open` picks its layers from this list by index, so the order matters. The zone, from 0.0005 to
 * 0.0015, overlaps the first parcel of "Field" between 0.0005 and 0.001 and doesn't touch the
 * second. Among the roads two ways lead from (0, 0) to (0.001, 0.001): the first two roads
 * together, with a length of 0.002, or the third alone, which is longer at about 0.0034.
 */
const datasets: [datasource: string, name: string, type: 1 | 3 | 5, shapes: Geometry[]][] = [
  ['Field', 'Wells', DatasetType.POINT, [point(0.001), point(0.002), point(0.003)]],
  ['Field', 'Parcels', DatasetType.REGION, [square(0, 0.001), square(0.004, 0.005)]],
  ['Field', 'Zones', DatasetType.REGION, [square(0.0005, 0.0015)]],
  ['Other', 'Parcels', DatasetType.REGION, [square(0.002, 0.003)]],
  [
    ...(['Other', 'Roads', DatasetType.LINE] as const),
    [line([0, 0], [0.001, 0]), line([0.001, 0], [0.001, 0.001]), line([0, 0], [0, 0.002], [0.001, 0.001])],
  ],
]

/**
 * These do nothing until `Tools` has rendered, which puts the working functions in their place.
 */
let show: (popType: string) => void = () => {}
let popList: PopListHandle | null = null
let showSetting: (kind: string) => void = () => {}

/** The toolbar that a map of older pages had, with what it is told of the map. */
function Tools() {
  const [popType, setPopType] = useState('')
  const [objects, setObjects] = useState<Awaited<ReturnType<typeof objectsOf>>>()
  const [bufferSetting, setBufferSetting] = useState<BufferSetting>()
  const [overlaySetting, setOverlaySetting] = useState<Partial<OverlaySetting>>({})
  // The type of the layer chosen last. Only POINT leads to the wells below, and any other type to
  // the parcels, while the "collection" toolbar takes the wells in either case.
  const [edited, setEdited] = useState<number>(DatasetType.REGION)
  const setting = useRef<AnalystSettingHandle>(null)
  showSetting = (kind) => setting.current?.showSetting(kind)
  // The type changes at once and the objects follow when they have been fetched. The first call
  // therefore shows nothing for a moment, and later ones keep the former objects until the new
  // ones arrive.
  show = (next) => {
    setPopType(next)
    void objectsOf().then(setObjects)
  }
  // The layers exist only once `open` has added them, so nothing is rendered before a call of
  // `show` has found them all.
  if (!objects?.map || !objects.mapControl || !objects.workspace || !objects.parcels || !objects.wells)
    return null
  const { map, mapControl, workspace, parcels, wells } = objects
  const common = { map, mapControl, workspace, setLoading: () => {}, bufferSetting }
  // Stands for a selected first parcel. `showTools` adds the same id to the selection of the layer
  // itself, so that the two agree.
  const parcel = { id: 1, layer: parcels, layerId: parcels._OVLayerId, editable: true }
  return (
    <>
      <View style={{ position: 'absolute', insetInline: 0, bottom: 0 }}>
        <PopList
          {...common}
          popType={popType}
          editLayer={
            popType === 'collection' || edited === DatasetType.POINT
              ? { id: wells._OVLayerId, name: 'Wells@Field', type: 1, layer: wells }
              : { id: parcels._OVLayerId, name: 'Parcels@Field', type: 5, layer: parcels }
          }
          selection={parcel}
          ref={(handle) => {
            popList = handle
          }}
          chooseLayer={({ type }) => setEdited(type)}
          overlaySetting={overlaySetting as OverlaySetting}
          setOverlaySetting={(next) => setOverlaySetting({ ...overlaySetting, ...next })}
          showSetting={showSetting}
          setSelection={() => {}}
        />
      </View>
      <Setting
        {...common}
        ref={setting}
        setBufferSetting={setBufferSetting}
        overlaySetting={overlaySetting}
        setOverlaySetting={(next) => setOverlaySetting({ ...overlaySetting, ...next })}
      />
    </>
  )
}

let showView: (view: ReactNode) => void = () => {}

function OlderView() {
  const [view, setView] = useState<ReactNode>()
  // The setter is handed out as it is. React would call a function given to it as an updater, so
  // it takes elements only.
  showView = setView
  // "box-none" lets touches beside the older view through to the map and the toolbar beneath.
  return view && <View style={{ position: 'absolute', inset: 0, pointerEvents: 'box-none' }}>{view}</View>
}

/**
 * Builds the objects from the engine's present state. The map view gets the id of the view that is
 * open instead of being mounted itself. A step that finds nothing leaves undefined in all that
 * follow from it, so callers have to check or be sure that `open` is done. Layers are asked for as
 * "Parcels@Field", since "Other" has a dataset "Parcels" as well.
 */
async function objectsOf() {
  const { view } = await engine()
  const mapControl = await Object.assign(new MapView(), { _OVMapViewId: view?.id }).getMapControl()
  const workspace = await new Workspace().createObj()
  const datasource = await workspace?.getDatasource('Field')
  const dataset = await datasource?.getDataset('Wells')
  const map = await mapControl?.getMap()
  const parcels = await map?.getLayer('Parcels@Field')
  const wells = await map?.getLayer('Wells@Field')
  return { workspace, datasource, dataset, mapControl, map, parcels, wells }
}

/** The pages that work on the engine's objects, above an open map: no screen of the application leads to them. */
const workspacePages = {
  // The texts are loaded before the language is switched in `GLOBAL` and in the bridge, both of
  // which have to be told.
  async speak(language: LanguageCode) {
    await loadLanguage(language)
    GLOBAL.language = language
    await OLanguage.setLanguage(language)
  },
  async open() {
    const session = await engine()
    await workspacePages.speak('CN')
    for (const alias of ['Field', 'Other']) {
      const path = `${folder}/${alias}.pqb`
      // A refusal is taken as a sign that the datasource is there from an earlier opening. It is
      // then only opened, and its data stays as it was instead of being added twice.
      const isNew = await session.data.createDatasource(path).then(
        () => true,
        () => false,
      )
      await session.openDatasource(alias, path)
      // Goes through the whole list for each alias and takes what belongs to it, or through
      // nothing if the datasource was there before.
      for (const [datasource, name, type, shapes] of isNew ? datasets : [])
        if (datasource === alias) {
          await session.data.createDataset(path, {
            ...{ name, type, crs: wgs84 },
            fields: [plainField('Name', FieldType.TEXT)],
          })
          const features: Omit<Feature, 'id'>[] = shapes.map((geometry) => ({ geometry, values: {} }))
          await session.data.append({ path, dataset: name }, features)
        }
    }
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.head.append(Object.assign(document.createElement('style'), { textContent: pageStyle }))
    document.body.innerHTML = '<div id="root" style="position:fixed;inset:0;display:flex"></div>'
    const cards = names.map((name) => ({ name, component: pageNamed(name), swipe: true }))
    let tellMap = () => {}
    // The function given to a promise runs at once, so `tellMap` already resolves `shown` when
    // `Below` renders and passes it on.
    const shown = new Promise<void>((resolve) => {
      tellMap = resolve
    })
    const Below = () => (
      <>
        <OVMapView onGetInstance={tellMap} />
        <Tools />
        <OlderView />
      </>
    )
    createRoot(document.getElementById('root')!).render(
      <Provider store={store}>
        <NavigationContainer ref={NavigationService.setTopLevelNavigator}>
          <CardStack pages={[{ name: 'Map', component: Below }, ...cards]} entranceOf={() => 'from-right'} />
        </NavigationContainer>
        <ToastHost />
      </Provider>,
    )
    // The document is set only after the map has reported its instance.
    await shown
    const links = ['Field', 'Other'].map((alias) => ({
      ...{ alias, server: `${folder}/${alias}.pqb` },
      engineType: EngineType.PQB,
    }))
    session.replace({ ...newMap('Legacy'), crs: wgs84, datasources: links })
    // Wells and Parcels of "Field", then Parcels of "Other"; Zones and Roads get no layer. Each
    // change starts from the document that the one before has left, so `newLayer` is given the
    // layers added so far.
    for (const [alias, name, type] of [datasets[0]!, datasets[1]!, datasets[3]!])
      session.change((now) => ({ ...now, layers: [...now.layers, newLayer(now, alias, { name, type })] }))
  },
  /** With the objects that such a page works on. */
  async go(page: PageName, more: Record<string, unknown> = {}) {
    const objects = await objectsOf()
    // `more` comes last and wins: `editTheme` replaces the parcels by the themed layer in this
    // way.
    const given = { ...objects, layer: objects.parcels, ...more }
    NavigationService.getTopLevelNavigator()?.dispatch(CommonActions.navigate(page, given))
  },
  /** Selects wells and opens one of them. */
  async openSelected(ids: number[], id: number) {
    const { wells } = await objectsOf()
    const selection = await wells?.getSelection()
    for (const each of ids) await selection?.add(each)
    // `getLayer` may give null, where `openObject` takes undefined.
    await openObject(wells ?? undefined, id)
  },
  /** Opens the editor of a theme for the uppermost layer that has one. */
  async editTheme(title: string) {
    const { document: map } = await engine()
    const objects = await objectsOf()
    // At least one layer must have a theme, otherwise this throws. The search runs on the engine's
    // document, so the bridge's object for the layer is fetched by name afterwards.
    const { layer } = allLayers(map!.layers).find((each) => themeOf(each.layer))!
    const themed = await objects.map!.getLayer(layer.name)
    await workspacePages.go('ThemeEdit', { layer: themed, title, isThemeLayer: true })
  },
  async showTools(popType: string) {
    const { parcels } = await objectsOf()
    // The parcel is selected before the toolbar appears, so that its tools find something to work
    // on.
    await (await parcels?.getSelection())?.add(1)
    show(popType)
  },
  /** What the owner of the toolbar may do without a button. */
  callPopList: (member: 'select' | 'addNode') => popList?.[member](),
  // Looks the variable up at each call. Naming it directly here would keep the empty function from
  // before the first render.
  showSetting: (kind: string) => showSetting(kind),
  fingersDo: async () => editorOf(await engine()).action,
  async showView(name: keyof typeof olderViews) {
    const { mapControl } = await objectsOf()
    showView(await olderViews[name](mapControl!))
  },
  /** Whether fingers draw a plot symbol. */
  isPlotting: async () => Boolean(editorOf(await engine()).drawing?.style?.plot),
  submit: async () => (await objectsOf()).mapControl?.submit(),
  /** A network out of the roads of "Other"; answers where its crossings are on the screen. */
  async buildNetwork() {
    await OMap.buildOutdoorNetwork({
      ...{ sourceDatasourceName: 'Other', sourceDatasetName: 'Roads', datasourceName: 'Other' },
      filePath: `${folder}/ways.onm`,
    })
    // Has to come before the places are turned into pixels, as it moves the map.
    await OMap.viewEntire()
    const { view } = await engine()
    // At (0, 0) the first and third road meet, at (0.001, 0.001) the second and third.
    return [
      [0, 0],
      [0.001, 0.001],
    ].map((place) => view!.toScreen(place as [number, number]))
  },
  /** The kinds of shapes that lie above the map. */
  drawn: async () =>
    trackingOf(await engine())
      .get('objects')
      .map(({ geometry }) => geometry.type),
  /** All of them, a group before what it holds. */
  async layers() {
    const { document: map } = await engine()
    // A caption is added only where it differs: a layer "A" with the caption "B" gives "A B", and
    // one with the caption "A" just "A".
    return allLayers(map?.layers ?? []).map(({ layer: { name, caption } }) =>
      name === caption ? name : `${name} ${caption}`,
    )
  },
  async group(caption: string, names: string[]) {
    const { map } = await objectsOf()
    // The layers are fetched side by side, yet keep the order of `names` in the group.
    const layers = await Promise.all(names.map((name) => map!.getLayer(name)))
    await map!.addLayerGroup(
      caption,
      layers.map((layer) => layer!),
    )
  },
  async datasets(alias = 'Field') {
    const session = await engine()
    const { datasets: all } = await session.data.datasource(`${folder}/${alias}.pqb`)
    return all.map(({ name }) => name).sort()
  },
  /** What is known of each well. */
  async valuesOfWells() {
    const session = await engine()
    // Asks for the ids 1 to 3, for the three wells that `open` adds. A well drawn later is not
    // among them.
    const wells = await session.data.features({ path: `${folder}/Field.pqb`, dataset: 'Wells' }, [1, 2, 3])
    return wells.map(({ values }) => values)
  },
  lockWells: async (isLocked: boolean) => (await objectsOf()).dataset?.setReadOnly(isLocked),
  /** The kinds of themes on the map. */
  async themes() {
    const { document: map } = await engine()
    // A layer without a theme adds nothing, so the list can be shorter than that of the layers.
    return allLayers(map?.layers ?? []).flatMap(({ layer }) => themeOf(layer)?.kind ?? [])
  },
  async wells() {
    const session = await engine()
    // Answers the total given along with the page, not the number of rows on it.
    return (
      await session.data.records({ path: `${folder}/Field.pqb`, dataset: 'Wells' }, { page: 0, size: 9 })
    ).total
  },
  async editable() {
    const { document: map } = await engine()
    return allLayers(map?.layers ?? [])
      .filter(({ layer }) => layer.kind === 'vector' && layer.editable)
      .map(({ layer }) => layer.name)
  },
}

export type WorkspacePages = typeof workspacePages
Object.assign(window, { workspacePages })
