/*
 * Draws a value as a needle on a round scale made of coloured parts. Values first become shares
 * from 0 to 1, `at` turns a share into an angle, and onCircle turns the angle into a point of the
 * drawing. Arcs, numbers and needle all take this path, which keeps them in line with each other.
 */
import type { ComponentProps } from 'react'
import type { View } from 'react-native'
import { ColorGradientType } from '@/engine/codes/ColorGradientType'
import { colorsOf } from '@/engine/theme/colorSchemes'
import { rampOf } from '@/engine/theme/rampOf'
import { type Channels, chartColor } from '@/older/engine/charts/chartColor'
import { ChartFrame, ink, room } from './ChartFrame'

interface Properties extends ComponentProps<typeof View> {
  title?: string
  /** Where the needle points. */
  value?: number
  isShowCurValue?: boolean
  minValue?: number
  maxValue?: number
  /** Parts of the scale, each with a number at both ends. */
  splitCount?: number
  /** Degrees, clockwise from the top. */
  startAngle?: number
  endAngle?: number
  /** Red, green, blue. */
  backgroundColor?: Channels
  /** A colour ramp by its name. */
  gradient?: keyof typeof ColorGradientType
}

const [middle, centre, radius] = [room.width / 2, 130, 92]
/**
 * Angles start at the top and run clockwise, hence sine for x and minus cosine for y, which grows
 * downwards. At the full radius, 0 gives (180, 38) and 90 gives (272, 130).
 */
const onCircle = (degrees: number, reach: number): [x: number, y: number] => {
  const angle = (degrees * Math.PI) / 180
  return [middle + reach * Math.sin(angle), centre - reach * Math.cos(angle)]
}
/**
 * The first flag picks the long way round for a part of more than 180 degrees: a single part from
 * -120 to 120 needs it, five parts of 48 do not.
 */
const arc = (from: number, to: number): string =>
  `M${onCircle(from, radius)}A${radius} ${radius} 0 ${to - from > 180 ? 1 : 0} 1 ${onCircle(to, radius)}`

/** A value on a round scale. */
export function OVInstrumentChartView({
  title,
  minValue = 0,
  maxValue = 100,
  value = minValue,
  isShowCurValue = true,
  splitCount = 5,
  startAngle = -120,
  endAngle = 120,
  backgroundColor = [255, 255, 255],
  gradient = 'GREENRED',
  style,
  ...more
}: Properties) {
  const count = Math.max(1, Math.round(splitCount))
  // Shares are held between 0 and 1, so a value off the scale leaves the needle at its end.
  const at = (share: number) => startAngle + Math.min(1, Math.max(0, share)) * (endAngle - startAngle)
  const colors = colorsOf(rampOf(ColorGradientType[gradient]), count)
  // One more than there are parts, so each part finds its end at place + 1.
  const steps = Array.from({ length: count + 1 }, (_, step) => step / count)
  // With the defaults, 75 gives 0.75 and so 60 degrees. The 1 avoids dividing by zero when both
  // ends are equal.
  const needle = at((value - minValue) / (maxValue - minValue || 1))
  const [tip, left, right] = [
    onCircle(needle, radius - 16),
    onCircle(needle - 90, 6),
    onCircle(needle + 90, 6),
  ]
  return (
    <ChartFrame
      {...more}
      title={title}
      says={[`${value} (${minValue} – ${maxValue})`]}
      style={[{ backgroundColor: chartColor(backgroundColor) }, style]}
    >
      {colors.map((color, place) => (
        <path
          key={place}
          d={arc(at(steps[place]!), at(steps[place + 1]!))}
          {...{ fill: 'none', stroke: color, strokeWidth: 18 }}
        />
      ))}
      <g fontSize={12} fill={ink} textAnchor="middle">
        {steps.map((share) => {
          // The number under each point is cut to four digits: a third of 100 reads 33.33.
          const [x, y] = onCircle(at(share), radius + 22)
          return (
            <text key={share} x={x} y={y + 4}>
              {Number((minValue + share * (maxValue - minValue)).toPrecision(4))}
            </text>
          )
        })}
        <polygon points={[tip, left, right].join(' ')} />
        <circle cx={middle} cy={centre} r={9} />
        {isShowCurValue && (
          <text x={middle} y={centre + 56} fontSize={28} fontWeight="bold">
            {value}
          </text>
        )}
      </g>
    </ChartFrame>
  )
}
