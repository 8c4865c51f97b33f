/*
 * Measures its own box and, when hidden, pulls it over the edge with a negative margin of that
 * size, so the children stay mounted.
 */
import { type ReactNode, useState } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { glide } from '../glide'

export interface EdgeDrawerProps {
  edge: 'top' | 'bottom' | 'right'
  visible: boolean
  immediate: boolean
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

const margins = { top: 'marginTop', bottom: 'marginBottom', right: 'marginRight' } as const

/** Slides its children out over an edge of the page, and leaves their place to the rest. */
export function EdgeDrawer({ edge, visible, immediate, style, children }: EdgeDrawerProps) {
  // Before the first layout the depth is 0, so a drawer that begins hidden has nothing to slide by
  // until it is measured.
  const [extent, setExtent] = useState({ width: 0, height: 0 })
  const depth = edge === 'right' ? extent.width : extent.height
  return (
    <View
      inert={!visible}
      onLayout={({ nativeEvent }) => setExtent(nativeEvent.layout)}
      style={[!immediate && glide('margin'), style, { [margins[edge]]: visible ? 0 : -depth }]}
    >
      {children}
    </View>
  )
}
