/*
 * Draws a scrolling set of picture buttons, either as a narrow column or in rows of five, and
 * marks the one tapped last. The mark is local state: the owner neither sets it nor hears of it,
 * except through the button's own action.
 */
import { useState } from 'react'
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import type { Picture } from '@/assets'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface ToolbarButton {
  /**
   * Must be unique within the list, as it identifies the button to React and decides which one is
   * marked.
   */
  key: string
  /** The key by default. */
  title?: string
  image: Picture
  action(): unknown
}

interface Props {
  data?: readonly ToolbarButton[]
  hide?: boolean
  style?: StyleProp<ViewStyle>
  /** Side by side they take as many rows as they need. */
  direction?: 'column' | 'row'
  /** Between the buttons, in design units. */
  separator?: number
}

/** Buttons above each other, at the side of a map. */
export function ToolbarButtonList({
  data = [],
  hide = false,
  style,
  direction = 'column',
  separator = 20,
}: Props) {
  const [current, setCurrent] = useState<string>()
  // This stands after useState, since hooks must run in each render. The mark therefore outlasts
  // hiding.
  if (hide) return null
  const gap = scaleSize(separator)
  const isRow = direction === 'row'
  return (
    <ScrollView
      style={[isRow ? styles.wide : styles.narrow, style]}
      contentContainerStyle={[{ paddingVertical: gap, rowGap: gap }, isRow && styles.row]}
    >
      {data.map(({ key, title = key, image, action }) => (
        <View key={key} style={isRow && styles.fifth}>
          <MTBtn
            title={title}
            image={image}
            selected={key === current}
            textColor={key === current ? color.accent : undefined}
            onPress={() => {
              // The button is marked before its action runs, and stays marked whatever comes of
              // it.
              setCurrent(key)
              action()
            }}
          />
        </View>
      ))}
    </ScrollView>
  )
}

/**
 * At a fifth of the width each, seven buttons make a row of five and a row of two.
 */
const styles = StyleSheet.create({
  wide: { borderTopWidth: 1, borderColor: look.line, backgroundColor: look.surface },
  narrow: {
    flexGrow: 0,
    maxHeight: '100%',
    paddingHorizontal: 6,
    alignSelf: 'flex-start',
    backgroundColor: look.surface,
  },
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  fifth: { width: '20%' },
})
