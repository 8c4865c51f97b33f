import { notAvailable } from '../registry'

type LaterClass = new (...args: unknown[]) => never

/** Classes of the older object interface that aren't built yet. Making one fails with its name. */
export const {
  ChartData,
  ChartView,
  ChartPoint,
  ChartLegend,
  ColorScheme,
  BarChartData,
  BarChartDataItem,
  LineChartData,
  PieChartData,
  GridHotChart,
  PointDensityChart,
  PolymerChart,
  RelationalPointChart,
  RelationalChartPoint,
} = new Proxy({} as { [name: string]: LaterClass }, {
  get: (_, name) =>
    class {
      constructor() {
        throw notAvailable(String(name))
      }
    },
})
