/*
 * Collects the first half of an interpolation's settings: method, points, field, scale, pixel
 * format, cell size and bounds. Choosing a dataset triggers readPoints, which offers its numeric
 * fields and fills in bounds and a cell size that the user may overwrite. The numbers are held as
 * text in cells and parsed at each render, and missing checks them in order to find the first
 * reason not to go on. When there is none, goOn hands everything to the detail page, where the
 * analysis is started.
 */
import { useState } from 'react'
import { type FieldEntry, FieldType, type InterpolationParams, OMap } from '@/bridge/EngineBridge'
import { Container, PopModalList, TextBtn } from '@/components'
import { useRead } from '@/components/useRead'
import type { LanguagePack } from '@/language'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { pleaseSelect } from '../projection/askToSelect'
import { FormSection } from '../projection/FormFrame'
import { ResultSection, SourceSection } from './AnalysisForm'
import { AnalystItem } from './components/AnalystItem'
import { NumberItem } from './components/NumberItem'
import { isPoints, mayHavePoints, type Source } from './datasets'
import { asItems, isTooFine, methods, pixelFormats, usualCell, widened } from './interpolation'
import { useDatasets } from './useDatasets'

interface InterpolationAnalystViewProps {
  /** The analysis in the menu. It is always the same. */
  type?: string
  title: string
}

type Side = keyof InterpolationParams['bounds']

/**
 * Gives the order of the bounds rows on screen and the label for each side. readPoints walks the
 * same list to fill in the cells.
 */
const sides: readonly [Side, keyof LanguagePack['Analyst_Labels']][] = [
  ['left', 'LEFT'],
  ['bottom', 'DOWN'],
  ['right', 'RIGHT'],
  ['top', 'UP'],
]
const { INT16, INT32, INT64, SINGLE, DOUBLE } = FieldType
/**
 * Sent along with the field query, so that only numeric fields are asked for.
 */
const typeFilter = [INT16, INT32, INT64, SINGLE, DOUBLE]
const isDecimal = ({ type }: FieldEntry) => type === SINGLE || type === DOUBLE

/** Numbers as they were typed. */
type Cells = Record<Side | 'resolution', string>
/**
 * An empty string stands for a number not given yet. It is parsed to NaN below, which keeps the
 * user from going on.
 */
const noCells: Cells = { left: '', bottom: '', right: '', top: '', resolution: '' }

interface Points {
  fields: readonly FieldEntry[]
  /** The chosen one. */
  field?: FieldEntry
  cells: Cells
}
const noPoints: Points = { fields: [], cells: noCells }

/** The numbers that a dataset of points can be worked out from, and how far it reaches. */
async function readPoints({ dataSource, dataSet }: Source): Promise<Points | undefined> {
  // A source can be half chosen, with a datasource but no dataset yet. There is nothing to read
  // then, and the view falls back to noPoints.
  if (!dataSource || !dataSet) return undefined
  const { value: alias, path: server } = dataSource
  const { datasetName } = dataSet
  // Neither query needs the other's answer, so they run side by side. If one is rejected, the
  // whole reading is.
  const [fields, reach] = await Promise.all([
    OMap.getFieldInfos({ alias, server, datasetName }, { typeFilter }),
    OMap.getDatasetBounds({ datasource: alias, dataset: datasetName }),
  ])
  // System fields are no values to interpolate. If no field is left, own[0] is undefined and
  // missing asks for a field.
  const own = (fields ?? []).filter(({ isSystemField }) => !isSystemField)
  // Without an extent the fields can still be offered, but the bounds and the resolution stay
  // empty for the user to type.
  if (!reach) return { fields: own, field: own[0], cells: noCells }
  const bounds = widened(reach)
  // Rounds to six decimals, and Number then drops the trailing zeros: 116.3912345678 is shown as
  // "116.391235" and 12.5 as "12.5", not "12.500000". The usual cell size is worked out from the
  // unrounded bounds.
  const shown = sides.map(([side]) => [side, String(Number(bounds[side].toFixed(6)))])
  return {
    fields: own,
    field: own[0],
    cells: { ...Object.fromEntries(shown), resolution: String(usualCell(bounds)) } as Cells,
  }
}

