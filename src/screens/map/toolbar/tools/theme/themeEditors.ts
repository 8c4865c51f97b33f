import { entries, show, showItems, switchForms } from './changeTheme'
import { besideMenus, type SchemeEntry } from './themeMenus'

/** Opens the editor that the menu of the current layer has under this code. */
function open(code: string): unknown {
  const entry = entries().find(({ tool }) => tool === code)
  return entry && show(entry)
}

/** The editors by their names, for tools that open one without the menu. */
export const themeEditors = {
  getThemeExpress: open,
  getGraphThemeExpressions: open,
  getGraphThemeGradutedMode: open,
  getGraduatedSymbolGradutedMode: open,
  getGraphThemeColorScheme: open,
  changeGraphType: switchForms,
  getUniqueColorScheme: open,
  getRangeColorScheme: open,
  getAggregationColorScheme: open,
  /** Colour ramps in place of the schemes that the layer's menu offers. */
  getColorGradientType(): unknown {
    const own = entries().find((entry): entry is SchemeEntry => entry.view === 'schemes')
    return own && show({ ...own, family: 'ramp' })
  },
  getRangeMode: open,
  getGridRangeMode: () => show(besideMenus.getGridRangeMode),
  getRangeParameter: open,
  rangeCustomSetting: showItems,
  getGraphMaxValue: open,
  getDotDensityValueAndDotsize: open,
  getHeatmapParams: open,
  getGraduatedSymbolBaseValueAndSymbolSize: open,
  getLabelBackShape: open,
  getColorTable: open,
  getLabelFontName: () => show(besideMenus.getLabelFontName),
  getLabelFontRotation: open,
  getLabelFontSize: open,
  getLabelFont: open,
}
