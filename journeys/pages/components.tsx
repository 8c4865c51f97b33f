/*
 * Shows single components by themselves and lets their answers be read from outside. The `show`
 * methods render into one shared root, so showing something replaces what was there before.
 * Components answer through `report`, which writes JSON into the document's title, while `handles`
 * gives access to the imperative side of the page, header, dialog and buttons that `showOwned`
 * mounts. A few helpers leave the root alone: they open the albums, or read the engine, the files
 * or GLOBAL.
 */
import { type RefObject, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { Pressable, Text, View } from 'react-native'
import { ComponentPage } from '../../src/app/componentPage/ComponentPage'
import pageStyle from '../../src/app/page.css?inline'
import { engine } from '../../src/bridge/engine'
import { Container, type ContainerHandle } from '../../src/components/Container/Container'
import { Header, type HeaderHandle } from '../../src/components/Container/Header'
import { Dialog, type DialogHandle } from '../../src/components/Dialog/Dialog'
import { getAlbum } from '../../src/components/ImagePicker/ImagePicker'
import { LinkageList } from '../../src/components/LinkageList/LinkageList'
import { RowList } from '../../src/components/List/RowList'
import { MediaImageView } from '../../src/components/Media/MediaImageView'
import { MenuDialog } from '../../src/components/Picker/MenuDialog'
import { MultiPicker } from '../../src/components/Picker/MultiPicker'
import { useReadList } from '../../src/components/useRead'
import { themeOf } from '../../src/engine/theme/themeKinds'
import { files } from '../../src/platform/files/files'
import { MapController, type MapControllerHandle } from '../../src/screens/map/MapController'
import { SceneButtons } from '../../src/screens/scene/SceneButtons'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { NavigationService } from '../../src/utils/navigation/NavigationService'

GLOBAL.language = 'EN'
document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
/**
 * The title holds only the latest answer; a new one overwrites it.
 */
const report = (answer: unknown) => {
  document.title = JSON.stringify(answer)
}

const scales = [500, 1000, 2500, 5000, 10000, 25000, 50000, 100000]
/**
 * A function and not a list, so that the two columns of the picker get items of their own and a
 * mark on one can't show in the other.
 */
const items = () => scales.map((scale) => ({ key: `1 : ${scale}` }))

function Scales() {
  // Made once and held in state, so the picker gets the same lists again when it renders anew.
  const [ranges] = useState(() => [
    { key: 'Minimum', children: items() },
    { key: 'Maximum', children: items() },
  ])
  return (
    <MultiPicker
      popData={ranges}
      viewableItems={3}
      confirm={(chosen) => report(chosen.map(({ selectedItem }) => selectedItem?.key))}
    />
  )
}

const wells = Array.from({ length: 100_000 }, (_, index) => `Well ${index + 1}`)

const Wells = () => (
  <View style={{ height: 560 }}>
    <RowList
      data={wells}
      rowHeight={56}
      aria-label="Wells"
      renderRow={(well) => (
        <Pressable role="button" onPress={() => report(well)} style={{ height: 56 }}>
          <Text>{well}</Text>
        </Pressable>
      )}
    />
  </View>
)

/** Only the second of three readings finds them. A tap reads again. */
function Valves() {
  // The list is used up by reading, and state keeps that one list through renders; a fresh one
  // each time would begin again with the empty finding.
  const [findings] = useState([[], ['Valve 1'], []])
  const [valves, readAgain] = useReadList(async () => {
    const found = findings.shift()
    // An empty finding counts as a failed reading. The first one fails, the second gives 'Valve
    // 1', the third fails again, and so would any later one, as the list is used up by then.
    if (!found?.length) throw new Error('The device gives no answer')
    return found
  }, [findings])
  return (
    <Pressable role="button" onPress={() => void readAgain().then((found = []) => report(found))}>
      <Text>{valves?.join() || 'No valves'}</Text>
    </Pressable>
  )
}

/**
 * From 120 to 419 pixels in steps of one, so the width at which the title stops fitting is among
 * them.
 */
const widths = Array.from({ length: 300 }, (_, index) => 120 + index)

/** One title with as much room as headers may leave it. */
const Titles = () =>
  widths.map((width) => (
    <View key={width} style={{ width }}>
      <Header type="fix" title="Color Gradient Mode" />
    </View>
  ))

/**
 * The comma after the type parameter is needed in a TSX file, where it would otherwise be read as
 * the start of an element.
 */
const held = <Handle,>(): RefObject<Handle | null> => ({ current: null })
/** What the owner of a page, a header, a dialog and a scene's buttons holds. */
const handles = {
  page: held<ContainerHandle>(),
  header: held<HeaderHandle>(),
  dialog: held<DialogHandle>(),
  buttons: held<MapControllerHandle>(),
}

/**
 * The refs are empty until this is rendered and again once another component takes its place, so a
 * handle is good only while `showOwned` is on. The container leaves out its own header because one
 * with a ref is put inside it.
 */
const Owned = () => (
  <View style={{ height: 360 }}>
    <Container ref={handles.page} withoutHeader>
      <Header ref={handles.header} title="Wells" />
      <MapController ref={handles.buttons}>
        {(heading, setCompass) => <SceneButtons {...{ heading, setCompass }} />}
      </MapController>
      <Dialog ref={handles.dialog} title="Sure?" />
    </Container>
  </View>
)

const place = document.body.appendChild(document.createElement('div'))
const root = createRoot(place)

const components = {
  handles,
  /** Beside an open map, or without one. */
  setMapOpen(isOpen: boolean): void {
    // Replaces the service's own answer for the whole page, so it holds until it is set again.
    NavigationService.isInMap = () => isOpen
  },
  showOwned: () => root.render(<Owned />),
  showScales: () => root.render(<Scales />),
  showColumns: () =>
    root.render(
      <View style={{ height: 400 }}>
        <LinkageList data={[]} titles={['Datasources', 'Datasets']} adjustmentWidth />
      </View>,
    ),
  /** A section of the page that shows every component. */
  showSection(name: string): void {
    document.head.insertAdjacentHTML('beforeend', `<style>${pageStyle}</style>`)
    // The style and the id stay on after this section, so whatever is shown next on the same page
    // is drawn with them too.
    place.id = 'root'
    root.render(<ComponentPage section={name} />)
  },
  showMenu: () => root.render(<MenuDialog data={items()} autoSelect onSelect={report} />),
  showTitles: () => root.render(<Titles />),
  showValves: () => root.render(<Valves />),
  showWells: () => root.render(<Wells />),
  async showPhoto(): Promise<void> {
    const photo = URL.createObjectURL(await pictureOf('Gate', 400, 300))
    root.render(<MediaImageView uri={photo} />)
  },
  /** Opens the albums over three photos; two of them may be chosen. */
  async chooseTwo(): Promise<void> {
    // The engine is awaited before the photos are written and the albums opened over them.
    await engine()
    for (const name of ['A', 'B', 'C'])
      await files.write(`/Quorvi/Common/Images/${name}.png`, await pictureOf(name))
    // One photo more than may be chosen, so the limit can be reached. The answer is the list of
    // addresses of the chosen pictures.
    getAlbum({ maxSize: 2, callback: (chosen) => report(chosen.map(({ uri }) => uri)) })
  },
  /** What the uppermost theme takes the colours of its classes from. */
  async themeColors() {
    // Layers without a theme drop out and the first theme left is taken. A document has to be
    // open.
    const [theme] = (await engine()).document!.layers.flatMap((layer) => themeOf(layer) ?? [])
    // Undefined both where no layer has a theme and where the theme has no classes, such as one of
    // another kind.
    return theme && 'classes' in theme ? theme.classes.scheme.colors : undefined
  },
  /** The name of where the planned route ends. */
  routeEnd: () => GLOBAL.ENDNAME,
  read: async (path: string) => (await files.content(path)).size,
}
export type Components = typeof components
;(window as unknown as { components: Components }).components = components

/**
 * The name is drawn on a transparent ground with its baseline at 20 pixels, which still fits the
 * default height of 30. Pictures thus differ by their text alone.
 */
async function pictureOf(name: string, width = 40, height = 30): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')?.fillText(name, 10, 20)
  return canvas.convertToBlob()
}