/** What becomes a grid of values, and how fine that is. */
export function InterpolationAnalystView({ title }: InterpolationAnalystViewProps) {
  const { Analyst_Labels: texts, Analyst_Params, Application, Prompt } = words()
  const form = useDatasets(
    [{ title: texts.SOURCE_DATA, isWanted: mayHavePoints, isSure: isPoints }],
    'Interpolation',
  )
  const [method, setMethod] = useState<(typeof methods)[number]>(methods[0])
  const [scale, setScale] = useState<number | string>(1)
  // Undefined until the user picks a format. Until then the format follows the field, entry 4 of
  // the list for a decimal field and entry 2 otherwise, and changes along with it.
  const [ownFormat, setFormat] = useState<(typeof pixelFormats)[number]>()
  const [source = {}] = form.chosen.sources
  const { dataSource, dataSet } = source
  // biome-ignore lint/correctness/useExhaustiveDependencies: another record of the same dataset changes nothing
  const [points = noPoints, , setPoints] = useRead(
    () => readPoints(source),
    [dataSource?.value, dataSet?.key],
  )
  const { fields, field, cells } = points
  /** Whole numbers would lose what lies behind the point. */
  const pixelFormat = ownFormat ?? pixelFormats[field && isDecimal(field) ? 4 : 2]

  function chooseField() {
    if (fields.length === 0) return Toast.show(Application.NO_DATA)
    // The wheel finds entries by key, so the field's name doubles as one. The rest of the field is
    // copied along, because isDecimal later needs its type.
    const items = fields.map((each) => ({ ...each, key: each.name }))
    form.wheel.current?.ask(items, field?.name, (item) =>
      setPoints((last = noPoints) => ({ ...last, field: item })),
    )
  }
  const chooseMethod = () =>
    form.wheel.current?.ask(asItems(methods), Analyst_Params[method.label], (item) => item && setMethod(item))
  const chooseFormat = () =>
    form.wheel.current?.ask(asItems(pixelFormats), Analyst_Params[pixelFormat.label], setFormat)

  // Number('') would be 0, which passes for a real bound: an empty left with right at 10 would
  // look valid. NaN fails every comparison instead, so an empty cell is noticed in missing.
  const { resolution, ...bounds } = Object.fromEntries(
    Object.entries(cells).map(([key, text]) => [key, text === '' ? Number.NaN : Number(text)]),
  ) as Record<keyof Cells, number>
  // The order matters: datasets come first, then the field, then the numbers. isTooFine is reached
  // only with a positive resolution and bounds that are the right way round.
  function missing(): string | undefined {
    const datasets = form.missing()
    if (datasets) return datasets
    if (!field) return pleaseSelect(texts.INTERPOLATION_FIELD)
    // Written as a negated comparison so that NaN is caught as well; resolution <= 0 would be
    // false for it and let an empty cell through. The bounds are checked in the same way.
    if (!(resolution > 0)) return Prompt.PLEASE_ENTER + texts.RESOLUTION
    if (!(bounds.left < bounds.right && bounds.bottom < bounds.top))
      return Prompt.PLEASE_ENTER + texts.INTERPOLATION_BOUNDS
    return isTooFine(bounds, resolution) ? `${Application.CELLS_TOO_SMALL} ${texts.RESOLUTION}` : undefined
  }
  const reason = missing()
  // Tells the reason if the button is pressed too early. Past that check a field is certain, which
  // the assertion on field below relies on.
  function goOn() {
    if (reason) return Toast.show(reason)
    const { inputs, result } = form.orders()
    // An empty, unreadable or zero scale goes on as 1. Resolution and bounds are passed as parsed
    // numbers, not as the text in cells.
    NavigationService.navigate('InterpolationAnalystDetailView', {
      ...{ method: method.label, source: inputs[0]!, result, field: field!.name },
      ...{ scale: Number(scale) || 1, pixelFormat: pixelFormat.value, resolution, bounds },
    })
  }

  const next = <TextBtn btnText={texts.NEXT} btnClick={goOn} isReady={reason === undefined} />
  // Typing replaces one cell and keeps the others and the chosen field, even when the record has
  // changed since this render.
  const number = (key: keyof Cells, label: keyof typeof texts) => (
    <NumberItem
      key={key}
      title={texts[label]}
      value={cells[key]}
      onChange={(text) =>
        setPoints((last = noPoints) => ({ ...last, cells: { ...last.cells, [key]: text } }))
      }
    />
  )
  return (
    <Container scrollable headerProps={{ title, headerOnTop: true, headerRight: next }}>
      <AnalystItem
        title={texts.INTERPOLATION_METHOD}
        value={Analyst_Params[method.label]}
        onPress={chooseMethod}
      />
      <SourceSection form={form}>
        <AnalystItem title={texts.INTERPOLATION_FIELD} value={field?.name} onPress={chooseField} />
        <AnalystItem
          title={texts.SCALE_FACTOR}
          rightType="number_counter"
          rightProps={{ type: 'input', minValue: 1, maxValue: 10 }}
          value={scale}
          onChange={setScale}
        />
      </SourceSection>
      <ResultSection form={form}>
        {number('resolution', 'RESOLUTION')}
        <AnalystItem
          title={texts.PIXEL_FORMAT}
          value={Analyst_Params[pixelFormat.label]}
          onPress={chooseFormat}
        />
      </ResultSection>
      <FormSection title={texts.INTERPOLATION_BOUNDS}>
        {sides.map(([side, label]) => number(side, label))}
      </FormSection>
      <PopModalList ref={form.wheel} />
    </Container>
  )
}
