/*
 * Describes as plain data what can be changed about each kind of thematic layer. An entry's `view`
 * says which editor it needs, and most entries also name the engine's operation and the key under
 * which the new value is sent. The menus are put together by spreading shared pieces, where a
 * later property replaces an earlier one, so the order within an entry matters. Other modules find
 * entries by `tool`, by `view` or by the name of their option table.
 */
import type { LanguagePack } from '@/language'
import type { SchemeFamily } from './namedSchemes'
import type { ThemeKind, ThemeOperation } from './themeKinds'
import type { OptionTable } from './themeOptions'

/**
 * Codes in `tool` need not be unique. In the menu for ranges, MAP_THEME_PARAM_RANGE_MODE belongs
 * to both the options for the method and the page of classes. A search by code, such as `open` in
 * themeEditors, takes the first match, which is the method, so swapping the two would change what
 * opens.
 */
interface Entry {
  /**
   * A key into the language pack, not the text itself, so the words are looked up when the entry
   * is shown.
   */
  title: keyof LanguagePack['Map_Main_Menu']
  /** The code that the toolbar opens with it. */
  tool: string
}

/** What is set, and under which name the engine takes it. */
interface Setting extends Entry {
  /**
   * Several settings may share one operation. For ranges, modifyThemeRangeMap takes the method as
   * RangeMode and the number of classes as RangeParameter, so `key` tells them apart.
   */
  set: ThemeOperation
  /**
   * The compiler checks the name in `set` against the engine's operations, but this is any string,
   * so a slip here shows up only at run time. Names differ between kinds, too: a colour scheme
   * goes out as ColorScheme, GraphColorType, GridRangeColorScheme or HeatmapColorScheme.
   */
  key: string
  /** What else the engine wants to know. */
  more?: object
}

/** Fields of the layer, the present one marked. */
export interface FieldEntry extends Setting {
  view: 'fields'
  /**
   * Reads the present value, as `set` writes the new one. The two must belong to the same kind of
   * theme, which the types don't check.
   */
  get: ThemeOperation
  takesTexts?: boolean
}

/** Several fields at once. */
export interface GraphFieldEntry extends Setting {
  /**
   * Has no `get`, unlike an entry for a single field, because the graph's present fields form a
   * list that is asked for elsewhere.
   */
  view: 'graphFields'
}

/** Colour schemes: the account's own, then those of a family. */
export interface SchemeEntry extends Setting {
  view: 'schemes'
  /** Ramps have one for all kinds of themes, and no menu offers them. */
  family: SchemeFamily | 'ramp'
  /** Colours can be given to single items, too. */
  hasItems?: boolean
}

export interface OptionEntry extends Setting {
  view: 'options'
  /**
   * Names a table and doesn't hold its rows. themeData searches the entries by this name to learn
   * which operation and key a tap should use, so a table that no entry names would give an empty
   * list there.
   */
  options: OptionTable
}

export interface ColorEntry extends Setting {
  /**
   * Entries of this view also send a ColorType in `more`. Their keys alone don't say what is
   * coloured: the text of a label and its background both use Color.
   */
  view: 'colors'
}

/** The slider over the map. */
export interface NumberEntry extends Setting {
  view: 'number'
  get: ThemeOperation
  /**
   * Lowest and highest value, in that order. It is readonly because the shared pieces below are
   * declared `as const`, and their tuples would not fit a changeable one.
   */
  range: readonly [number, number]
  unit?: string
}

/** Marker symbols. */
interface SymbolEntry extends Entry {
  /**
   * Extends Entry and not Setting, so there is no `set` or `key` to read. Code that handles any
   * entry has to narrow it by `view` first.
   */
  view: 'symbols'
}

/** The page on which classes are changed one by one. */
interface ItemEntry extends Entry {
  /**
   * Stands in the two menus for ranges of values, by style and by label. Themes of unique values
   * have no such entry and mark their colour schemes with `hasItems` instead.
   */
  view: 'items'
}

/**
 * Each member has its own literal in `view`, which lets a check of it narrow the type. Searches
 * elsewhere that claim `entry is SchemeEntry` or `entry is OptionEntry` after such a check hold as
 * long as no two members share a view.
 */
export type ThemeEntry =
  | FieldEntry
  | GraphFieldEntry
  | SchemeEntry
  | OptionEntry
  | ColorEntry
  | NumberEntry
  | SymbolEntry
  | ItemEntry

/**
 * Spread over the shared font settings in the menu for range labels. A spread replaces `more` as a
 * whole and doesn't merge it, which loses nothing here because those settings have none of their
 * own.
 */
