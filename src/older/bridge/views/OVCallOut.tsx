/*
 * Draws a white bubble with a tip and gives each mounted callout its own number in its element id.
 * A `viewId` from the caller is ignored.
 */
import { type ComponentProps, useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'

interface Properties extends ComponentProps<typeof View> {
  viewId?: number
}

/**
 * Shared by all callouts and only counted up, so a number is not used again after unmounting.
 */
let lastId = 0

/** A bubble around what it is given, with its tip below. */
export function OVCallOut({ children, style, viewId: _viewId, ...more }: Properties) {
  // The first render carries `callout-0`; the effect then sets the real number, 1 for the first
  // callout.
  const [viewId, setViewId] = useState(0)
  useEffect(() => {
    const id = ++lastId
    console.info(`callout viewId:${id}`)
    setViewId(id)
  }, [])
  return (
    <View {...more} id={`callout-${viewId}`} style={[styles.place, style]}>
      <View style={styles.bubble}>{children}</View>
      <View style={styles.tip} />
    </View>
  )
}

const styles = StyleSheet.create({
  place: {
    alignSelf: 'flex-start',
    alignItems: 'center',
    filter: 'drop-shadow(0 1px 3px rgba(0, 0, 0, 0.4))',
  },
  bubble: { paddingVertical: 8, paddingHorizontal: 12, borderRadius: 8, backgroundColor: '#FFFFFF' },
  tip: {
    width: 0,
    height: 0,
    borderTopWidth: 9,
    borderLeftWidth: 8,
    borderRightWidth: 8,
    borderColor: 'transparent',
    borderTopColor: '#FFFFFF',
  },
})
