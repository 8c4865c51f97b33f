/*
 * Shows a tree whose first level is a growing list and whose deeper levels are drawn by the items
 * themselves. `draw` hands itself to each `TreeListItem` as `renderChild`, so the same colours,
 * sizes and handlers reach every depth without the list knowing which rows are open.
 */
import type { ReactNode } from 'react'
import type { ImageStyle, StyleProp, ViewStyle } from 'react-native'
import { scaleSize } from '@/utils/screen'
import { GrowingList } from './GrowingList'
import { TreeListItem, type TreeRow } from './TreeListItem'
import type { TreeEntry } from './treeEntry'

export interface TreeListProps<Entry extends TreeEntry> {
  data?: readonly Entry[]
  /** Called for rows at every depth. */
  onPress?: (row: TreeRow<Entry>) => void
  /** Draws the rows of the first level and whatever stands below them. */
  renderItem?: (row: TreeRow<Entry> & { parent?: Entry }) => ReactNode
  itemRightView?: (row: TreeRow<Entry>) => ReactNode
  itemTextColor?: string
  itemTextSize?: number
  separator?: boolean
  style?: StyleProp<ViewStyle>
  itemStyle?: StyleProp<ViewStyle>
  separatorStyle?: StyleProp<ViewStyle>
  iconStyle?: StyleProp<ImageStyle>
}

/** Entries that open to show those below them. */
export function TreeList<Entry extends TreeEntry>({ data = [], ...props }: TreeListProps<Entry>) {
  // `parent` is missing on the first level, so `iconStyle` applies only to rows below it.
  const draw = (row: TreeRow<Entry> & { parent?: Entry }): ReactNode => (
    <TreeListItem
      {...row}
      onPress={props.onPress}
      renderChild={draw}
      rightView={props.itemRightView}
      textColor={props.itemTextColor}
      fontSize={props.itemTextSize}
      separator={props.separator}
      separatorStyle={props.separatorStyle}
      iconStyle={row.parent && props.iconStyle}
      style={[{ minHeight: Math.max(46, scaleSize(60)) }, props.itemStyle]}
    />
  )
  // A `renderItem` takes the place of `draw` altogether: what it returns must also see to the
  // children.
  return (
    <GrowingList
      count={data.length}
      renderRow={(index) => (props.renderItem ?? draw)({ data: data[index], index })}
      style={props.style}
    />
  )
}
