/*
 * Shows one layer as a row, with three optional additions: a radio button before it, a strip of
 * commands uncovered by a sideways swipe, and child rows beneath an opened group. The parent
 * steers it through the ref, while the choice, the child rows and the scroll position are kept in
 * here. `optionsOf` picks the commands by the kind of layer, and `getLayers` reaches them as their
 * refresh, so that the parent reads its list anew after a change.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  type NativeScrollEvent,
  Pressable,
  ScrollView,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { DatasetType, type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { LayerManagerItem, type LayerManagerItemProps, MTBtn } from '@/components'
import { isVectorDataset } from '@/components/checkType'
import { wantsCalm } from '@/components/glide'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { words } from '@/language'
import { openTheme, runCommand } from '@/screens/layers/manager/layerCommands'
import { commandImages, isGroup, isThematic } from '@/screens/layers/manager/layerMenus'
import { succeeds } from '@/utils/whyFailed'

export interface LayerItemHandle {
  /** Covers the buttons again. */
  close(): void
  /** Without a flag it is turned round. */
  setSelected(selected?: boolean, done?: (layer: LayerRecord) => void): void
  /** Of a group that is open. */
  setChildrenList(rows: ReactNode): void
}

interface Props extends Omit<LayerManagerItemProps, 'isOpen' | 'onArrowPress'> {
  ref?: Ref<LayerItemHandle>
  layer: LayerRecord
  /** A swipe uncovers what can be done with the layer. */
  swipeEnabled?: boolean
  onOpen?(layer: LayerRecord): void
  /** Something was done: the layers have to be read anew. */
  getLayers?(): unknown
  /** A radio button stands before the row; `selected` is how it begins. */
  hasSelected?: boolean
  selected?: boolean
  /** A group is opened: answers the rows of what it holds. */
  onArrowPress?(layer: LayerRecord): ReactNode | Promise<ReactNode>
}

/** A layer in lists of others' own. */
export function LayerManager_item({ ref, hasSelected, selected = false, onArrowPress, ...props }: Props) {
  const { layer, swipeEnabled = false, onOpen, getLayers, ...row } = props
  const strip = useRef<SwipeHandle>(null)
  // The prop is read for the first render only; later changes have to come through `setSelected`.
  const [isChosen, setChosen] = useState(selected)
  /** Undefined while the group is closed. */
  const [rows, setRows] = useState<ReactNode>()
  // Without a dependency list the handle is rebuilt after each render, so that `setSelected()`
  // without a flag turns round the present `isChosen` and `done` gets the present layer.
  useImperativeHandle(ref, () => ({
    close: () => strip.current?.close(),
    setSelected(next = !isChosen, done) {
      setChosen(next)
      done?.(layer)
    },
    // Rows that arrive for a closed group are dropped, since undefined has to stay undefined. An
    // open group given nothing gets null, because storing undefined would close it.
    setChildrenList: (next) => setRows((last) => (last === undefined ? undefined : (next ?? null))),
  }))
  // The group counts as open only when `onArrowPress` has answered; no answer becomes null, which
  // is open but empty. Closing drops the rows, so the next opening asks for them again.
  const toggle = async () => setRows(rows === undefined ? ((await onArrowPress?.(layer)) ?? null) : undefined)
  // For a layer that is no group this is false, and spreading false adds no props, so the row gets
  // neither `isOpen` nor `onArrowPress`.
  const group = isGroup(layer) && { isOpen: rows !== undefined, onArrowPress: () => void toggle() }
  const item = <LayerManagerItem {...row} {...group} layer={layer} />
  const { icon_radio_selected, icon_radio_unselected } = getPublicAssets().common
  return (
    <View>
      <View style={styles.line}>
        {hasSelected && (
          <Pressable
            role="radio"
            aria-checked={isChosen}
            aria-label={row.title ?? layer.caption}
            onPress={row.onAllPress}
            style={styles.radio}
          >
            <Image source={isChosen ? icon_radio_selected : icon_radio_unselected} style={styles.icon} />
          </Pressable>
        )}
        {swipeEnabled ? (
          <Swipe ref={strip} layer={layer} title={row.title} onOpen={onOpen} getLayers={getLayers}>
            {item}
          </Swipe>
        ) : (
          <View style={styles.rest}>{item}</View>
        )}
      </View>
      {rows}
    </View>
  )
}

type SwipeHandle = Pick<LayerItemHandle, 'close'>
interface SwipeProps extends Pick<Props, 'layer' | 'title' | 'onOpen' | 'getLayers'> {
  ref: Ref<SwipeHandle>
  children: ReactNode
}

