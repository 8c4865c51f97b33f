/*
 * Chooses what stands beside the map: nothing when hidden, else the given buttons, else the
 * collecting toolbar if the type is a known collecting number above 0, else an empty view. Given
 * buttons win over any type.
 */
import type { ComponentProps } from 'react'
import { View } from 'react-native'
import { CollectionKind, CollectionToolbar, type ToolbarButton, ToolbarButtonList } from './CollectionToolbar'

interface Props extends Omit<ComponentProps<typeof CollectionToolbar>, 'type'> {
  type?: number | string
  hide?: boolean
  data?: readonly ToolbarButton[]
}

/** Buttons beside the map: those that are given, or the ones for collecting. */
export function LeftToolbar({ type = 'COLLECTION_LEFT', hide = false, data = [], ...objects }: Props) {
  if (hide) return null
  if (data.length > 0) return <ToolbarButtonList data={data} />
  // A string, as in the default, and the point kind 0 both fail this test and end at the empty
  // view.
  const isCollecting =
    typeof type === 'number' && type > 0 && Object.values<number>(CollectionKind).includes(type)
  return isCollecting ? <CollectionToolbar type={type} {...objects} /> : <View />
}
