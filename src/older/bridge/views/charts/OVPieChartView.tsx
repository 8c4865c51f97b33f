/*
 * Draws a pie chart as SVG polygons inside a shared chart frame. The records read for the chart
 * data are reduced to one value and one colour each; from these come both the labels and the
 * polygons, which refer back to their slice by index. Until the records have been read, the list
 * of slices is empty.
 */
import type { ComponentProps } from 'react'
import type { View } from 'react-native'
import { graphParts } from '@/engine/theme/graphParts'
import { type Channels, chartColor } from '@/older/engine/charts/chartColor'
import { ChartFrame, ink, room } from './ChartFrame'
import { type ChartDataHandle, colorAt, useChartData } from './useChartData'

interface Properties extends ComponentProps<typeof View> {
  /** `PieChartData`: one slice each. */
  chartDatas?: readonly ChartDataHandle[]
  title?: string
  textSize?: number
  /** Units of the drawing, which is 360 wide and 240 high. */
  radious?: number
  /**
   * Each missing coordinate falls back by itself to the middle of the drawing: [100] gives x 100
   * and leaves y at half the height.
   */
  center?: readonly number[]
  /** The slice of this object stands out. */
  geoId?: number
  textColor?: Channels
}

/** Values as parts of their sum. */
export function OVPieChartView({
  chartDatas,
  title,
  textSize,
  radious = 108,
  center: [x = room.width / 2, y = room.height / 2] = [],
  geoId,
  textColor,
  ...more
}: Properties) {
  // Only the first value of a record counts. A missing one is taken as 0 and a negative one is
  // raised to 0, so that no share falls below nothing.
  const slices = useChartData(chartDatas).map(({ values, ...slice }, place) => ({
    ...slice,
    value: Math.max(0, values[0]?.value ?? 0),
    color: slice.color ?? colorAt(place),
  }))
  const sum = slices.reduce((all, { value }) => all + value, 0)
  // The `|| 1` keeps a pie of zeros from dividing by zero. Values 1 and 3 give 25 % and 75 %;
  // three equal ones say 33 % each, since every share is rounded by itself.
  const labels = slices.map(
    ({ label, value }) => `${label} ${value} (${Math.round((100 * value) / (sum || 1))} %)`,
  )
  const values = slices.map(({ value }) => value)
  // Each slice has an edge of its own.
  const parts = graphParts.pie(values, 2 * radious, 1).filter(({ isWhole }) => !isWhole)
  return (
    <ChartFrame
      {...more}
      {...{ title, textSize }}
      textColor={textColor ? chartColor(textColor) : ink}
      says={labels}
      keys={slices.map(({ color }, place) => ({ color, label: labels[place]! }))}
    >
      <g transform={`translate(${x} ${y})`} strokeWidth={2} strokeLinejoin="round">
        {parts.map(({ field, points }) => {
          // `field` is used as an index into `slices`, so `values` must keep the same order and
          // length.
          const { geometryID, color } = slices[field]!
          // Without the check for undefined, a chart with no `geoId` would enlarge slices that
          // have no `geometryID`.
          const isMeant = geoId !== undefined && geometryID === geoId
          return (
            <polygon
              key={field}
              points={points.join(' ')}
              fill={color}
              stroke="#FFFFFF"
              transform={isMeant ? 'scale(1.09)' : undefined}
            />
          )
        })}
      </g>
    </ChartFrame>
  )
}
