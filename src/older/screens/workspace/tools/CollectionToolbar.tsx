/*
 * Shows the buttons for collecting objects into the edited layer. The current kind lives here,
 * while `collectionMembers` makes both the buttons for it and the functions offered through the
 * ref, so the two work on the same state.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import { DatasetType, type MapControl, type Map as OpenMap } from '@/bridge/EngineBridge'
import { oneAtATime } from '@/platform/oneAtATime'
import { CollectionKind } from './CollectionKind'
import { type CollectionHandle, collectionMembers } from './collectionMembers'
import type { EditedLayer, SelectedObject } from './PopList'
import { ToolbarButtonList } from './ToolbarButtonList'

export const { POINT, LINE, REGION, CAD, TEXT } = DatasetType

export interface CollectionToolbarProps {
  /** One of `CollectionKind`. */
  type?: number
  mapControl: MapControl
  map?: OpenMap
  editLayer: EditedLayer
  selection?: SelectedObject
  setSelection?(selection: SelectedObject): void
  setLoading?(isLoading: boolean): void
  style?: StyleProp<ViewStyle>
  separator?: number
  direction?: 'column' | 'row'
}

/** Collects objects into the layer that is edited. */
export function CollectionToolbar({
  ref,
  ...props
}: CollectionToolbarProps & { ref?: Ref<CollectionHandle> }) {
  const { type = CollectionKind.POINT, style, separator, direction } = props
  // Starts from `type` and then changes through `setKind` alone. A new `type` in a later render
  // has no effect.
  const [kind, setKind] = useState(type)
  // A ref, so that changing it draws nothing anew and running functions read the latest value.
  const isLocating = useRef(false)
  const [once] = useState(oneAtATime)
  const members = collectionMembers({ props, kind, setKind, isLocating, once })
  // Renewed with each render, as the members hold the props and the kind of the render that made
  // them.
  useImperativeHandle(ref, () => members)
  return <ToolbarButtonList data={members.getData(kind)} {...{ style, separator, direction }} />
}
