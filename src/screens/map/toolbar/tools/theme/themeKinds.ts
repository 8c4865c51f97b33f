import type { getThemeAssets } from '@/assets'
import { type LayerRecord, type OThemeCartography, RangeMode, ThemeType } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'

export type ThemeOperation = keyof typeof OThemeCartography

/** A kind of thematic map that can be made. */
export interface NewTheme {
  title: keyof LanguagePack['Map_Main_Menu']
  icon: keyof ReturnType<typeof getThemeAssets>['themeType']
  create: ThemeOperation
  /** Where a layer isn't taken by its dataset. */
  createByLayer?: ThemeOperation
  /** How the engine calls the field that the map tells of. Grids and heat maps tell of no field. */
  field?: string
  /** Texts are shown as well; every other kind counts. */
  takesTexts?: boolean
  /** Several fields, side by side. */
  isGraph?: boolean
  /** The kinds of dataset that it can be made of. Otherwise all, or with a field all that have some. */
  datasets?: readonly string[]
  /** What is said when there are none of these, as the engine would name it. */
  without?: 'NoRegions' | 'NoGrid'
  /** What it begins with. */
  values: object
  valuesByLayer?: object
  /** Said when the engine refuses without saying why. */
  refused: keyof LanguagePack['Prompt']
}

/** The kinds of dataset that have cells in place of objects, and so no fields. */
export const gridTypes: readonly string[] = ['GRID', 'DEM', 'IMAGE']

const equalInterval = { RangeMode: RangeMode.EQUALINTERVAL }
const ofField = { refused: 'FIELD_ILLEGAL' } as const
const ofGrid = {
  datasets: gridTypes,
  without: 'NoGrid',
  refused: 'PLEASE_SELECT_A_RASTER_LAYER',
} as const

const graph = (title: NewTheme['title'], icon: NewTheme['icon'], form: string): NewTheme => ({
  title,
  icon,
  create: 'createThemeGraphMap',
  createByLayer: 'createThemeGraphMapByLayer',
  field: 'GraphExpressions',
  isGraph: true,
  values: { ThemeGraphType: form },
  refused: 'CREATE_THEME_FAILED',
})

/** The forms of graphs, as their themes are made and changed with them. */
export const graphForms = {
  THEME_GRAPH_AREA: graph('THEME_AREA', 'theme_graph_area', 'THEME_GRAPH_AREA'),
  THEME_GRAPH_STEP: graph('THEME_STEP', 'theme_graph_step', 'THEME_GRAPH_STEP'),
  THEME_GRAPH_LINE: graph('THEME_LINE', 'theme_graph_line', 'THEME_GRAPH_LINE'),
  THEME_GRAPH_POINT: graph('THEME_POINT', 'theme_graph_point', 'THEME_GRAPH_POINT'),
  THEME_GRAPH_BAR: graph('THEME_COLUMN', 'theme_graph_bar', 'THEME_GRAPH_BAR'),
  THEME_GRAPH_BAR3D: graph('THEME_3D_COLUMN', 'theme_graph_bar3d', 'THEME_GRAPH_BAR3D'),
  THEME_GRAPH_PIE: graph('THEME_PIE', 'theme_graph_pie', 'THEME_GRAPH_PIE'),
  THEME_GRAPH_PIE3D: graph('THEME_3D_PIE', 'theme_graph_pie3d', 'THEME_GRAPH_PIE3D'),
  THEME_GRAPH_ROSE: graph('THEME_ROSE', 'theme_graph_rose', 'THEME_GRAPH_ROSE'),
  THEME_GRAPH_ROSE3D: graph('THEME_3D_ROSE', 'theme_graph_rose3d', 'THEME_GRAPH_ROSE3D'),
  THEME_GRAPH_STACK_BAR: graph('THEME_STACKED_BAR', 'theme_graph_stack_bar', 'THEME_GRAPH_STACK_BAR'),
  THEME_GRAPH_STACK_BAR3D: graph(
    'THEME_3D_STACKED_BAR',
    'theme_graph_stack_bar3d',
    'THEME_GRAPH_STACK_BAR3D',
  ),
  THEME_GRAPH_RING: graph('THEME_RING', 'theme_graph_ring', 'THEME_GRAPH_RING'),
}

