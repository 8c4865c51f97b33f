import { ink, room } from './ChartFrame'

export interface AxisTexts {
  axisTitleSize?: number
  /** Of the numbers and names along the axes. */
  axisLableSize?: number
  xAxisTitle?: string
  yAxisTitle?: string
}

export interface Area {
  left: number
  top: number
  right: number
  bottom: number
}

/** About how wide a text is. */
export const widthOf = (text: string, size: number) => text.length * size * 0.6

/** What is left for the drawing beside titles and the texts along the upright axis. */
export function areaBeside(
  upright: readonly string[],
  { axisTitleSize = 13, axisLableSize = 12, xAxisTitle, yAxisTitle }: AxisTexts,
): Area {
  const widest = Math.max(0, ...upright.map((text) => widthOf(text, axisLableSize)))
  return {
    left: Math.min(room.width / 3, widest) + 10 + (yAxisTitle ? axisTitleSize + 6 : 0),
    top: axisLableSize + 6,
    right: room.width - 12,
    bottom: room.height - axisLableSize - 10 - (xAxisTitle ? axisTitleSize + 4 : 0),
  }
}

/** Cut where there is no room for all of it. */
export function fitted(text: string, width: number, size: number): string {
  const most = Math.max(2, Math.floor(width / widthOf('m', size)))
  return text.length > most ? `${text.slice(0, most - 1)}…` : text
}

/** Where a value lies between both ends of an axis. */
export const along = (ticks: readonly number[], from: number, to: number) => (value: number) =>
  from + ((value - ticks[0]!) / (ticks.at(-1)! - ticks[0]!)) * (to - from)

interface Properties extends AxisTexts {
  area: Area
  /** Numbers along the axis of values. */
  ticks: readonly number[]
  /** The values run to the right in place of upwards. */
  isAcross?: boolean
}

/** Lines behind the values with their numbers, and what both axes are called. */
export function Axes({
  area: { left, top, right, bottom },
  ticks,
  isAcross = false,
  axisTitleSize = 13,
  axisLableSize = 12,
  xAxisTitle,
  yAxisTitle,
}: Properties) {
  const at = isAcross ? along(ticks, left, right) : along(ticks, bottom, top)
  const [middle, centre] = [(left + right) / 2, (top + bottom) / 2]
  return (
    <g fill={ink}>
      {ticks.map((tick) => {
        const place = at(tick)
        const [x, y] = isAcross ? [place, bottom + axisLableSize + 4] : [left - 6, place + axisLableSize / 3]
        return (
          <g key={tick}>
            <path
              d={isAcross ? `M${place} ${top}V${bottom}` : `M${left} ${place}H${right}`}
              stroke={tick === 0 ? '#6B7785' : '#DDE2E8'}
            />
            <text x={x} y={y} fontSize={axisLableSize} textAnchor={isAcross ? 'middle' : 'end'}>
              {tick}
            </text>
          </g>
        )
      })}
      <text x={middle} y={room.height - 4} fontSize={axisTitleSize} textAnchor="middle">
        {xAxisTitle}
      </text>
      <text
        transform={`translate(${axisTitleSize} ${centre}) rotate(-90)`}
        fontSize={axisTitleSize}
        textAnchor="middle"
      >
        {yAxisTitle}
      </text>
    </g>
  )
}
