/*
 * Mounts a map with the measuring and collecting pages stacked above it, and puts a handle for
 * driving them on the window. `open` has to come first: it prepares the datasource 'Site', renders
 * the card stack and then gives the session a document with one layer of marks. After that, pages
 * are entered and left through the navigation service, while the remaining methods read back what
 * the pages left in the session, in the datasets or in draft files.
 */
import { NavigationContainer } from '@react-navigation/native'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { CardStack } from '../../src/app/navigator/CardStack'
import { pageNamed } from '../../src/app/navigator/pageNamed'
import pageStyle from '../../src/app/page.css?inline'
import type { PageName } from '../../src/app/pages'
import { ToastHost } from '../../src/app/ToastHost'
import { OMap, OVMapView } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { Loading } from '../../src/components'
import { DatasetType } from '../../src/engine/codes/DatasetType'
import { readDraft } from '../../src/engine/collect/pictureDrafts'
import type { Feature } from '../../src/engine/data/types'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import { wgs84 } from '../../src/engine/geometry/crs'
import { lineLength } from '../../src/engine/geometry/lineLength'
import { regionArea } from '../../src/engine/geometry/regionArea'
import { type LanguageCode, loadLanguage } from '../../src/language'
import { files } from '../../src/platform/files/files'
import { store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { NavigationService } from '../../src/utils/navigation/NavigationService'

const folder = '/Quorvi/User/Customer/Data/Datasource'
const names: PageName[] = [
  'MeasureView',
  'MeasureAreaView',
  'CollectSceneFormSet',
  'CollectSceneFormView',
  'CollectSceneFormHistoryView',
  'InputPage',
  'ChooseTaggingLayer',
  'EnterDatumPoint',
]

/** A map of marks, and the pages in the camera's picture above it. */
const arPages = {
  async open(language: LanguageCode = 'EN') {
    // The engine, the language and the datasource are ready before anything is rendered, so no
    // page draws without them.
    const session = await engine()
    await loadLanguage(language)
    GLOBAL.language = language
    const path = `${folder}/Site.pqb`
    const marks = { name: 'Marks', type: DatasetType.CAD, crs: wgs84 }
    // A rejection, as for a datasource that exists already, is let go, and opening is tried either
    // way. The dataset below is treated alike, so `open` can run again over kept files.
    await session.data.createDatasource(path).catch(() => undefined)
    await session.openDatasource('Site', path)
    await session.data.createDataset(path, marks).catch(() => undefined)
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.head.append(Object.assign(document.createElement('style'), { textContent: pageStyle }))
    document.dir = language === 'AR' ? 'rtl' : 'ltr'
    document.body.innerHTML = '<div id="root" style="position:fixed;inset:0;display:flex"></div>'
    const cards = names.map((name) => ({ name, component: pageNamed(name), swipe: true }))
    // The promise below runs its function at once, so `tellMap` is already the real resolver when
    // `Below` is rendered; the empty function only satisfies the type.
    let tellMap = () => {}
    const shown = new Promise<void>((resolve) => {
      tellMap = resolve
    })
    const Below = () => <OVMapView onGetInstance={tellMap} />
    createRoot(document.getElementById('root')!).render(
      <Provider store={store}>
        <NavigationContainer ref={NavigationService.setTopLevelNavigator}>
          <CardStack pages={[{ name: 'Map', component: Below }, ...cards]} entranceOf={() => 'from-right'} />
        </NavigationContainer>
        <ToastHost />
        <Loading
          initLoading={false}
          ref={(loading) => {
            GLOBAL.Loading = loading
          }}
        />
      </Provider>,
    )
    // The document is replaced only once the map view has handed over its instance, so the view is
    // there to receive it.
    await shown
    const map = newMap('Site')
    // The map is given the same coordinate system as the dataset, so marks and map agree without a
    // conversion between them.
    session.replace({ ...map, crs: wgs84, layers: [newLayer(map, 'Site', marks)] })
  },
  go: NavigationService.navigate,
  mapScale: OMap.getMapScale,
  addMarks: () => OMap.newTaggingDataset('Default_Tagging', 'Customer'),
  /** As a swipe from the edge does it: the page's own button isn't asked. */
  leave: () => NavigationService.pop(),
  isOpen: async (alias: string) => (await engine()).datasources.has(alias),
  /** How many points of unsaved drawings are on the device. */
  async drafts() {
    // A folder that can't be listed counts as no drafts, so the total is 0 before anything was
    // drawn.
    const drafts = await files.list('/Quorvi/User/Customer/Data/PictureDrafts').catch(() => [])
    const texts = await Promise.all(drafts.map(({ path }) => files.readText(path)))
    // A text that `readDraft` finds nothing in adds 0 instead of failing the count: drafts of 3
    // and 2 places beside such a text give 5.
    return texts.reduce((count, text) => count + (readDraft(text)?.places.length ?? 0), 0)
  },
  /** What a dataset holds, with its sizes on the ellipsoid. */
  async stored(alias = 'Site', dataset = 'Marks') {
    const session = await engine()
    // Opened by its alias first, because the path is asked of the session in the next step and has
    // to be known by then.
    await session.openDatasource(alias)
    const ref = { path: session.path(alias)!, dataset }
    // Only the first page is read, so at most 100 features come back. The first cell of a row is
    // the feature's id, which the second query needs as a number.
    const { rows } = await session.data.records(ref, { page: 0, size: 100 })
    const features = await session.data.features(
      ref,
      rows.map(([id]) => Number(id)),
    )
    return features.map(sized)
  },
}

/**
 * Lines are told by their length and polygons by their area. Whatever else comes falls through to
 * `point`, with an empty list where there is no point geometry, so a record without a shape still
 * shows its values.
 */
function sized({ geometry, values }: Feature) {
  if (geometry?.type === 'LineString') return { line: lineLength(geometry.coordinates), values }
  if (geometry?.type === 'Polygon') return { area: regionArea(geometry), values }
  return { point: geometry?.type === 'Point' ? geometry.coordinates : [], values }
}

export type ArPages = typeof arPages
Object.assign(window, { arPages })
