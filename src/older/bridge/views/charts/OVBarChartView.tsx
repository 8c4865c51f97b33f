/*
 * Draws the values of one or more groups as bars, upright or lying, and lets a touch highlight one
 * of them. All groups are first flattened into one list, whose index serves as the bar's position,
 * key and touch mark. From that list come the ticks, from these the drawing area, and from both
 * the scale `at`; each step needs the one before it.
 */
import { type ComponentProps, useState } from 'react'
import type { View } from 'react-native'
import { type Channels, chartColor } from '@/older/engine/charts/chartColor'
import { Axes, type AxisTexts, along, areaBeside, fitted, widthOf } from './Axes'
import { axisTicks } from './axisTicks'
import { ChartFrame, ink } from './ChartFrame'
import { type ChartDataHandle, colorAt, useChartData } from './useChartData'

interface Properties extends AxisTexts, ComponentProps<typeof View> {
  /** `BarChartData`: the bars of each stand together. */
  data?: readonly ChartDataHandle[]
  title?: string
  textSize?: number
  /** Bars lie, with their names beside them. */
  isValueAlongXAxis?: boolean
  /** Of the bar that was touched: red, green, blue. */
  hightLightColor?: Channels
}

/** Values as bars, each with its number. */
export function OVBarChartView({
  data,
  title,
  textSize,
  isValueAlongXAxis: isAcross = false,
  hightLightColor = [255, 143, 0],
  axisTitleSize,
  axisLableSize = 12,
  xAxisTitle,
  yAxisTitle,
  ...more
}: Properties) {
  // Index into the flat list of bars; -1 fits none. Touching the marked bar again goes back to -1.
  const [touched, setTouched] = useState(-1)
  const groups = useChartData(data)
  const isGrouped = groups.length > 1
  // `gaps` counts the half steps that lie before a group: 0, 0.5, 1. A bar's own colour wins over
  // its group's, then comes the palette, where a single group gives all its bars the first colour.
  const bars = groups.flatMap(({ label: group, color, values }, place) =>
    values.map((bar) => ({
      ...{ ...bar, group, gaps: place / 2 },
      color: bar.color ?? color ?? colorAt(isGrouped ? place : 0),
    })),
  )
  const ticks = axisTicks(bars.map(({ value }) => value))
  const texts = { axisTitleSize, axisLableSize, xAxisTitle, yAxisTitle }
  // The texts on the upright axis decide the left margin: names for lying bars, numbers for
  // standing ones.
  const area = areaBeside(isAcross ? bars.map(({ label }) => label) : ticks.map(String), texts)
  const at = isAcross ? along(ticks, area.left, area.right) : along(ticks, area.bottom, area.top)
  const [start, end] = isAcross ? [area.top, area.bottom] : [area.left, area.right]
  // Groups stand half a bar apart.
  const step = (end - start) / (bars.length + Math.max(0, groups.length - 1) / 2 || 1)
  // The bar fills 72 percent of its step, at most 48 units: a step of 50 gives 36, a step of 100
  // gives 48.
  const thick = Math.min(step * 0.72, 48)
  return (
    <ChartFrame
      {...more}
      {...{ title, textSize }}
      says={bars.map(({ group, label, value }) => `${isGrouped ? `${group} ` : ''}${label} ${value}`)}
      keys={isGrouped ? groups.map(({ label, color }, n) => ({ label, color: color ?? colorAt(n) })) : []}
    >
      <Axes {...texts} {...{ area, ticks, isAcross }} />
      {bars.map(({ label, value, color, gaps }, place) => {
        // Two groups of three bars share 6.5 steps. The fourth bar has place 3 and gaps 0.5, so
        // its middle lies 4 steps from the start.
        const middle = start + (place + gaps + 0.5) * step
        // Ordered by size because y shrinks as values grow and negative values lie beyond the zero
        // line; width and height must not be negative.
        const [from, to] = [Math.min(at(0), at(value)), Math.max(at(0), at(value))]
        const box = isAcross
          ? { x: from, y: middle - thick / 2, width: to - from, height: thick }
          : { x: middle - thick / 2, y: from, width: thick, height: to - from }
        const name = isAcross
          ? { x: area.left - 6, y: middle + axisLableSize / 3, textAnchor: 'end' as const }
          : { x: middle, y: area.bottom + axisLableSize + 4, textAnchor: 'middle' as const }
        // Matters to lying bars only. At size 12, 125 is taken as 21.6 wide, so the bar must be
        // longer than 29.6 to hold its number.
        const hasRoom = to - from > widthOf(String(value), axisLableSize) + 8
        const number = isAcross
          ? {
              ...{ x: hasRoom ? to - 4 : to + 4, y: name.y, fill: hasRoom ? '#FFFFFF' : ink },
              textAnchor: hasRoom ? ('end' as const) : ('start' as const),
            }
          : {
              ...{ x: middle, y: value < 0 ? to + axisLableSize : from - 4, fill: ink },
              textAnchor: 'middle' as const,
            }
        return (
          <g key={place} fontSize={axisLableSize} onClick={() => setTouched(place === touched ? -1 : place)}>
            <rect {...box} rx={2} fill={place === touched ? chartColor(hightLightColor) : color} />
            <text {...name} fill={ink}>
              {fitted(label, isAcross ? area.left - 10 : step, axisLableSize)}
            </text>
            <text {...number} fontWeight="bold">
              {value}
            </text>
          </g>
        )
      })}
    </ChartFrame>
  )
}
