/*
 * Lets the user change the name, web address, remarks and files of one object, and saves only what
 * differs. Two copies carry the page: `saved` is what the collector last held, `shown` is what the
 * user sees, and `changes` is worked out from both at each render. The text pages, the camera and
 * the album all write into `shown` through callbacks; nothing reaches the collector before `save`.
 * After saving, both copies become the same freshly read object, which leaves no changes. Leaving
 * with unsaved changes asks first.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { type MediaInfo, OMediaCollector } from '@/bridge/EngineBridge'
import type { MediaEdit as Change } from '@/bridge/OMediaCollector'
import {
  Button,
  Container,
  type ContainerHandle,
  getAlbum,
  ListItem,
  MediaPager,
  type MediaPagerHandle,
  PopMenu,
  type PopMenuHandle,
  PopView,
  type PopViewHandle,
  TextBtn,
} from '@/components'
import { mediaFolder } from '@/components/ImagePicker/albums'
import type { ValueKind } from '@/components/InputPage/checkValue'
import { useBackKey } from '@/components/useBackKey'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { displayItems, withFiles } from './displayItems'
import { AddCell, MediaGridItem } from './MediaGridItem'

/**
 * `addToMap` counts as true when it is left out. `cb` runs only after a save that had something to
 * store.
 */
interface MediaEditProps {
  info: MediaInfo & { addToMap?: boolean }
  /** Told what was saved. */
  cb?: (changes: Change[]) => void
}

const most = 9
const columns = 3
const gap = 8

/**
 * The one list of what can be edited: the type below and the search for changes both follow from
 * it. A new field also needs its default in `editedOf`.
 */
const edited = ['mediaName', 'httpAddress', 'description', 'mediaFilePaths'] as const
type Edited = Pick<MediaInfo, (typeof edited)[number]>

/**
 * Fills in what is absent, so the page never has to deal with an undefined text or list.
 */
const editedOf = (info: Partial<MediaInfo>): Edited => ({
  mediaName: info.mediaName ?? '',
  httpAddress: info.httpAddress ?? '',
  description: info.description ?? '',
  mediaFilePaths: info.mediaFilePaths ?? [],
})