/** All that a thematic map can be made as, in the order of their table. */
export const newThemes = {
  THEME_UNIQUE_STYLE: {
    ...ofField,
    title: 'THEME_UNIQUE_VALUES_MAP',
    icon: 'theme_create_unique_style',
    create: 'createThemeUniqueMap',
    field: 'UniqueExpression',
    values: { ColorScheme: 'BB_Green' },
  },
  THEME_RANGE_STYLE: {
    ...ofField,
    title: 'THEME_RANGES_MAP',
    icon: 'theme_create_range_style',
    create: 'createThemeRangeMap',
    field: 'RangeExpression',
    values: { ...equalInterval, RangeParameter: '11.0', ColorScheme: 'FF_Blues' },
    valuesByLayer: { ColorScheme: 'CD_Cyans' },
  },
  THEME_UNIFY_LABEL: {
    ...ofField,
    title: 'THEME_UNIFORM_LABLE',
    icon: 'theme_create_unify_label',
    create: 'createUniformThemeLabelMap',
    field: 'LabelExpression',
    takesTexts: true,
    values: { LabelBackShape: 'NONE', FontName: '宋体', ForeColor: '#000000' },
  },
  THEME_UNIQUE_LABEL: {
    ...ofField,
    title: 'THEME_UNIQUE_VALUE_LABLE_MAP',
    icon: 'theme_create_unique_label',
    create: 'createUniqueThemeLabelMap',
    field: 'UniqueExpression',
    values: { ColorScheme: 'DA_Ragular' },
  },
  THEME_RANGE_LABEL: {
    ...ofField,
    title: 'THEME_RANGES_LABLE_MAP',
    icon: 'theme_create_range_label',
    create: 'createRangeThemeLabelMap',
    field: 'RangeExpression',
    values: { ...equalInterval, RangeParameter: '5.0', ColorScheme: 'CD_Cyans' },
  },
  ...graphForms,
  THEME_DOT_DENSITY: {
    ...ofField,
    title: 'THEME_DOT_DENSITY_MAP',
    icon: 'theme_dot_density',
    create: 'createDotDensityThemeMap',
    field: 'DotExpression',
    datasets: ['REGION'],
    without: 'NoRegions',
    values: { Value: '20' },
  },
  THEME_GRADUATED_SYMBOL: {
    ...ofField,
    title: 'THEME_GRADUATED_SYMBOLS_MAP',
    icon: 'theme_graduated_symbol',
    create: 'createGraduatedSymbolThemeMap',
    field: 'GraSymbolExpression',
    values: { GraduatedMode: 'LOGARITHM' },
  },
  THEME_GRID_UNIQUE: {
    ...ofGrid,
    title: 'THEME_CRID_UNIQUE',
    icon: 'theme_grid_unique',
    create: 'createThemeGridUniqueMap',
    createByLayer: 'createThemeGridUniqueMapByLayer',
    values: { GridUniqueColorScheme: 'EE_Lake' },
  },
  THEME_GRID_RANGE: {
    ...ofGrid,
    title: 'THEME_CRID_RANGE',
    icon: 'theme_grid_range',
    create: 'createThemeGridRangeMap',
    createByLayer: 'createThemeGridRangeMapByLayer',
    values: { GridRangeColorScheme: 'FF_Blues' },
  },
  THEME_HEATMAP: {
    title: 'THEME_HEATMAP',
    icon: 'heatmap',
    create: 'createHeatMap',
    values: { KernelRadius: '40', FuzzyDegree: '0.8', Intensity: '0.1', ColorType: 'ZA_Insights' },
    refused: 'CREATE_THEME_FAILED',
  },
} satisfies Record<string, NewTheme>

/** How a thematic layer is called here, by the code that the engine has for it. */
const kindsByCode = {
  [ThemeType.UNIQUE]: 'THEME_UNIQUE_STYLE',
  [ThemeType.RANGE]: 'THEME_RANGE_STYLE',
  [ThemeType.LABEL]: 'THEME_UNIFY_LABEL',
  [ThemeType.LABELUNIQUE]: 'THEME_UNIQUE_LABEL',
  [ThemeType.LABELRANGE]: 'THEME_RANGE_LABEL',
  [ThemeType.GRAPH]: 'THEME_GRAPH_STYLE',
  [ThemeType.DOTDENSITY]: 'THEME_DOT_DENSITY',
  [ThemeType.GRADUATEDSYMBOL]: 'THEME_GRADUATED_SYMBOL',
  [ThemeType.GRIDUNIQUE]: 'THEME_GRID_UNIQUE',
  [ThemeType.GRIDRANGE]: 'THEME_GRID_RANGE',
} as const

export type ThemeKind = (typeof kindsByCode)[keyof typeof kindsByCode] | 'THEME_HEATMAP'

/** Nothing for a layer without a theme. */
export const kindOf = ({ themeType = 0, isHeatmap }: Partial<LayerRecord>): ThemeKind | undefined =>
  isHeatmap ? 'THEME_HEATMAP' : (kindsByCode as Partial<Record<number, ThemeKind>>)[themeType]
