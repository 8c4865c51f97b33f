/*
 * Reads the legend entries of the session's layers and charts and lists them in one scrolling
 * panel. readLegend gathers both kinds and useMapReading brings its result into the view, which
 * draws layer entries first and then each chart under its own title. Row draws a single entry for
 * both.
 */
import { type ComponentProps, Fragment } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import type { Session } from '@/engine/session'
import type { LegendItem } from '@/engine/view/legend'
import type { ChartLegendRecord } from '@/older/engine/charts/MapCharts'
import { letters } from '@/platform/letters'
import { useMapReading } from './useMapReading'

async function readLegend(session: Session) {
  // Both modules are loaded on demand and side by side, so the slower one alone sets the wait.
  const [{ legendOf }, { chartsOf }] = await Promise.all([
    import('@/engine/view/legend'),
    import('@/older/engine/charts/MapCharts'),
  ])
  // Taken from the session after the wait, so a document that came or went during loading is seen
  // as it is now.
  const { document, view } = session
  if (!document) return undefined
  // Without a view, the scale stored in the document stands in.
  const items = legendOf(document, view?.scale() ?? document.view.scale)
  // toSorted leaves the list of legendOf untouched and is stable: entries of equal type keep their
  // order.
  return { items: items.toSorted((one, other) => one.type - other.type), charts: chartsOf(session).legends() }
}

/** What the symbols and colours on the map mean, those of charts below those of layers. */
export function OVRLegendView({ style, ...more }: ComponentProps<typeof ScrollView>) {
  // While there is no reading, or no document, both lists are empty and the panel is blank.
  const { items = [], charts = [] } = useMapReading(readLegend) ?? {}
  return (
    <ScrollView {...more} style={[styles.panel, style]}>
      {items.map((item, place) => (
        <Row key={place} {...item} />
      ))}
      {charts.map(({ title, isAcross, alignment, items: colors }: ChartLegendRecord, chart) => (
        <Fragment key={chart}>
          {title !== '' && <Text style={[styles.title, { textAlign: textSides[alignment] }]}>{title}</Text>}
          <View
            style={
              isAcross
                ? [styles.across, { justifyContent: sides[alignment] }]
                : { alignItems: sides[alignment] }
            }
          >
            {colors.map((item, place) => (
              <Row key={place} {...item} />
            ))}
          </View>
        </Fragment>
      ))}
    </ScrollView>
  )
}

const sides = { start: 'flex-start', center: 'center', end: 'flex-end' } as const
const textSides = { start: 'left', center: 'center', end: 'right' } as const

/**
 * An entry with neither picture nor colour is written in the bold title style, as a heading. A
 * range such as "0 <= X < 10" is shown as "0 – 10".
 */
function Row({ title, image, color }: Omit<LegendItem, 'type'>) {
  return (
    <View style={styles.row}>
      {image && <Image source={{ uri: `data:image/png;base64,${image}` }} style={styles.sample} />}
      {color && <View style={[styles.sample, { backgroundColor: color }]} />}
      <Text style={image || color ? styles.label : styles.title}>{title.replace(' <= X < ', ' – ')}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  panel: { padding: 12, backgroundColor: '#FFFFFF' },
  across: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 32 },
  sample: { width: 40, height: 20, borderRadius: 2 },
  title: { fontSize: letters(15), fontWeight: '700', color: '#1B2430' },
  label: { flexShrink: 1, fontSize: letters(15), color: '#1B2430' },
})
