/*
 * Leads from a kind of thematic map to a finished layer. The way starts from a layer, a dataset or
 * a file, passes the list of fields if the kind needs one, and ends in `make`, which calls the
 * engine and makes the result the current layer. What is chosen on the way travels in the actions
 * of the rows; only the starting layer, the list of datasets and the ticked fields are kept in the
 * toolbar's data. Callers that already know dataset and field join at the end, without any list.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { EngineType, type LayerRecord, OMap, OThemeCartography } from '@/bridge/EngineBridge'
import { Const } from '@/constants/Const'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { newestLayer } from '@/screens/layers/newestLayer'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { getLayers, setCurrentLayer, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { datasetTitle } from '../../../datasetTitle'
import { isDrawnSource } from '../../../isDrawnSource'
import type { SelectList, ToolbarButton, ToolbarItem } from '../../FunctionModule'
import type { ToolbarListSection, ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { datasourceRows } from '../addData/addList'
import { haveThemed, tell } from './themeEngine'
import { type FieldSource, type ThemeField, themeFields } from './themeFields'
import { gridTypes, type NewTheme, newThemes } from './themeKinds'

/** What the tool remembers on the way to a new theme. */
export interface CreationNotes {
  /** The layer to make it from. Without one a dataset is chosen. */
  currentLayer: LayerRecord
  /**
   * Stored when the datasets are listed, so that the list can come back without asking the engine
   * again.
   */
  datasets: readonly ToolbarListSection[]
  /** Title of the section → ticked fields of a graph. */
  selectList: SelectList
}

const notes = () => ToolbarDispatcher.getData<CreationNotes>()

/** The kinds of thematic map. A tap leads to what it can be made from. */
export function createTable(): ToolbarItem[] {
  const { themeType } = getThemeAssets()
  return Object.entries<NewTheme>(newThemes).map(([key, theme]) => ({
    key,
    title: words().Map_Main_Menu[theme.title],
    image: themeType[theme.icon],
    action: () => begin(theme),
  }))
}

function begin(theme: NewTheme): unknown {
  const { currentLayer } = notes()
  // A layer is of use only to a kind that takes a field or can be made straight from a layer. For
  // others, and without a layer, a dataset is chosen. This also makes sure that `createByLayer` is
  // there in the last line.
  if (!currentLayer || (!theme.field && !theme.createByLayer)) return showDatasets(theme)
  if (theme.field) return showFields(theme, { layer: currentLayer.name })
  return make(theme, theme.createByLayer!, { LayerName: currentLayer.name })
}

/** The kinds that are made of files whose data the map needn't show. */
const ofFiles = ['THEME_UNIQUE_STYLE', 'THEME_RANGE_STYLE', 'THEME_UNIFY_LABEL']

/** Those kinds. A tap leads to the files. */
export const fileTable = (): ToolbarItem[] =>
  createTable()
    .filter(({ key }) => ofFiles.includes(key))
    .map((item) => ({ ...item, action: () => showFiles(newThemes[item.key as keyof typeof newThemes]) }))

async function showFiles(theme: NewTheme): Promise<void> {
  const { userName } = store.getState().user.currentUser
  const section = async (title: string, folder: string) => {
    // Only files ending in .pqb are kept, as `openFile` opens each with the PQB engine. A row
    // without a path drops out as well.
    const rows = (await datasourceRows(folder)).filter(({ path }) => path?.endsWith('.pqb'))
    return { title, data: rows.map((row) => ({ ...row, action: () => openFile(theme, row) })) }
  }
  const data = [await section(Const.PUBLIC_DATA_SOURCE, accountFolder())]
  // The public folder is always listed. A second section with the user's own folder comes only for
  // a named user other than 'Customer'.
  if (userName && userName !== 'Customer')
    data.push(await section(Const.DATA_SOURCE, accountFolder(userName)))
  await GLOBAL.toolBox?.setVisible(true, ConstToolType.MAP_THEME_START_OPENDS, {
    containerType: 'list',
    data,
    buttons: [ToolbarBtnType.CANCEL],
  })
}

async function openFile(theme: NewTheme, { name: alias = '', path: server = '' }: ToolbarRow): Promise<void> {
  // Has to be done before the datasets are asked for, or those of this file would be missing. The
  // list that follows isn't limited to the file: it covers the other open datasources too.
  await OMap.openDatasource2({ alias, server, engineType: EngineType.PQB })
  await showDatasets(theme)
}

