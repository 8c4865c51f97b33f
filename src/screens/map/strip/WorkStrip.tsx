/*
 * Draws the strip at the top of the map that names what is being made and the layer that takes it.
 * The work comes from presentWork and shows only while its bar is the one that the toolbar shows.
 * As long as it is drawn, the strip tells stripEnd where it ends, so that other things at the top
 * can keep clear of it.
 */
import { useEffect, useSyncExternalStore } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { float } from '../float'
import type { ToolCode } from '../toolbar/FunctionModule'
import { PositionLine } from '../toolbar/tools/collection/PositionLine'
import { presentWork, type Work } from './presentWork'
import { stripEnd } from './stripEnd'
import { ZoomLine } from './ZoomLine'

/** `bar` is the one that the toolbar shows. */
export function WorkStrip({ bar }: { bar: ToolCode }) {
  // React compares what `now` answers by identity, so it has to be the same object until `say`
  // puts another in its place.
  const work = useSyncExternalStore(presentWork.subscribe, presentWork.now)
  return work?.bar === bar ? <Strip {...work} /> : null
}

function Strip({ kind, subject, layer, path, way, stored, hasPositions }: Work) {
  // A strip that has gone has no layout to report, so the cleanup sets its end back to 0.
  useEffect(() => () => stripEnd.say(0), [])
  // A layer may be named after what it takes.
  const names = [...new Set([subject, layer])].map(isolated).join(' › ')
  // The Set above drops a repeated name: "Roads" in layer "Roads" reads "Roads", while "Bridges"
  // in it reads "Bridges › Roads".
  const text = { fontSize: size.fontSize.fontSizeSm }
  return (
    <View
      role="status"
      onLayout={({ nativeEvent: { layout } }) => stripEnd.say(edge + layout.height)}
      style={styles.strip}
    >
      <View style={[float.card, styles.box]}>
        <Image source={layerIcon(kind)} style={styles.kind} />
        <View style={styles.texts}>
          <Text style={[styles.text, text]}>
            <Text style={styles.names}>{names}</Text>
            {way && ` · ${way}`}
          </Text>
          {stored !== undefined && (
            <Text
              style={[styles.text, styles.stored, text]}
            >{`${words().Application.STORED} ${stored}`}</Text>
          )}
          {hasPositions && <PositionLine />}
          {path && <ZoomLine path={path} />}
        </View>
      </View>
    </View>
  )
}

/**
 * Gap between the strip and the edges of the map. It counts towards the reported end: a strip 40
 * high ends at 48.
 */
const edge = 8

/**
 * The strip spans the whole width to centre its box, so it takes no touches; otherwise the map
 * beside the box couldn't be reached.
 */
const styles = StyleSheet.create({
  strip: {
    position: 'absolute',
    top: edge,
    left: edge,
    right: edge,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  box: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 8, padding: 8 },
  kind: { width: 24, height: 24 },
  texts: { flexShrink: 1 },
  text: { color: look.ink },
  names: { fontWeight: '600' },
  stored: { fontVariant: ['tabular-nums'] },
})
