/*
 * Shows the layers of the open map as one flat list of checkboxes, indented by depth. `readLayers`
 * turns the layer tree into plain rows, `useMapReading` supplies them, and a tap sends the
 * opposite of the shown state to the `OMap` module. The path is the row's key as well as the name
 * by which the layer is switched.
 */
import type { ComponentProps } from 'react'
import { Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { native } from '@/bridge/registry'
import type { Session } from '@/engine/session'
import { letters } from '@/platform/letters'
import { useMapReading } from './useMapReading'

interface Properties extends ComponentProps<typeof ScrollView> {
  /** There is one open map, so nobody has to name it. */
  bindMapId?: string
}

async function readLayers({ document }: Session) {
  // Loaded on the first reading, not together with this view.
  const { allLayers } = await import('@/engine/document/layerTree')
  // The depth is the number of slashes in the path: 'a' gives 0 and 'a/b/c' gives 2, which the row
  // turns into a padding of 16 + 24 × 2 = 64. Without a document the list is empty.
  return allLayers(document?.layers ?? []).map(({ path, layer: { caption, visible } }) => ({
    ...{ path, caption, visible },
    depth: path.split('/').length - 1,
  }))
}

/** The layers of the map, the top one first. A tap shows or hides one. */
export function OVLayerListView({ bindMapId: _bindMapId, style, ...more }: Properties) {
  const layers = useMapReading(readLayers) ?? []
  return (
    <ScrollView {...more} style={[styles.list, style]}>
      {layers.map(({ path, caption, visible, depth }) => (
        <Pressable
          key={path}
          role="checkbox"
          aria-checked={visible}
          aria-label={caption}
          onPress={() => void native('OMap').setLayerVisible(path, !visible)}
          style={({ pressed }) => [styles.row, { paddingStart: 16 + 24 * depth }, pressed && styles.held]}
        >
          <Text style={[styles.mark, visible && styles.ticked]}>{visible ? '✓' : ''}</Text>
          <Text numberOfLines={2} style={styles.name}>
            {caption}
          </Text>
        </Pressable>
      ))}
    </ScrollView>
  )
}

/**
 * The tick is white, so it shows only on the blue that `ticked` puts behind it.
 */
const styles = StyleSheet.create({
  list: { backgroundColor: '#FFFFFF' },
  row: {
    minHeight: 48,
    paddingEnd: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderBottomWidth: 1,
    borderBottomColor: '#E3E7EC',
    outlineOffset: -3,
  },
  held: { backgroundColor: '#EEF3FA' },
  mark: {
    width: 22,
    height: 22,
    borderWidth: 2,
    borderColor: '#6B7785',
    borderRadius: 4,
    lineHeight: letters(18),
    fontSize: letters(16),
    fontWeight: '700',
    textAlign: 'center',
    color: '#FFFFFF',
  },
  ticked: { borderColor: '#1F5FD0', backgroundColor: '#1F5FD0' },
  name: { flex: 1, fontSize: letters(16), color: '#1B2430', textAlign: 'left' },
})