interface Dataset {
  datasetName: string
  datasetType: string
  datasourceName: string
  geoCoordSysType?: string
  prjCoordSysType?: string
}

async function showDatasets(theme: NewTheme): Promise<void> {
  const sources = await OThemeCartography.getAllDatasetNames()
  // There is nothing to tell of drawings.
  const brought = sources.toReversed().filter(({ datasource }) => !isDrawnSource(datasource.alias))
  const datasets = brought
    .map(({ datasource: { alias }, list }) => ({
      title: alias,
      caption: datasourceTitle(alias),
      image: getToolAssets().list.datasource,
      data: list
        .filter(({ datasetType }) => suits(theme, datasetType))
        .map((dataset) => ({ ...describe(dataset, alias), action: () => take(theme, alias, dataset) })),
    }))
    .filter(({ data }) => data.length > 0)
  // Two cases end here. If there are datasources but no dataset suits, the kind's own message is
  // handed over; if there are none besides drawings, only the general one about adding a
  // datasource.
  if (datasets.length === 0)
    return tell(brought.length > 0 ? theme.without : undefined, 'PLEASE_ADD_DATASOURCE_BY_UNIFORM')
  // Must come before `showAgain`, which takes its rows from there.
  ToolbarDispatcher.addData({ datasets })
  await showAgain()
}

/**
 * A kind's own list of types decides alone. Without one, a kind that needs a field takes
 * everything but the grid types, and a kind without a field takes everything.
 */
const suits = ({ datasets, field }: NewTheme, datasetType: string) =>
  datasets ? datasets.includes(datasetType) : !field || !gridTypes.includes(datasetType)

function describe(dataset: Dataset, alias: string) {
  const { datasetName, datasetType, geoCoordSysType, prjCoordSysType } = dataset
  // Both coordinate system types are needed. If either is missing or empty, spreading the result
  // below adds no `info` to the row.
  const info = geoCoordSysType &&
    prjCoordSysType && { infoType: 'dataset' as const, geoCoordSysType, prjCoordSysType }
  return { title: datasetTitle(datasetName, alias), datasetName, datasetType, ...(info && { info }) }
}

/** The datasets once more, for who has looked at the fields of one. */
export const showAgain = () =>
  GLOBAL.toolBox?.setVisible(true, 'MAP_THEME_PARAM_CREATE_DATASETS', {
    containerType: 'list',
    data: notes().datasets ?? [],
    buttons: [ToolbarBtnType.CANCEL],
  })

/**
 * Asks for no more of a dataset than its name, so `createOf` can come in here without a list. A
 * kind with a field goes on to the fields, the others are made at once.
 */
function take(theme: NewTheme, alias: string, { datasetName }: Pick<Dataset, 'datasetName'>): unknown {
  if (theme.field) return showFields(theme, { alias, dataset: datasetName })
  return make(theme, theme.create, { DatasourceAlias: alias, DatasetName: datasetName })
}

async function showFields(theme: NewTheme, source: FieldSource): Promise<void> {
  const { isGraph = false, takesTexts = false, field: key = '' } = theme
  const data = await themeFields(source, takesTexts, (field) => ({
    // `theme.field` is the name under which the engine expects the expression, so it becomes the
    // key: a field 'X' and the expression 'Depth' give { X: 'Depth' } beside the dataset.
    action: () => make(theme, theme.create, { ...targetOf(source, field), [key]: field.expression }),
  }))
  // Starts with nothing ticked, or fields ticked for an earlier graph would get into this one.
  ToolbarDispatcher.addData({ selectList: {} })
  const ready = { type: ToolbarBtnType.TOOLBAR_COMMIT, action: () => makeGraph(theme, source) }
  const isOfLayer = 'layer' in source
  // With a layer this is the first step, so there is only cancelling. With a dataset, the list it
  // was chosen from comes before and can be gone back to.
  const buttons: ToolbarButton[] = [isOfLayer ? ToolbarBtnType.CANCEL : ToolbarBtnType.TOOLBAR_BACK]
  await GLOBAL.toolBox?.setVisible(
    true,
    isOfLayer ? 'MAP_THEME_PARAM_CREATE_EXPRESSION_BY_LAYERNAME' : 'MAP_THEME_PARAM_CREATE_EXPRESSION',
    {
      containerType: isGraph ? 'selectableList' : 'list',
      data,
      buttons: isGraph ? [...buttons, ready] : buttons,
    },
  )
}