function Swipe({ ref, layer, title = layer.caption, onOpen, getLayers, children }: SwipeProps) {
  const strip = useRef<ScrollView>(null)
  // A ref and not state: nothing that is drawn depends on it, and scroll events would otherwise
  // cause renders.
  const isOpen = useRef(false)
  const close = () => strip.current?.scrollTo({ x: 0, animated: !wantsCalm() })
  useImperativeHandle(ref, () => ({ close }))

  // The strip counts as open once more than half of the hidden width is scrolled. With content 480
  // wide in a view of 300, 180 are hidden, so an offset of 91 is open and one of 90 isn't.
  function follow({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) {
    const wasOpen = isOpen.current
    // From right to left it counts below zero.
    isOpen.current = Math.abs(contentOffset.x) > (contentSize.width - layoutMeasurement.width) / 2
    // Only the step from closed to open is told. Without `wasOpen` the parent would be called
    // again for each scroll event while the strip stays open.
    if (isOpen.current && !wasOpen) onOpen?.(layer)
  }
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={50}
      onScroll={({ nativeEvent }) => follow(nativeEvent)}
      style={styles.strip}
      contentContainerStyle={styles.content}
    >
      <View style={styles.row}>{children}</View>
      <View style={styles.buttons}>
        {optionsOf(layer).map((option) => (
          <MTBtn
            key={option.title}
            aria-label={`${option.title} ${title}`}
            image={option.image}
            onPress={() => {
              // The strip starts back before the command runs and isn't waited for. The wrapper
              // turns whatever `getLayers` answers into a promise of nothing, and also works when
              // that prop is missing.
              close()
              void option.run(async () => void (await getLayers?.()))
            }}
            style={styles.button}
            imageStyle={styles.icon}
          />
        ))}
      </View>
    </ScrollView>
  )
}

type Refresh = () => Promise<void>

function optionsOf(layer: LayerRecord) {
  const { Map_Layer, Workspace_Pages, Prompt } = words()
  const images = commandImages()
  const command = (title: string, name: 'style' | 'rename' | 'remove') => ({
    title,
    image: images[name],
    run: (refresh: Refresh) => runCommand(name, layer, refresh),
  })
  const theme = {
    title: Map_Layer[isThematic(layer) ? 'LAYERS_MODIFY_THEMATIC_MAP' : 'LAYERS_CREATE_THEMATIC_MAP'],
    image: images.createTheme,
    // Takes no notice of the `refresh` that the strip passes to each option.
    run: () => openTheme(layer),
  }
  const style = command(Map_Layer.LAYERS_LAYER_STYLE, 'style')
  const rename = command(Map_Layer.LAYERS_RENAME, 'rename')
  const last = isGroup(layer)
    ? { title: Workspace_Pages.UNGROUP, image: layerIcon('layerGroup'), run: ungroup }
    : command(Map_Layer.LAYERS_REMOVE, 'remove')
  async function ungroup(refresh: Refresh) {
    // The layers are read anew only if ungrouping succeeded; otherwise the list stays as it was.
    if (await succeeds(OMap.ungroupLayer(layer.path), Prompt.SETTING_FAILED)) await refresh()
  }
  // Thematic layers, heatmaps and CAD layers are sorted out first and get no style command,
  // whatever `isVectorDataset` would say. Of the rest, vector layers other than text get all four
  // commands, the others just rename and the last one.
  if (layer.themeType !== 0 || layer.isHeatmap || layer.type === DatasetType.CAD) return [theme, rename, last]
  const isPlain = layer.type !== DatasetType.TEXT && isVectorDataset(layer.type as number)
  return isPlain ? [theme, style, rename, last] : [rename, last]
}

/**
 * Scroll snapping is CSS that the type `ViewStyle` doesn't know, hence the cast. The row snaps at
 * its start and the buttons at their end, so the strip comes to rest either covered or fully
 * uncovered.
 */
const snapped = (place: 'start' | 'end') => ({ scrollSnapAlign: place }) as ViewStyle

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'stretch' },
  radio: { width: 48, alignItems: 'center', justifyContent: 'center' },
  rest: { flex: 1 },
  strip: { flex: 1, scrollSnapType: 'x mandatory' } as ViewStyle,
  content: { width: '100%' },
  row: { width: '100%', flexShrink: 0, ...snapped('start') },
  button: { width: 60, height: '100%', justifyContent: 'center' },
  icon: { width: 26, height: 26 },
  buttons: { flexDirection: 'row', flexShrink: 0, backgroundColor: look.held, ...snapped('end') },
})