/** The photos and films of an object, with what is said about them. */
export function MediaEdit({ info, cb }: MediaEditProps) {
  const [saved, setSaved] = useState(() => editedOf(info))
  // Starts as the very same object as `saved`, so the comparison by identity finds no changes at
  // first.
  const [shown, setShown] = useState(saved)
  const [isDeleting, setDeleting] = useState(false)
  const [width, setWidth] = useState(0)
  const page = useRef<ContainerHandle>(null)
  const sources = useRef<PopViewHandle>(null)
  const pager = useRef<MediaPagerHandle>(null)
  const question = useRef<PopMenuHandle>(null)
  const { mediaFilePaths } = shown
  // With 7 files 2 more fit. At 0 the cell for adding disappears.
  const free = most - mediaFilePaths.length

  // Read anew when the list of paths changes; an empty list stands in as long as there is no
  // result.
  const [items = []] = useRead(() => displayItems(mediaFilePaths), [mediaFilePaths])

  const set = (change: Partial<Edited>) => setShown((last) => ({ ...last, ...change }))
  // Takes plain paths from the camera as well as items from the album. It builds on the latest
  // state, because it is called long after the render that passed it on.
  const addMediaFiles = (added: Parameters<typeof withFiles>[1]) =>
    setShown((last) => ({ ...last, mediaFilePaths: withFiles(last.mediaFilePaths, added) }))

  /** By its path: while films are being looked at, the page still shows the files of before. */
  const removeFile = (uri: string) =>
    setShown((last) => ({ ...last, mediaFilePaths: last.mediaFilePaths.filter((path) => path !== uri) }))

  // Compared by identity: texts by their value, but the file list counts as changed as soon as
  // another array has replaced it, even with the same paths.
  const changes = edited
    .filter((name) => shown[name] !== saved[name])
    .map((name): Change => ({ name, value: shown[name] }))

  // Answers whether the page may close: true after saving and when there was nothing to save,
  // false when it failed or the object has no layer.
  async function save(): Promise<boolean> {
    const { Prompt } = words()
    const { layerName, geoID } = info
    if (!layerName) return false
    if (changes.length === 0) {
      Toast.show(Prompt.NO_NEED_TO_SAVE)
      return true
    }
    page.current?.setLoading(true, Prompt.SAVING)
    try {
      const { addToMap = true } = info
      // A refusal is thrown, so that it ends in the same message as a real failure.
      if (!(await OMediaCollector.saveMediaByDataset(layerName, geoID, mediaFolder(), changes, addToMap)))
        throw new Error('The object is gone')
      // Files from elsewhere have a place among the account's own now.
      const present = editedOf(
        (await OMediaCollector.getMediaInfo(layerName, geoID)) ?? { ...info, ...shown },
      )
      // Both get the same object. Two separate calls of `editedOf` could give two different
      // arrays, and the files would count as changed right after saving.
      setSaved(present)
      setShown(present)
      // Gets the changes as they were sent, not the paths as they were read back.
      cb?.(changes)
      Toast.show(Prompt.SAVE_SUCCESSFULLY)
      return true
    } catch (error) {
      tellFailure(Prompt.SAVE_FAILED, error)
      return false
    } finally {
      page.current?.setLoading(false)
    }
  }

  const close = () => NavigationService.goBack('MediaEdit')
  /** Whoever has said something about a photo in the field doesn't lose it by a slip. */
  function leave() {
    // Without a layer there is nowhere to save to, so the question is skipped and the page closes.
    if (changes.length === 0 || !info.layerName) close()
    else question.current?.setVisible(true)
  }
  useBackKey(true, leave)

  const { Map_Label, Map_Main_Menu, Map_Tools, Prompt } = words()
  // Makes a row that opens the input page with the present value. Its answer goes into `shown`
  // only and still has to be saved.
  const ask = (title: string, name: 'mediaName' | 'httpAddress' | 'description', type?: ValueKind) => ({
    title,
    value: shown[name],
    onPress: () =>
      NavigationService.navigate('InputPage', {
        value: shown[name],
        headerTitle: title,
        type,
        cb(value: string) {
          // Writes just the one field, so what was entered in the others stays.
          set({ [name]: value })
          NavigationService.goBack('InputPage')
        },
      }),
  })
  const { x, y } = info.coordinate ?? {}
  // A narrow page breaks the line between the numbers.
  const place = x === undefined || y === undefined ? '' : `${x.toFixed(6)},\u200B${y.toFixed(6)}`
  // The rows without `onPress`, place and time, can only be read.
  const rows = [
    ask(Map_Label.NAME, 'mediaName', 'name'),
    { title: Map_Main_Menu.COORDINATE, value: place },
    { title: Map_Main_Menu.COLLECT_TIME, value: info.modifiedDate },
    ask(Map_Main_Menu.TOOLS_HTTP, 'httpAddress', 'http'),
    ask(Map_Main_Menu.TOOLS_REMARKS, 'description'),
  ]
  // Passing `cb` makes the camera hand its files back here instead of storing them on the map.
  // `free` limits what can be chosen from the album there.
  const takePhoto = () => {
    sources.current?.setVisible(false)
    NavigationService.navigate('Camera', { limit: free, cb: addMediaFiles })
  }
  // The album is opened from the callback of the closing sheet, not next to it.
  const openAlbum = () =>
    sources.current?.setVisible(false, () =>
      getAlbum({
        assetType: 'All',
        groupTypes: 'All',
        showDialog: false,
        dialogConfirm: undefined,
        maxSize: free,
        callback: addMediaFiles,
      }),
    )
  // Three cells share what two gaps leave: at a width of 328 that is (328 - 16) / 3 = 104.
  // Rounding down keeps the third cell from slipping into the next row.
  const edge = Math.floor((width - gap * (columns - 1)) / columns)
  // The header button ends the deleting first and saves only outside of it. The pager gets the
  // same `items` as the grid, so the index of a cell fits there too.
  return (
    <>
      <Container
        ref={page}
        headerProps={{
          backAction: leave,
          headerRight: (
            <TextBtn
              btnText={isDeleting ? Prompt.COMPLETE : Prompt.SAVE_YES}
              btnClick={() => (isDeleting ? setDeleting(false) : void save())}
            />
          ),
        }}
      >
        <ScrollView>
          {rows.map((row) => (
            <ListItem key={row.title} type="arrow" {...row} />
          ))}
          <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width - 32)} style={styles.files}>
            {items.map((item, index) => (
              <MediaGridItem
                key={item.uri}
                item={item}
                edge={edge}
                isDeleting={isDeleting}
                onPress={() => pager.current?.setVisible(true, index)}
                onLongPress={() => setDeleting(true)}
                onDelete={() => removeFile(item.uri)}
              />
            ))}
            {!isDeleting && free > 0 && (
              <AddCell edge={edge} onPress={() => sources.current?.setVisible(true)} />
            )}
          </View>
        </ScrollView>
        <PopView ref={sources} contentStyle={styles.sources}>
          <Button title={Map_Tools.TAKE_PHOTO} onPress={takePhoto} />
          <Button type="GRAY" title={Map_Tools.FROM_ALBUM} onPress={openAlbum} />
        </PopView>
      </Container>
      <MediaPager ref={pager} isModal withBackBtn data={items} />
      <PopMenu
        ref={question}
        title={Prompt.SAVE_TITLE}
        getData={() => [
          { title: Prompt.SAVE_YES, action: () => void save().then((isSaved) => isSaved && close()) },
          { title: Prompt.SAVE_NO, action: close },
        ]}
      />
    </>
  )
}

/**
 * The padding of 16 on both sides is the 32 taken off in `onLayout`, and `gap` is the one `edge`
 * is worked out with. They have to change together.
 */
const styles = StyleSheet.create({
  files: { padding: 16, gap, flexDirection: 'row', flexWrap: 'wrap' },
  sources: { padding: 16, gap: 12 },
})