const ofRangeLabel = { more: { type: 'range' } }
/**
 * Lacks `get` and `set`, which each menu adds for its kind of theme. The upper end equals
 * `mostRanges` in themeItems but is written separately, so a change to one needs the other. The
 * tool code is the same in the menus for ranges, range labels and grid ranges.
 */
const count = {
  title: 'RANGE_COUNT',
  tool: 'MAP_THEME_PARAM_GRID_RANGE_RANGECOUNT',
  view: 'number',
  key: 'RangeParameter',
  range: [2, 32],
} as const
/**
 * Spread first in an entry, so that a title given after it wins, as the heat map's does.
 */
const scheme = { title: 'THEME_COLOR_SCHEME', view: 'schemes' } as const
/**
 * The label menus replace this title for the field that forms the classes, as the field for the
 * text already bears it.
 */
const field = { title: 'THEME_EXPRESSION', view: 'fields' } as const
/**
 * Dot density and graduated symbols both use it. Each adds its own `get` and takes `set` from
 * `dots` or `symbols`.
 */
const symbolSize = {
  title: 'STYLE_SYMBOL_SIZE',
  view: 'number',
  key: 'SymbolSize',
  range: [1, 100],
  unit: 'mm',
} as const

/**
 * Opens all three label menus. It chooses the text that is written; in the menus for unique and
 * range labels, a second entry chooses the field that sorts the labels into classes.
 */
const labelField: FieldEntry = {
  ...field,
  tool: 'MAP_THEME_PARAM_UNIFORMLABEL_EXPRESSION',
  get: 'getUniformLabelExpression',
  set: 'setUniformLabelExpression',
  key: 'LabelExpression',
  takesTexts: true,
}
/**
 * Also the base of getLabelFontName in `besideMenus`, which swaps the table but keeps this code
 * and operation. Range labels have a code of their own.
 */
const font: OptionEntry = {
  title: 'STYLE_FONT',
  tool: 'MAP_THEME_PARAM_UNIFORMLABEL_FONTNAME',
  view: 'options',
  options: 'getLabelFont',
  set: 'setLabelFontName',
  key: 'FontName',
}
/**
 * Range labels keep this tool code and differ just in the `type` they send, whereas their font and
 * rotation have other codes.
 */
const fontSize: NumberEntry = {
  title: 'STYLE_FONT_SIZE',
  tool: 'MAP_THEME_PARAM_UNIFORMLABEL_FONTSIZE',
  view: 'number',
  get: 'getLabelFontSize',
  set: 'setLabelFontSize',
  key: 'FontSize',
  range: [1, 20],
}
/**
 * Chosen from a table, not with the slider, so it has neither a range nor a `get`.
 */
const rotation: OptionEntry = {
  title: 'STYLE_ROTATION',
  tool: 'MAP_THEME_PARAM_UNIFORMLABEL_ROTATION',
  view: 'options',
  options: 'getLabelFontRotation',
  set: 'setLabelRotation',
  // The engine has always called it so.
  key: 'Rotaion',
}

/**
 * One operation changes whatever `key` names: the field, the value of a dot, its size or its
 * colour. The entry for marker symbols goes without it, since that view sends no setting.
 */
const dots = { set: 'modifyDotDensityThemeMap' } as const
/**
 * Does the same for graduated symbols, where the mode and the base value go through it as well.
 */
const symbols = { set: 'modifyGraduatedSymbolThemeMap' } as const
const percent = { range: [0, 100], unit: '%' } as const

/** What only other tools open. */
export const besideMenus = {
  getGridRangeMode: {
    title: 'THEME_METHOD',
    tool: 'MAP_THEME_PARAM_GRID_RANGE_RANGEMODE',
    view: 'options',
    options: 'getGridRangeMode',
    set: 'modifyThemeGridRangeMap',
    key: 'RangeMode',
  },
  getLabelFontName: { ...font, options: 'getLabelFontName' },
} satisfies Record<string, OptionEntry>

