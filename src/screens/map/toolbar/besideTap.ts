import type { ToolCode } from './FunctionModule'

type Answer =
  /** The tool ends. */
  | 'closes'
  /** The box folds, and the tool goes on. */
  | 'folds'
  /** The tool hears of it and stays open. */
  | 'stays'
  | 'ignored'

const rows: readonly (readonly [Answer, RegExp])[] = [
  ['ignored', /^MAP_TOOL_STYLE_TRANSFER$/],
  ['stays', /^plot_animation_node_create$/],
  ['closes', /^MAP_THEME_PARAM_CREATE_(DATASETS|EXPRESSION|EXPRESSION_BY_LAYERNAME)$/],
  ['folds', /MAP_THEME_PARAM/],
]

/** What a tap on the dimmed map does to the tool that is open. */
export const besideTap = (type: ToolCode): Answer =>
  rows.find(([, pattern]) => pattern.test(String(type)))?.[0] ?? 'closes'
