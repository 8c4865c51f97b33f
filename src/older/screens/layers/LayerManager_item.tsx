import { type Ref, useImperativeHandle, useRef } from 'react'
import { type NativeScrollEvent, ScrollView, StyleSheet, View, type ViewStyle } from 'react-native'
import { DatasetType, type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { LayerManagerItem, type LayerManagerItemProps, MTBtn } from '@/components'
import { isVectorDataset } from '@/components/checkType'
import { wantsCalm } from '@/components/glide'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { words } from '@/language'
import { openTheme, runCommand } from '@/screens/layers/manager/layerCommands'
import { commandImages, isGroup, isThematic } from '@/screens/layers/manager/layerMenus'

interface Props extends LayerManagerItemProps {
  ref?: Ref<{
    /** Covers the buttons again. */
    close(): void
  }>
  layer: LayerRecord
  /** A swipe uncovers what can be done with the layer. */
  swipeEnabled?: boolean
  onOpen?(layer: LayerRecord): void
  /** Something was done: the layers have to be read anew. */
  getLayers?(): unknown
}

/** A layer in lists of others' own. */
export function LayerManager_item({ ref, swipeEnabled, onOpen, getLayers, ...row }: Props) {
  const { layer } = row
  const strip = useRef<ScrollView>(null)
  const isOpen = useRef(false)
  const close = () => strip.current?.scrollTo({ x: 0, animated: !wantsCalm() })
  useImperativeHandle(ref, () => ({ close }))
  if (!swipeEnabled) return <LayerManagerItem {...row} />

  function follow({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) {
    const wasOpen = isOpen.current
    // From right to left it counts below zero.
    isOpen.current = Math.abs(contentOffset.x) > (contentSize.width - layoutMeasurement.width) / 2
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
      <View style={styles.row}>
        <LayerManagerItem {...row} />
      </View>
      <View style={styles.buttons}>
        {optionsOf(layer).map(({ title, image, run }) => (
          <MTBtn
            key={title}
            aria-label={`${title} ${row.title ?? layer.caption}`}
            image={image}
            onPress={() => {
              close()
              void run(async () => void (await getLayers?.()))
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
  const { Map_Layer, Workspace_Pages } = words()
  const images = commandImages()
  const command = (title: string, name: 'style' | 'rename' | 'remove') => ({
    title,
    image: images[name],
    run: (refresh: Refresh) => runCommand(name, layer, refresh),
  })
  const theme = {
    title: Map_Layer[isThematic(layer) ? 'LAYERS_MODIFY_THEMATIC_MAP' : 'LAYERS_CREATE_THEMATIC_MAP'],
    image: images.createTheme,
    run: () => openTheme(layer),
  }
  const style = command(Map_Layer.LAYERS_LAYER_STYLE, 'style')
  const rename = command(Map_Layer.LAYERS_RENAME, 'rename')
  const last = isGroup(layer)
    ? { title: Workspace_Pages.UNGROUP, image: layerIcon('layerGroup'), run: ungroup }
    : command(Map_Layer.LAYERS_REMOVE, 'remove')
  async function ungroup(refresh: Refresh) {
    await OMap.ungroupLayer(layer.path)
    await refresh()
  }
  if (layer.themeType !== 0 || layer.isHeatmap || layer.type === DatasetType.CAD) return [theme, rename, last]
  const isPlain = layer.type !== DatasetType.TEXT && isVectorDataset(layer.type as number)
  return isPlain ? [theme, style, rename, last] : [rename, last]
}

const snapped = (place: 'start' | 'end') => ({ scrollSnapAlign: place }) as ViewStyle

const styles = StyleSheet.create({
  strip: { flexGrow: 0, scrollSnapType: 'x mandatory' } as ViewStyle,
  content: { width: '100%' },
  row: { width: '100%', flexShrink: 0, ...snapped('start') },
  button: { width: 60, height: '100%', justifyContent: 'center' },
  icon: { width: 26, height: 26 },
  buttons: { flexDirection: 'row', flexShrink: 0, backgroundColor: look.held, ...snapped('end') },
})