type Field = Pick<ThemeField, 'expression' | 'datasourceName' | 'datasetName'>

/** A layer's theme is made of its dataset, which its fields name. */
const datasetOf = ({ datasourceName, datasetName }: Partial<Field>) => ({
  DatasourceAlias: datasourceName,
  DatasetName: datasetName,
})
/**
 * For a layer the names come from the field. Without a field they would both be undefined, so a
 * graph, which has many fields, handles layers on its own.
 */
const targetOf = (source: FieldSource, field: Partial<Field> = {}) =>
  'layer' in source ? datasetOf(field) : { DatasourceAlias: source.alias, DatasetName: source.dataset }

async function makeGraph(theme: NewTheme, source: FieldSource): Promise<void> {
  // Joins the ticks of all sections into one list: { A: ['x', 'y'], B: ['z'] } becomes ['x', 'y',
  // 'z']. With none, a toast asks for fields and the list stays open.
  const GraphExpressions = Object.values(notes().selectList ?? {}).flat()
  if (GraphExpressions.length === 0) return Toast.show(words().Application.CHOOSE_FIELDS)
  if ('layer' in source)
    return make(theme, theme.createByLayer!, { LayerName: source.layer, GraphExpressions })
  return make(theme, theme.create, { ...targetOf(source), GraphExpressions })
}

/** What a caller has chosen for a new theme. */
interface Wanted {
  themeCreateType: string
  themeDatasourceAlias: string
  themeDatasetName: string
}

/**
 * The kind comes from a caller and may be anything. An unknown one, one without a field and a
 * graph, which takes a list instead of a single expression, are all refused before the engine is
 * called.
 */
function makeOfField(kind = '', expression: string, target: object, isOfLayer: boolean): unknown {
  const theme = (newThemes as Partial<Record<string, NewTheme>>)[kind]
  if (!theme?.field || theme.isGraph) return tell(undefined, 'FIELD_ILLEGAL')
  return make(theme, theme.create, { ...target, [theme.field]: expression }, isOfLayer)
}

/** Makes a theme of a dataset's field, without asking for anything. */
export function createThemeByDataset({ expression }: Field, wanted: Partial<Wanted> = {}): unknown {
  const { themeCreateType, themeDatasourceAlias, themeDatasetName } = wanted
  const target = { DatasourceAlias: themeDatasourceAlias, DatasetName: themeDatasetName }
  // Says outright that no layer is the source. Left out, `make` would judge by the starting layer
  // in the toolbar's data, which has no part in this call.
  return makeOfField(themeCreateType, expression, target, false)
}

/** The same for a field of a layer, which names its dataset. */
export const createThemeByLayer = (
  field: Field,
  { themeCreateType }: Pick<Partial<Wanted>, 'themeCreateType'> = {},
): unknown => makeOfField(themeCreateType, field.expression, datasetOf(field), true)

/** The same for a dataset that has no fields, or needs none. */
export const createOf =
  (kind: 'THEME_GRID_UNIQUE' | 'THEME_GRID_RANGE' | 'THEME_HEATMAP') =>
  ({ themeDatasourceAlias, themeDatasetName }: Omit<Wanted, 'themeCreateType'>) =>
    take(newThemes[kind], themeDatasourceAlias, { datasetName: themeDatasetName })

/** The new layer is the current one. */
async function make(
  theme: NewTheme,
  operation: NewTheme['create'],
  target: object,
  isOfLayer = notes().currentLayer !== undefined,
): Promise<void> {
  // Later values win: the kind's defaults first, then those for layers, then what was chosen.
  const own = isOfLayer ? theme.valuesByLayer : {}
  // When the engine refuses, the current layer stays and the toolbox isn't closed, so another
  // choice can be made.
  if (!(await haveThemed(operation, { ...theme.values, ...own, ...target }, theme.refused))) return
  // The layers are fetched anew after the making, since only then is the new one among them.
  await store.dispatch(setCurrentLayer(newestLayer(await store.dispatch(getLayers()))))
  GLOBAL.toolBox?.close()
  if (theme.field) Toast.show(words().Prompt.CREATE_SUCCESSFULLY)
  // Data that weren't on the map before may lie where nobody looks.
  if (!isOfLayer && !(await OMap.getMapDynamicProjection())) GLOBAL.dialog?.setDialogVisible(true)
}
