/*
 * Holds the values of charts that stand beside the map, for callers who build them piece by piece
 * and refer to them by id. Bar, line and pie data share one family of handles, so the general
 * setters and `read` work on all three; single bars have a family of their own. Setters only
 * store: nothing is drawn here, and whoever draws asks `read` for the present state. Replacing the
 * map lets go of both families.
 */
import { type Channels, chartColor } from '../charts/chartColor'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

/** A value as chart views draw it. */
export interface ChartValue {
  value: number
  label: string
  /** "#RRGGBB" */
  color?: string
  /** The object of the map that it tells of. */
  geometryID?: number
}

/** What chart views draw together: a group of bars, a line, a slice. */
export interface ChartRecord extends Omit<ChartValue, 'value'> {
  values: readonly ChartValue[]
  /** Layout units, of a line. */
  width?: number
}

/**
 * One shape for all kinds: lines and plain data fill `numbers`, a pie slice has a single one, and
 * bar data leave it empty and list the ids of their bars.
 */
interface HeldChartData extends Omit<ChartRecord, 'values'> {
  numbers: readonly number[]
  /** Bars in place of numbers. */
  bars?: readonly string[]
}

type Color = Channels | string

/** Values for charts beside the map, and what they are called. */
export function createChartDataObjects({ session }: HeldObjects) {
  const data = new Handles<HeldChartData>('chart data')
  const bars = new Handles<ChartValue>('bar')
  session.events.on('mapReplaced', () => {
    data.letGo()
    bars.letGo()
  })

  const named = (label = '', color?: Color, geometryID?: number) => ({
    label,
    color: color && chartColor(color),
    geometryID,
  })
  // Looks up each id for the error alone: an unknown bar is refused when it is handed in, not
  // later when the chart is read.
  const checked = (ids: readonly string[]) => {
    for (const id of ids) bars.of(id)
    return ids
  }
  // The key is tied to the family's item type, so a setter for a field that the item does not have
  // will not compile.
  const set =
    <Item extends object, Key extends keyof Item>(family: Handles<Item>, key: Key) =>
    async (id: string, value: Item[Key]) => {
      family.of(id)[key] = value
    }

  return {
    JSChartData: {
      createObj: async (label: string, color?: Color, geometryID?: number) => ({
        _chartdataId: data.hold({ ...named(label, color, geometryID), numbers: [] }),
      }),
      setGeometryID: set(data, 'geometryID'),
      setLabel: set(data, 'label'),
      /** All of it as it is now. */
      async read(id: string): Promise<ChartRecord> {
        // Bars are looked up at the time of reading, so a bar changed after it was put in shows
        // its new value. The ids are renamed because `bars` would hide the family that resolves
        // them.
        const { numbers, bars: ids, ...more } = data.of(id)
        // Plain numbers are labelled by their place, counted from 1: 4 and 7 become "1" and "2".
        // They are used only where there is no list of bars; an empty list still counts as one.
        const plain = numbers.map((value, place) => ({ value, label: String(place + 1) }))
        return { ...more, values: ids?.map((bar) => bars.of(bar)) ?? plain }
      },
    },
    JSBarChartData: {
      createObj: async (label: string, items: readonly string[]) => ({
        _barchartdataId: data.hold({ ...named(label), numbers: [], bars: checked(items) }),
      }),
      // The ids are checked before the assignment, so a wrong one leaves the old bars in place.
      setValues: async (id: string, items: readonly string[]) => {
        data.of(id).bars = checked(items)
      },
      getValues: async (id: string) => ({ values: data.of(id).bars ?? [] }),
    },
    JSLineChartData: {
      createObj: async (
        label: string,
        numbers: readonly number[],
        color?: Color,
        geometryID?: number,
        width?: number,
      ) => ({ _linechartdataId: data.hold({ ...named(label, color, geometryID), numbers, width }) }),
      setValues: set(data, 'numbers'),
      getValues: async (id: string) => ({ values: data.of(id).numbers }),
    },
    JSPieChartData: {
      createObj: async (value: number) => ({
        _piechartdataId: data.hold({ ...named(), numbers: [value] }),
      }),
      // A slice keeps its value as a list of one, which lets `read` treat it like any other
      // numbers.
      setValue: async (id: string, value: number) => {
        data.of(id).numbers = [value]
      },
      getValue: async (id: string) => ({ value: data.of(id).numbers[0] }),
    },
    JSBarChartDataItem: {
      createObj: async (value: number, label?: string, color?: Color, geometryID?: number) => ({
        _OVBarChartDataItemId: bars.hold({ value, ...named(label, color, geometryID) }),
      }),
      setValue: set(bars, 'value'),
      getValues: async (id: string) => ({ value: bars.of(id).value }),
      setGeometryID: set(bars, 'geometryID'),
      setLabel: set(bars, 'label'),
      getLabel: async (id: string) => ({ label: bars.of(id).label }),
    },
  }
}
