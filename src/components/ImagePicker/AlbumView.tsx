/*
 * Shows one album as a scrolling grid of square thumbnails, with marks on the chosen ones and a
 * button that hands them over. It keeps no selection of its own: a tap computes a new list from
 * `selectedItems` and passes it to the owner, and the marks and the count change once the owner
 * draws again with that list. The column count comes from the size of the window and decides both
 * how the items are cut into rows and how high a row is.
 */
import { useRef } from 'react'
import { Image, Pressable, StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { words } from '@/language'
import { alert } from '@/platform/alert'
import { color } from '@/styles'
import { Button } from '../Button/Button'
import { TextBtn } from '../Button/TextBtn'
import { Container, type ContainerHandle } from '../Container/Container'
import { RowList } from '../List/RowList'
import { look } from '../look'
import { rowsOf } from '../rowsOf'
import { useDevice } from '../useDevice'
import type { Album, AlbumItem } from './albums'
import { columnsIn, withTapped } from './selection'
import { Thumbnail } from './Thumbnail'

export interface AlbumViewProps {
  album: Album
  /** Chosen in all albums. */
  selectedItems: readonly AlbumItem[]
  /**
   * Receives the whole new selection, chosen items of other albums included, not just the tapped
   * one.
   */
  onSelect: (items: readonly AlbumItem[]) => void
  /**
   * Counts across albums, as `selectedItems` does.
   */
  maxSize: number
  maxSizeChooseAlert: (maxSize: number) => string
  /** In an upright window. */
  column: number
  onBack: () => void
  onCancel: () => void
  /** Receives the page, to say on it that the files are being taken in. */
  onAdd: (page: ContainerHandle | null) => void
}

/** The photos and videos of one album. */
export function AlbumView(props: AlbumViewProps) {
  const { album, selectedItems, maxSize } = props
  const device = useDevice()
  const columns = columnsIn(device, props.column)
  // Cells are square, so this is the row height too: a window 390 wide with 4 columns gives 97.5.
  // The thumbnail is 2 smaller, 95.5, because a cell has a margin of 1 on both sides.
  const edge = device.width / columns
  const { ADD, CANCEL } = words().Analyst_Labels
  const page = useRef<ContainerHandle>(null)

  function tap(item: AlbumItem) {
    // Undefined means the limit refuses the item. With a limit of 1 the new item replaces the
    // chosen one instead, so no alert comes.
    const next = withTapped(selectedItems, item, maxSize)
    if (next) props.onSelect(next)
    else alert.show(props.maxSizeChooseAlert(maxSize))
  }
  return (
    <Container
      ref={page}
      showFullInMap
      headerProps={{
        title: album.name,
        backAction: () => props.onBack(),
        headerRight: <TextBtn btnText={CANCEL} btnClick={props.onCancel} />,
      }}
    >
      <RowList
        data={rowsOf(album.value, columns)}
        rowHeight={edge}
        aria-label={album.name}
        renderRow={(items) => (
          <View style={styles.row}>
            {items.map((item) => {
              // Compared by path, as `withTapped` does, so an item still counts as chosen when the
              // album was listed anew and holds other objects.
              const isChosen = selectedItems.some(({ uri }) => uri === item.uri)
              return (
                <Pressable
                  key={item.uri}
                  role="checkbox"
                  aria-checked={isChosen}
                  aria-label={item.filename}
                  onPress={() => tap(item)}
                  style={styles.cell}
                >
                  <Thumbnail item={item} edge={edge - 2} withDuration />
                  {(isChosen || selectedItems.length < maxSize) && (
                    <View style={[styles.mark, isChosen && styles.chosen]}>
                      {isChosen && <Image source={picture('check white')} style={styles.check} />}
                    </View>
                  )}
                </Pressable>
              )
            })}
          </View>
        )}
      />
      <View style={styles.foot}>
        <Button
          title={`${ADD} (${selectedItems.length}/${maxSize})`}
          isReady={selectedItems.length > 0}
          onPress={() => selectedItems.length > 0 && props.onAdd(page.current)}
        />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  cell: { margin: 1 },
  mark: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(24, 24, 24, 0.3)',
  },
  chosen: { backgroundColor: color.red1 },
  check: { width: 16, height: 16 },
  foot: { padding: 10, alignItems: 'center', borderTopWidth: 1, borderTopColor: look.line },
})
