/*
 * Draws one layer as a pressable row of icon and name. A press hands back the same object that
 * came in, in the owner's own type, so further fields are still there.
 */
import {
  Image,
  type ImageStyle,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { DatasetType } from '@/bridge/EngineBridge'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface LayerChoice {
  /**
   * Not read here; it only travels along to `onPress`.
   */
  id?: string | number
  /** Of the dataset. */
  type: number
  name: string
}

export interface LayerItemProps<Layer extends LayerChoice> {
  data: Layer
  onPress?: (layer: Layer) => void
  style?: StyleProp<ViewStyle>
  /**
   * Applied after the computed edge, so a width or height in it wins.
   */
  imageStyle?: StyleProp<ImageStyle>
  titleStyle?: StyleProp<TextStyle>
}

/** A layer to choose. */
export function LayerItem<Layer extends LayerChoice>({ data, onPress, ...props }: LayerItemProps<Layer>) {
  // Points get a smaller picture than other types: where the scaled size is 20 or less, 20 against
  // 32. Each is centred in a place of 40 by 40, so the names line up whatever the type. From a
  // scaled size above 25 the larger picture outgrows that place.
  const edge = Math.max(20, scaleSize(20)) * (data.type === DatasetType.POINT ? 1 : 1.6)
  return (
    <Pressable
      role="button"
      onPress={() => onPress?.(data)}
      style={({ pressed }) => [
        styles.row,
        { minHeight: Math.max(46, scaleSize(80)) },
        props.style,
        pressed && styles.held,
      ]}
    >
      <View style={styles.place}>
        <Image source={layerIcon(data.type)} style={[{ width: edge, height: edge }, props.imageStyle]} />
      </View>
      <Text style={[styles.name, { fontSize: size.fontSize.fontSizeLg }, props.titleStyle]}>{data.name}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, gap: 12, flexDirection: 'row', alignItems: 'center' },
  held: { backgroundColor: look.held },
  place: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  name: { flexShrink: 1, color: look.ink, textAlign: 'left' },
})
