import { isPlotSource } from '@/bridge/EngineBridge'

/** Whether the application keeps there what users draw by hand: their marks, or what was plotted on a map. */
export const isDrawnSource = (alias: string): boolean =>
  isPlotSource(alias) || /^Label_.*#(_\d+|#\d+)?$/.test(alias)
