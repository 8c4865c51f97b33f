/*
 * Shows a pressable tile whose picture is covered by a progress layer. The owner drives that layer
 * through the handle rather than by props: percent and opacity sit together in one state, and each
 * call changes one or both. Width and height follow from the width of the device.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import {
  Image,
  type ImageResizeMode,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { getThemeAssets } from '@/assets'
import { look } from '@/components/look'
import { useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { color, size } from '@/styles'

export interface ThumbnailsHandle {
  /** `percent` from 0 to 100. */
  updateprogress(percent?: number): void
  /** Shows an empty bar again. */
  downloaded(done: boolean): void
  hideProgress(): void
}

export interface ThumbnailsProps {
  ref?: Ref<ThumbnailsHandle>
  /** A text is the address of the picture. */
  src?: string | ImageSourcePropType
  title?: string
  btnClick?: () => void
  resizeMode?: ImageResizeMode
  imageStyle?: StyleProp<ImageStyle>
  /** Of the progress bar. */
  opacity?: number
  backgroundcolor?: string
}

const USUAL_OPACITY = 0.6

/** A picture with its title, two side by side. Over the picture lies how much of it has arrived. */
export function Thumbnails({
  ref,
  src,
  title = words().Workspace_Tools.DEFAULT_TITLE,
  btnClick,
  ...props
}: ThumbnailsProps) {
  // Two tiles fit in a row with 10 to spare for each. On a device 400 wide the tile is 190, the
  // content within its padding 170, and the picture 102 high.
  const tile = useDevice().width / 2 - 10
  const width = tile - 20
  // `props.opacity` is read at the first render alone; an opacity of 0 counts as none given and
  // becomes 0.6.
  const [bar, setBar] = useState({ percent: 0, opacity: props.opacity || USUAL_OPACITY })
  useImperativeHandle(
    ref,
    () => ({
      // Without a percent the bar stays as it is. The opacity is kept too, so a bar that was
      // hidden stays hidden while its percent goes on changing.
      updateprogress: (percent) => percent !== undefined && setBar((last) => ({ ...last, percent })),
      // Brings a hidden bar back as well, since the opacity is set anew; `false` changes nothing.
      downloaded: (done) => done && setBar({ percent: 0, opacity: USUAL_OPACITY }),
      hideProgress: () => setBar((last) => ({ ...last, opacity: 0 })),
    }),
    [],
  )
  // Without a `src` the theme's map icon stands in.
  const picture = typeof src === 'string' ? { uri: src } : (src ?? getThemeAssets().nav.icon_map_edit)
  return (
    <Pressable
      role="button"
      aria-label={title}
      onPress={() => btnClick?.()}
      style={({ pressed }) => [styles.tile, { width: tile }, pressed && styles.held]}
    >
      <View style={{ width, height: width * 0.6 }}>
        <Image source={picture} resizeMode={props.resizeMode} style={[styles.picture, props.imageStyle]} />
        <View style={[styles.progress, { opacity: bar.opacity, backgroundColor: props.backgroundcolor }]}>
          <View style={[styles.arrived, { width: `${bar.percent}%` }]} />
        </View>
      </View>
      <Text numberOfLines={1} style={[styles.title, { width, fontSize: size.fontSize.fontSizeSm }]}>
        {title}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  tile: { padding: 10, gap: 6, alignItems: 'center' },
  held: { opacity: 0.8 },
  picture: { width: '100%', height: '100%', borderRadius: 8 },
  progress: { position: 'absolute', inset: 0, borderRadius: 8, overflow: 'hidden' },
  arrived: { height: '100%', backgroundColor: color.accent },
  title: { color: look.ink, textAlign: 'center' },
})
