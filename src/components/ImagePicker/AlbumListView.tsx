/*
 * Lets the user choose photos or videos from the app's albums or from the device, and hands them
 * to the callback. The list of albums stays mounted beneath the open album, and both work on one
 * selection kept here. Files from the device are shown through object URLs and are taken into the
 * media folder only when the user adds them. Adding resolves each chosen item to its path, one
 * after another, before the callback gets the whole list. Cancelling gives the callback an empty
 * list.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { alert } from '@/platform/alert'
import { pickFiles, takeIn } from '@/platform/files/doors'
import { uniqueName } from '@/platform/files/uniqueName'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { tellFailure } from '@/utils/whyFailed'
import { TextBtn } from '../Button/TextBtn'
import { Container, type ContainerHandle } from '../Container/Container'
import { InputDialog, type InputDialogHandle } from '../Dialog/InputDialog'
import { wantsCalm } from '../glide'
import { isDark, look } from '../look'
import { ListRow } from '../Row/ListRow'
import { AlbumView } from './AlbumView'
import { type Album, type AlbumItem, type AssetType, listAlbums, mediaFolder } from './albums'
import { Thumbnail } from './Thumbnail'

export interface AlbumOptions {
  /** Receives the chosen items; none when the user thinks better of it. */
  callback: (items: AlbumItem[]) => void
  /** The most that can be chosen. */
  maxSize?: number
  assetType?: AssetType
  /** Only native systems tell albums of several kinds apart. */
  groupTypes?: string
  /** Asks for a name first. */
  showDialog?: boolean
  /** Receives the name, and how to close the question. */
  dialogConfirm?: (name: string, close: () => void) => void
  /** In place of closing the picker when nobody gives a name. */
  dialogCancel?: () => void
  /** Photos side by side in an upright window. */
  column?: number
  /** Words the limit. */
  maxSizeChooseAlert?: (maxSize: number) => string
}

interface AlbumListViewProps extends AlbumOptions {
  /**
   * Required here, because the limit is worded without any fallback.
   */
  maxSizeChooseAlert: (maxSize: number) => string
}

/**
 * The first halves of the media types, used both to ask for files and to check what came back.
 */
const accepted = { Photos: ['image'], Videos: ['video'], All: ['image', 'video'] }

