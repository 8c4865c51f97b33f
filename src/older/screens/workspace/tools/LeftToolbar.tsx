import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { View } from 'react-native'
import { CollectionKind } from './CollectionKind'
import { CollectionToolbar, type CollectionToolbarProps } from './CollectionToolbar'
import type { CollectionHandle } from './collectionMembers'
import { type ToolbarButton, ToolbarButtonList } from './ToolbarButtonList'

export const COLLECTION_LEFT = 'COLLECTION_LEFT'
export const COLLECTION_RIGHT = 'COLLECTION_RIGHT'
export const NETWORK = 'NETWORK'
export const EDIT = 'EDIT'

interface Props extends Omit<CollectionToolbarProps, 'type'> {
  ref?: Ref<{ collectionBar: CollectionHandle | null }>
  /** A kind of collection, or the name of a mode. It stays as it was at first. */
  type?: number | string
  hide?: boolean
  data?: readonly ToolbarButton[]
}

/** Buttons beside the map: those that are given, or the ones for collecting. */
export function LeftToolbar({ ref, type = COLLECTION_LEFT, hide = false, data = [], ...objects }: Props) {
  const [kind] = useState(type)
  const bar = useRef<CollectionHandle>(null)
  useImperativeHandle(ref, () => ({
    get collectionBar() {
      return bar.current
    },
  }))
  if (hide) return null
  const { style, separator } = objects
  if (data.length > 0) return <ToolbarButtonList data={data} style={style} separator={separator} />
  const isCollecting =
    typeof kind === 'number' && kind > 0 && Object.values<number>(CollectionKind).includes(kind)
  return isCollecting ? <CollectionToolbar ref={bar} type={kind} {...objects} /> : <View />
}
