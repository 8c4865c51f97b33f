/*
 * Draws one entry of a tree and, while it is open, its children beneath it, indented. Whether it
 * is open is the item's own state, changed by the arrow or through the handle. Children come from
 * `renderChild` or, where that gives null or undefined, from this same component, so the tree
 * unfolds by recursion. Closed children aren't mounted, which means that closing a row also
 * forgets which rows below it were open.
 */
import { type ReactNode, type Ref, useImperativeHandle, useState } from 'react'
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
import { getThemeAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { DatasetType } from '@/bridge/EngineBridge'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { wantsCalm } from '../glide'
import { layerIcon } from '../layerIcon'
import { look } from '../look'
import { childrenOf, type TreeEntry, titleOf } from './treeEntry'

export interface TreeRow<Entry> {
  data: Entry
  /** Among its siblings. */
  index: number
}

export interface TreeListItemHandle {
  /** Toggles without a flag. */
  showChild(visible?: boolean): void
}

export interface TreeListItemProps<Entry extends TreeEntry> {
  ref?: Ref<TreeListItemHandle>
  data: Entry
  index?: number
  parent?: Entry
  /**
   * Only the first render reads this; later changes have no effect.
   */
  defaultShowChildren?: boolean
  /** A line under the children. */
  separator?: boolean
  /** Called for every row below this one, too. */
  onPress?: (row: TreeRow<Entry>) => void
  /** Draws a child; without it children look like this row. */
  renderChild?: (row: TreeRow<Entry> & { parent: Entry }) => ReactNode
  /** At the right end. */
  rightView?: (row: TreeRow<Entry>) => ReactNode
  textColor?: string
  fontSize?: number
  /**
   * Handed on to children that this component draws itself, as are `iconStyle`, `textColor` and
   * `fontSize`.
   */
  style?: StyleProp<ViewStyle>
  iconStyle?: StyleProp<ImageStyle>
  /**
   * Comes after the indent, so a `marginLeft` in it replaces that.
   */
  childrenStyle?: StyleProp<ViewStyle>
  separatorStyle?: StyleProp<ViewStyle>
  /** In place of the row's own content. */
  children?: ReactNode
}

/**
 * Kinds of entry that get a picture before their title; for other types the picture is left out.
 */
const geometries: Record<string, number> = {
  Region: DatasetType.REGION,
  Line: DatasetType.LINE,
  Point: DatasetType.POINT,
}

/** An entry of a tree, with those below it. */
export function TreeListItem<Entry extends TreeEntry>(props: TreeListItemProps<Entry>) {
  const { data, index = 0, defaultShowChildren = false, separator = false, onPress, style, iconStyle } = props
  const [isOpen, setOpen] = useState(defaultShowChildren)
  // Made anew on each render, so a call without a flag toggles the state last drawn. Two such
  // calls before the next render both set the same value.
  useImperativeHandle(props.ref, () => ({ showChild: (visible = !isOpen) => setOpen(visible) }))

  // The first that isn't empty of `title` and `name`, or else the code and name from `$` joined by
  // a space.
  const title = titleOf(data)
  // Later compared with undefined rather than tested for truth, so a dataset type of 0 would still
  // get its picture.
  const geometry = geometries[data.$?.type ?? '']
  const fontSize = props.fontSize ?? size.fontSize.fontSizeMd
  // `childGroups` comes before `feature`, and even an empty `childGroups` hides `feature`. The
  // arrow shows only for a `childGroups` with entries; a row that has just `feature` gets the dot
  // and opens through `showChild` or `defaultShowChildren`.
  const children = childrenOf(data) as readonly Entry[]
  // Scales with the screen but never falls below 26.
  const edge = Math.max(26, scaleSize(40))
  const textStyle: TextStyle = { fontSize, color: props.textColor ?? look.ink }

  // Given `children` replace the whole row, arrow and press handling included, but not the entries
  // below it. Such a row opens through the handle or by default.
  return (
    <View>
      {props.children ?? (
        <View style={[styles.row, { minHeight: Math.max(46, scaleSize(40)) }, style]}>
          {data.childGroups?.length ? (
            <Expander title={title} isOpen={isOpen} onPress={() => setOpen(!isOpen)} />
          ) : (
            <View style={styles.before}>
              <Image source={picture('circle-small grey')} style={styles.dot} />
            </View>
          )}
          <Pressable
            role="button"
            onPress={() => onPress?.({ data, index })}
            style={({ pressed }) => [styles.body, pressed && styles.held]}
          >
            {geometry !== undefined && (
              <Image source={layerIcon(geometry)} style={[{ width: edge, height: edge }, iconStyle]} />
            )}
            <Text numberOfLines={2} style={[styles.title, textStyle]}>
              {title}
            </Text>
          </Pressable>
          {props.rightView?.({ data, index })}
        </View>
      )}
      {isOpen && (
        <View style={[{ marginLeft: scaleSize(30) }, props.childrenStyle]}>
          {children.map((child, place) => (
            <View key={place}>
              {props.renderChild?.({ data: child, index: place, parent: data }) ?? (
                <TreeListItem
                  data={child}
                  index={place}
                  parent={data}
                  onPress={onPress}
                  textColor={props.textColor}
                  fontSize={props.fontSize}
                  style={style}
                  iconStyle={iconStyle}
                />
              )}
            </View>
          ))}
          {separator && <View style={[styles.line, props.separatorStyle]} />}
        </View>
      )}
    </View>
  )
}

/** The arrow points down while the children show, and right while they don't. */
function Expander({ title, isOpen, onPress }: { title: string; isOpen: boolean; onPress: () => void }) {
  // The picture itself points down, so the closed state turns it by -90 degrees. The turn takes no
  // time when `wantsCalm` says so.
  return (
    <Pressable
      role="button"
      aria-label={`${title} …`}
      aria-expanded={isOpen}
      onPress={onPress}
      style={styles.before}
    >
      <Image
        source={getThemeAssets().publicAssets.list_section_spread}
        style={[
          styles.arrow,
          {
            transitionProperty: 'transform',
            transitionDuration: wantsCalm() ? '0ms' : '200ms',
            transitionTimingFunction: 'ease-out',
            transform: [{ rotate: isOpen ? '0deg' : '-90deg' }],
          },
        ]}
      />
    </Pressable>
  )
}

/**
 * Arrow and dot share a box 44 wide, which keeps the titles of siblings in line whether or not
 * they open.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  before: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  arrow: { width: 24, height: 24 },
  dot: { width: 24, height: 24 },
  body: { flex: 1, minHeight: 44, gap: 10, flexDirection: 'row', alignItems: 'center' },
  held: { opacity: 0.6 },
  title: { flexShrink: 1, textAlign: 'left' },
  line: { height: 1, backgroundColor: look.line },
})