/** The albums to choose from. Above them lies the album that is open. */
export function AlbumListView(props: AlbumListViewProps) {
  const { callback, maxSize = 1, assetType = 'Photos', column = 4, maxSizeChooseAlert } = props
  // Until a list has arrived there are no albums, and only the row for the device's files is
  // drawn.
  const [albums = []] = useRead(
    () => listAlbums(assetType),
    [assetType],
    (error) => tellFailure(words().Prompt.ADD_FAILED, error),
  )
  // Undefined while only the list is shown.
  const [open, setOpen] = useState<Album>()
  // Shared by all albums, so a choice survives going back and opening another one.
  const [selected, setSelected] = useState<readonly AlbumItem[]>([])
  const dialog = useRef<InputDialogHandle>(null)
  /** What comes from outside is taken in only when the user adds it; then its path stands here. */
  const outside = useRef(new Map<string, File | string>())

  // The question is drawn only when dialogConfirm is given; without it the ref is empty and this
  // does nothing.
  useEffect(() => {
    if (props.showDialog) dialog.current?.setDialogVisible(true)
  }, [props.showDialog])
  useEffect(
    () => () => {
      // An object URL keeps its file in memory until it is revoked. Thumbnails may use these
      // addresses as long as the picker is mounted, so they are released only when it goes.
      for (const address of outside.current.keys()) URL.revokeObjectURL(address)
    },
    [],
  )

  async function chooseFromDevice() {
    const kinds = accepted[assetType]
    const picked = await pickFiles({ accept: kinds.map((kind) => `${kind}/*`).join(), several: maxSize > 1 })
    // Some systems let the user choose other files nevertheless.
    const files = picked.filter(({ type }) => kinds.some((kind) => type.startsWith(kind)))
    // A choice that was called off, or that held only other kinds of files, leaves the selection
    // and the open page as they were.
    if (files.length === 0) return
    const items = files.map((file) => {
      const uri = URL.createObjectURL(file)
      // Remembers the file under its address, by which pathOf finds it again when the item is
      // added.
      outside.current.set(uri, file)
      return { filename: file.name, uri, type: file.type }
    })
    // With a limit of 9 and 7 chosen, 2 places are free: of 5 picked files the first 2 are
    // selected, and the alert tells of the limit. With a limit of 1 the new file replaces the old
    // choice instead.
    const free = maxSize === 1 ? 1 : maxSize - selected.length
    setSelected([...(maxSize === 1 ? [] : selected), ...items.slice(0, free)])
    // Shows every picked file as an album of its own, also those beyond the limit, so that the
    // user can still swap them.
    setOpen({ name: words().Map_Tools.FROM_ALBUM, value: items })
    if (items.length > free) alert.show(maxSizeChooseAlert(maxSize))
  }
  async function pathOf({ uri }: AlbumItem): Promise<string> {
    const file = outside.current.get(uri)
    // An item from an album isn't in the map and keeps its own address. One that was taken in
    // before has its path there already. Only a File still has to be taken in.
    if (!(file instanceof File)) return file ?? uri
    // Cameras count their photos: on the next device another one has this name.
    const named = new File([file], uniqueName(file.name))
    // The folder is passed without its closing slash: "a/b/" becomes "a/b". One file goes in, so
    // the first path is the one for it.
    const [path] = await takeIn([named], mediaFolder().replace(/\/$/, ''))
    // Replacing the file by its path keeps a second attempt from taking it in again.
    outside.current.set(uri, path)
    return path
  }
  async function add(page: ContainerHandle | null) {
    // Loading is ended here only on failure. The selection is kept then, so the user can simply
    // try again.
    page?.setLoading(true)
    try {
      const items: AlbumItem[] = []
      // One at a time: if the third item fails, the first two already have their paths in the map,
      // and the callback hasn't been called.
      for (const item of selected) items.push({ ...item, uri: await pathOf(item) })
      callback(items)
    } catch (error) {
      page?.setLoading(false)
      tellFailure(words().Prompt.ADD_FAILED, error)
    }
  }
  const cancel = () => callback([])
  // Compares addresses and not objects, so an item counts even if the album holds another object
  // for the same file.
  const countIn = (album: Album) =>
    selected.filter(({ uri }) => album.value.some((item) => item.uri === uri)).length

  const { Analyst_Labels, Map_Tools, Map_Main_Menu, Map_Settings } = words()
  // While an album is open, the list below is inert: it takes neither focus nor taps, but keeps
  // its state for the way back.
  return (
    <View style={styles.pages}>
      <View inert={open !== undefined} style={styles.page}>
        <Container
          showFullInMap
          headerProps={{
            withoutBack: true,
            headerRight: <TextBtn btnText={Analyst_Labels.CANCEL} btnClick={cancel} />,
          }}
        >
          <ScrollView>
            {albums.map((album) => (
              <AlbumRow
                key={album.name}
                album={album}
                chosen={countIn(album)}
                onPress={() => setOpen(album)}
              />
            ))}
            <AlbumRow
              album={{ name: Map_Tools.FROM_ALBUM, value: [] }}
              isOutside
              chosen={selected.filter(({ uri }) => outside.current.has(uri)).length}
              onPress={chooseFromDevice}
            />
          </ScrollView>
          {props.dialogConfirm && (
            <InputDialog
              ref={dialog}
              title={Map_Main_Menu.TOUR_NAME}
              confirmBtnTitle={Map_Settings.CONFIRM}
              cancelBtnTitle={Map_Settings.CANCEL}
              confirmAction={(name) =>
                props.dialogConfirm?.(name, () => dialog.current?.setDialogVisible(false))
              }
              cancelAction={props.dialogCancel ?? cancel}
            />
          )}
        </Container>
      </View>
      {open && (
        <View style={[styles.page, !wantsCalm() && styles.slidesIn]}>
          <AlbumView
            album={open}
            selectedItems={selected}
            onSelect={setSelected}
            maxSize={maxSize}
            maxSizeChooseAlert={maxSizeChooseAlert}
            column={column}
            onBack={() => setOpen(undefined)}
            onCancel={cancel}
            onAdd={add}
          />
        </View>
      )}
    </View>
  )
}

/**
 * Holds for every picker that opens later, until it is set again; what a caller hands to `getAlbum` goes before it.
 */
AlbumListView.defaults = {} as Partial<Omit<AlbumOptions, 'callback'>>

interface AlbumRowProps {
  album: Album
  /** Leads to the files of the device in place of an album. */
  isOutside?: boolean
  /**
   * At 0 no badge is drawn.
   */
  chosen: number
  onPress: () => void
}

function AlbumRow({ album, isOutside, chosen, onPress }: AlbumRowProps) {
  const [first] = album.value
  return (
    <ListRow onPress={onPress}>
      {first ? (
        <Thumbnail item={first} edge={44} />
      ) : (
        <View style={styles.empty}>
          <Image source={picture('image-multiple-outline grey')} style={styles.icon} />
        </View>
      )}
      <Text numberOfLines={1} style={[styles.name, { fontSize: size.fontSize.fontSizeLg }]}>
        {isOutside ? album.name : `${album.name} (${album.value.length})`}
      </Text>
      {chosen > 0 && <Text style={styles.badge}>{chosen}</Text>}
      <Image source={getPublicAssets().common.icon_move} style={styles.icon} />
    </ListRow>
  )
}

/**
 * Both pages fill the same place, and the one drawn later covers the other. The clipping around
 * them hides the part of the open album that is still outside while it slides in from the right.
 */
const styles = StyleSheet.create({
  pages: { flex: 1, overflow: 'hidden' },
  page: { position: 'absolute', inset: 0 },
  slidesIn: {
    animationKeyframes: { '0%': { transform: 'translateX(100%)' }, '100%': { transform: 'translateX(0)' } },
    animationDuration: '240ms',
    animationTimingFunction: 'cubic-bezier(0.2, 0, 0, 1)',
  },
  empty: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: isDark ? look.held : color.gray5,
  },
  icon: { width: 24, height: 24 },
  name: { flex: 1, color: look.ink, textAlign: 'left' },
  badge: {
    minWidth: 24,
    paddingHorizontal: 6,
    borderRadius: 12,
    lineHeight: letters(24),
    fontSize: letters(14),
    fontWeight: '600',
    textAlign: 'center',
    color: color.white,
    backgroundColor: color.red1,
  },
})