/** What can be changed about each kind of thematic layer, in the order of its menu. */
export const themeMenus: Record<ThemeKind, readonly ThemeEntry[]> = {
  THEME_UNIQUE_STYLE: [
    {
      ...field,
      tool: 'MAP_THEME_PARAM_UNIQUE_EXPRESSION',
      get: 'getUniqueExpression',
      set: 'modifyThemeUniqueMap',
      key: 'UniqueExpression',
    },
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_UNIQUE_COLOR',
      family: 'unique',
      hasItems: true,
      set: 'setUniqueColorScheme',
      key: 'ColorScheme',
    },
  ],
  THEME_RANGE_STYLE: [
    {
      ...field,
      tool: 'MAP_THEME_PARAM_RANGE_EXPRESSION',
      get: 'getRangeExpression',
      set: 'setRangeExpression',
      key: 'RangeExpression',
    },
    {
      title: 'THEME_METHOD',
      tool: 'MAP_THEME_PARAM_RANGE_MODE',
      view: 'options',
      options: 'getRangeMode',
      set: 'modifyThemeRangeMap',
      key: 'RangeMode',
    },
    { ...count, get: 'getRangeCount', set: 'modifyThemeRangeMap' },
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_RANGE_COLOR',
      family: 'range',
      set: 'setRangeColorScheme',
      key: 'ColorScheme',
    },
    { title: 'THEME_MANUAL', tool: 'MAP_THEME_PARAM_RANGE_MODE', view: 'items' },
  ],
  THEME_UNIFY_LABEL: [
    labelField,
    {
      title: 'THEME_BACK_SHAPE',
      tool: 'MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE',
      view: 'options',
      options: 'getLabelBackShape',
      set: 'setUniformLabelBackShape',
      key: 'LabelBackShape',
    },
    {
      title: 'STYLE_BACKGROUND',
      tool: 'MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_COLOR',
      view: 'colors',
      set: 'setUniformLabelBackColor',
      key: 'Color',
      more: { ColorType: 'UNIFORMLABEL_BACKSHAPE_COLOR' },
    },
    font,
    fontSize,
    rotation,
    {
      title: 'STYLE_COLOR',
      tool: 'MAP_THEME_PARAM_UNIFORMLABEL_FORECOLOR',
      view: 'colors',
      set: 'setUniformLabelColor',
      key: 'Color',
      more: { ColorType: 'UNIFORMLABEL_FORE_COLOR' },
    },
  ],
  THEME_UNIQUE_LABEL: [
    labelField,
    {
      ...field,
      title: 'THEME_UNIQUE_EXPRESSION',
      tool: 'MAP_THEME_PARAM_UNIQUELABEL_EXPRESSION',
      get: 'getUniqueLabelExpression',
      set: 'setUniqueLabelExpression',
      key: 'UniqueExpression',
    },
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_UNIQUELABEL_COLOR',
      family: 'unique',
      hasItems: true,
      set: 'setUniqueLabelColorScheme',
      key: 'ColorScheme',
    },
    font,
    fontSize,
    rotation,
  ],
  THEME_RANGE_LABEL: [
    labelField,
    {
      ...field,
      title: 'THEME_RANGE_EXPRESSION',
      tool: 'MAP_THEME_PARAM_RANGELABEL_EXPRESSION',
      get: 'getRangeLabelExpression',
      set: 'setRangeLabelExpression',
      key: 'RangeExpression',
    },
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_RANGELABEL_COLOR',
      family: 'range',
      set: 'setRangeLabelColorScheme',
      key: 'ColorScheme',
    },
    { ...count, get: 'getRangeCount', set: 'modifyThemeLabelRangeMap' },
    { ...font, ...ofRangeLabel, tool: 'MAP_THEME_PARAM_RANGELABEL_FONTNAME' },
    { ...fontSize, ...ofRangeLabel },
    { ...rotation, ...ofRangeLabel, tool: 'MAP_THEME_PARAM_RANGELABEL_ROTATION' },
    { title: 'THEME_MANUAL', tool: 'MAP_THEME_PARAM_RANGELABEL_MODE', view: 'items' },
  ],
  THEME_GRAPH_STYLE: [
    {
      title: 'THEME_EXPRESSION',
      tool: 'MAP_THEME_PARAM_GRAPH_EXPRESSION',
      view: 'graphFields',
      set: 'setThemeGraphExpressions',
      key: 'GraphExpressions',
    },
    {
      title: 'THEME_GRANDUATE_BY',
      tool: 'MAP_THEME_PARAM_GRAPH_GRADUATEDMODE',
      view: 'options',
      options: 'getGraphThemeGradutedMode',
      set: 'setThemeGraphGraduatedMode',
      key: 'GraduatedMode',
    },
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_GRAPH_COLOR',
      family: 'graph',
      set: 'setThemeGraphColorScheme',
      key: 'GraphColorType',
    },
    {
      title: 'THEME_MAX_VISIBLE_SIZE',
      tool: 'MAP_THEME_PARAM_GRAPH_MAXVALUE',
      view: 'number',
      get: 'getGraphMaxValue',
      set: 'setGraphMaxValue',
      key: 'MaxValue',
      range: [1, 20],
      unit: 'X',
    },
  ],
  THEME_DOT_DENSITY: [
    {
      ...field,
      ...dots,
      tool: 'MAP_THEME_PARAM_DOT_DENSITY_EXPRESSION',
      get: 'getDotDensityExpression',
      key: 'DotExpression',
    },
    {
      ...dots,
      title: 'DOT_VALUE',
      tool: 'MAP_THEME_PARAM_DOT_DENSITY_VALUE',
      view: 'number',
      get: 'getDotDensityValue',
      key: 'Value',
      range: [1, 100],
    },
    { title: 'THEME_MARKER_SYMBOL', tool: 'MAP_THEME_PARAM_DOT_DENSITY_SYMBOLS', view: 'symbols' },
    { ...symbolSize, ...dots, tool: 'MAP_THEME_PARAM_DOT_DENSITY_SIZE', get: 'getDotDensityDotSize' },
    {
      ...dots,
      title: 'STYLE_COLOR',
      tool: 'MAP_THEME_PARAM_DOT_DENSITY_COLOR',
      view: 'colors',
      key: 'LineColor',
      more: { ColorType: 'DOT_DENSITY_COLOR' },
    },
  ],
  THEME_GRADUATED_SYMBOL: [
    {
      ...field,
      ...symbols,
      tool: 'MAP_THEME_PARAM_GRADUATED_SYMBOL_EXPRESSION',
      get: 'getGraduatedSymbolExpress',
      key: 'GraSymbolExpression',
    },
    {
      ...symbols,
      title: 'GRADUATE_BY',
      tool: 'MAP_THEME_PARAM_GRADUATED_SYMBOL_GRADUATEDMODE',
      view: 'options',
      options: 'getGraduatedSymbolGradutedMode',
      key: 'GraduatedMode',
    },
    {
      ...symbols,
      title: 'DATUM_VALUE',
      tool: 'MAP_THEME_PARAM_GRADUATED_SYMBOL_VALUE',
      view: 'number',
      get: 'getGraduatedSymbolValue',
      key: 'BaseValue',
      range: [1, 10_000],
    },
    { title: 'THEME_MARKER_SYMBOL', tool: 'MAP_THEME_PARAM_GRADUATED_SYMBOLS', view: 'symbols' },
    {
      ...symbolSize,
      ...symbols,
      tool: 'MAP_THEME_PARAM_GRADUATED_SYMBOL_SIZE',
      get: 'getGraduatedSymbolSize',
    },
    {
      ...symbols,
      title: 'THEME_COLOR',
      tool: 'MAP_THEME_PARAM_GRADUATED_SYMBOL_COLOR',
      view: 'colors',
      key: 'LineColor',
      more: { ColorType: 'GRADUATED_SYMBOL_COLOR' },
    },
  ],
  THEME_GRID_UNIQUE: [
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_GRID_UNIQUE_COLOR',
      family: 'unique',
      set: 'modifyThemeGridUniqueMap',
      key: 'GridUniqueColorScheme',
    },
  ],
  THEME_GRID_RANGE: [
    { ...count, get: 'getGridRangeCount', set: 'modifyThemeGridRangeMap' },
    {
      ...scheme,
      tool: 'MAP_THEME_PARAM_GRID_RANGE_COLOR',
      family: 'range',
      set: 'modifyThemeGridRangeMap',
      key: 'GridRangeColorScheme',
    },
  ],
  THEME_HEATMAP: [
    {
      title: 'THEME_HEATMAP_RADIUS',
      tool: 'MAP_THEME_PARAM_HEAT_AGGREGATION_RADIUS',
      view: 'number',
      get: 'getHeatMapRadius',
      set: 'setHeatMapRadius',
      key: 'Radius',
      range: [1, 50],
    },
    {
      ...scheme,
      title: 'THEME_HEATMAP_COLOR',
      tool: 'MAP_THEME_PARAM_HEAT_AGGREGATION_COLOR',
      family: 'heatMap',
      set: 'setHeatMapColorScheme',
      key: 'HeatmapColorScheme',
    },
    {
      ...percent,
      title: 'THEME_HEATMAP_FUZZY_DEGREE',
      tool: 'MAP_THEME_PARAM_HEAT_AGGREGATION_FUZZYDEGREE',
      view: 'number',
      get: 'getHeatMapFuzzyDegree',
      set: 'setHeatMapFuzzyDegree',
      key: 'FuzzyDegree',
    },
    {
      ...percent,
      title: 'THEME_HEATMAP_MAXCOLOR_WEIGHT',
      tool: 'MAP_THEME_PARAM_HEAT_AGGREGATION_MAXCOLOR_WEIGHT',
      view: 'number',
      get: 'getHeatMapMaxColorWeight',
      set: 'setHeatMapMaxColorWeight',
      key: 'MaxColorWeight',
    },
  ],
}
