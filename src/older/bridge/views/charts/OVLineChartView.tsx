/*
 * Draws each data object as a line over places counted from 1, with a dot for each value. All
 * lines share one scale of ticks and one number of places, so equal places stand above each other.
 * With interaction allowed, transparent strips lie over the drawing, one for each place; touching
 * one sets `touched`, which enlarges the dots there and writes their values.
 */
import { type ComponentProps, useState } from 'react'
import type { View } from 'react-native'
import { type Channels, chartColor } from '@/older/engine/charts/chartColor'
import { Axes, type AxisTexts, along, areaBeside } from './Axes'
import { axisTicks } from './axisTicks'
import { ChartFrame, ink } from './ChartFrame'
import { type ChartDataHandle, colorAt, useChartData } from './useChartData'

interface Properties extends AxisTexts, ComponentProps<typeof View> {
  /** `LineChartData`: one line each. */
  chartDatas?: readonly ChartDataHandle[]
  title?: string
  textSize?: number
  /** A touch says the values of one place. */
  allowsUserInteraction?: boolean
  /** The line of this object stands out, in this colour: red, green, blue. */
  geoId?: number
  hightLightColor?: Channels
}

/** Values in their order, as lines. */
export function OVLineChartView({
  chartDatas,
  title,
  textSize,
  allowsUserInteraction = false,
  geoId,
  hightLightColor = [255, 143, 0],
  axisTitleSize,
  axisLableSize = 12,
  xAxisTitle,
  yAxisTitle,
  ...more
}: Properties) {
  // A place, not a single dot, so it applies to all lines at once. Place 0 is a valid touch, which
  // is why it is compared with undefined.
  const [touched, setTouched] = useState<number>()
  const lines = useChartData(chartDatas).map((line, place) => {
    // Without the first test, lines that have no geometryID would all match a missing geoId.
    const isMeant = geoId !== undefined && line.geometryID === geoId
    return { ...line, isMeant, color: isMeant ? chartColor(hightLightColor) : (line.color ?? colorAt(place)) }
  })
  // The longest line sets the number of places and shorter ones end early. At least 1, since
  // `across` divides by it.
  const count = Math.max(1, ...lines.map(({ values }) => values.length))
  const ticks = axisTicks(lines.flatMap(({ values }) => values.map(({ value }) => value)))
  const texts = { axisTitleSize, axisLableSize, xAxisTitle, yAxisTitle }
  const area = areaBeside(ticks.map(String), texts)
  const up = along(ticks, area.bottom, area.top)
  // Gives the middle of a place's slot: four places on 320 units have slots of 80, with middles at
  // 40, 120, 200 and 280 from the left. Half a place less gives the slot's left edge, where the
  // touch strips begin.
  const across = (place: number) => area.left + ((place + 0.5) / count) * (area.right - area.left)
  // Numbers that would run into each other leave some out.
  const every = Math.ceil((count * axisLableSize * 2) / (area.right - area.left))
  // With 30 places, size 12 and 320 units, `every` is 720 / 320 rounded up to 3, so the places 0,
  // 3 and 6 are labelled 1, 4 and 7.
  const places = Array.from({ length: count }, (_, place) => place)
  return (
    <ChartFrame
      {...more}
      {...{ title, textSize }}
      says={lines.map(({ label, values }) => `${label} ${values.map(({ value }) => value).join(' ')}`)}
      keys={lines.map(({ label, color }) => ({ label, color }))}
    >
      <Axes {...texts} {...{ area, ticks }} />
      {lines.map(({ color, values, width = 2.5, isMeant }, line) => (
        <g key={line} fill={color}>
          <polyline
            points={values.map(({ value }, place) => `${across(place)},${up(value)}`).join(' ')}
            {...{ fill: 'none', stroke: color, strokeWidth: isMeant ? width * 1.8 : width }}
            strokeLinejoin="round"
          />
          {values.map(({ value }, place) => (
            <circle key={place} cx={across(place)} cy={up(value)} r={place === touched ? 6 : 3.5} />
          ))}
        </g>
      ))}
      <g fontSize={axisLableSize} fill={ink} textAnchor="middle">
        {places.map(
          (place) =>
            place % every === 0 && (
              <text key={place} x={across(place)} y={area.bottom + axisLableSize + 4}>
                {place + 1}
              </text>
            ),
        )}
        {touched !== undefined &&
          lines.map(({ values }, line) => {
            // A shorter line may have no value at the touched place and then gets no number.
            const value = values[touched]?.value
            if (value === undefined) return null
            return (
              <text key={line} x={across(touched)} y={up(value) - 9} fontWeight="bold">
                {value}
              </text>
            )
          })}
        {allowsUserInteraction &&
          places.map((place) => (
            <rect
              key={place}
              x={across(place - 0.5)}
              y={area.top}
              width={across(1) - across(0)}
              height={area.bottom - area.top}
              fill="transparent"
              onClick={() => setTouched(place === touched ? undefined : place)}
            />
          ))}
      </g>
    </ChartFrame>
  )
}
