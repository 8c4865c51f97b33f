import { useEffect, useState } from 'react'
import { ScrollView } from 'react-native'
import {
  ColorGradientType,
  RangeMode,
  readStyle,
  ThemeRange,
  type ThemeRangeItem,
} from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { commitTheme } from './commitTheme'
import { ownTheme } from './ownTheme'
import { readRows } from './readRows'
import { ExpressionRow, FormButtons, Rows, SchemeRow } from './ThemeRows'
import { type ThemeRow, ThemeTable } from './ThemeTable'
import { hexOf, type ThemeParams } from './themeForm'

type Theme = InstanceType<typeof ThemeRange>
type Item = InstanceType<typeof ThemeRangeItem>
type Mode = (typeof RangeMode)[keyof typeof RangeMode]

function modesOf(): [title: string, mode: Mode][] {
  const { Analyst_Params, Map_Main_Menu } = words()
  return [
    [Analyst_Params.EQUIDISTANT_INTERVAL, RangeMode.EQUALINTERVAL],
    [Analyst_Params.SQUARE_ROOT_INTERVAL, RangeMode.SQUAREROOT],
    [Analyst_Params.STANDARD_DEVIATION_INTERVAL, RangeMode.STDDEVIATION],
    [Analyst_Params.LOGARITHMIC_INTERVAL, RangeMode.LOGARITHM],
    [Analyst_Params.QUANTILE_INTERVAL, RangeMode.QUANTILE],
    [Map_Main_Menu.THEME_MANUAL, RangeMode.CUSTOMINTERVAL],
  ]
}
const first = {
  ...{ expression: 'OVUSERID', scheme: 'YELLOWRED', precision: 1, count: 5 },
  mode: RangeMode.EQUALINTERVAL as Mode,
}

/** Numbers fall into classes, each with a colour. */
export function ThemeRangeView(params: ThemeParams) {
  const { Workspace_Pages, Analyst_Labels, Map_Main_Menu, Map_Layer } = words()
  const [form, setForm] = useState(first)
  const [theme, setTheme] = useState<Theme>()
  const [rows, setRows] = useState<ThemeRow<Item>[]>([])
  const { expression, scheme, mode, count, precision } = form
  const isOwn = mode === RangeMode.CUSTOMINTERVAL

  /** Whatever the form says makes another theme. */
  async function make(next: typeof first) {
    setForm(next)
    const { expression, scheme, mode, count, precision } = next
    const vector = await (await params.layer.getDataset())?.toDatasetVector()
    const code = ColorGradientType[scheme as keyof typeof ColorGradientType]
    const made = vector && (await new ThemeRange().makeDefault(vector, expression, mode, count, code))
    if (!made) return
    await made.setPrecision(precision)
    setTheme(made)
    await read(made)
  }
  async function read(made = theme) {
    if (made) setRows(await readRows<Item>(made, rowOf))
  }
  async function begin() {
    const own = await ownTheme(ThemeRange, params)
    if (!own) return make(first)
    const mode = ((await own.getRangeMode()) ?? first.mode) as Mode
    const length = mode === RangeMode.CUSTOMINTERVAL && (await own.getCustomInterval())
    setForm({
      ...first,
      mode,
      expression: String((await own.getRangeExpression()) ?? ''),
      count: Number(length || (await own.getCount()) || first.count),
      precision: Number((await own.getPrecision()) ?? first.precision),
    })
    setTheme(own)
    await read(own)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => void begin(), [])

  async function confirm() {
    for (const { item, visible, value, caption } of rows) {
      await item.setVisible(visible)
      if (value !== '' && Number.isFinite(Number(value))) await item.setEnd(Number(value))
      if (caption !== undefined) await item.setCaption(caption)
    }
    await commitTheme(params, theme)
  }
  const changeStyle = ({ item }: ThemeRow<Item>) =>
    NavigationService.navigate('ThemeStyle', { ...params, item, cb: () => read() })

  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <Rows>
        <ExpressionRow
          layer={params.layer}
          value={expression}
          choose={(next) => void make({ ...form, expression: next })}
        />
        <Row
          type="radio_group"
          title={Analyst_Labels.INTERVAL_MODE}
          radioColumn={2}
          radioArr={modesOf().map(([title, value]) => ({ title, value }))}
          defaultValue={mode}
          getValue={({ value }) => void make({ ...form, mode: value as Mode })}
        />
        {mode !== RangeMode.STDDEVIATION && (
          <Row
            type="choose_number"
            title={isOwn ? Workspace_Pages.RANGE_LENGTH : Map_Main_Menu.RANGE}
            minValue={isOwn ? 1 : 2}
            maxValue={isOwn ? Number.MAX_SAFE_INTEGER : 32}
            defaultValue={count}
            getValue={(next) => void make({ ...form, count: next })}
          />
        )}
        <Row
          type="choose_number"
          title={Workspace_Pages.RANGE_PRECISION}
          minValue={0.00000001}
          maxValue={10_000_000}
          times={10}
          defaultValue={precision}
          getValue={(next) => void make({ ...form, precision: next })}
        />
        <SchemeRow value={scheme} choose={(next) => void make({ ...form, scheme: next })} />
      </Rows>
      <ThemeTable
        tableHead={[
          Map_Layer.VISIBLE,
          Map_Main_Menu.STYLE,
          Workspace_Pages.RANGE_END,
          Workspace_Pages.CAPTION,
        ]}
        rows={rows}
        change={(index, row) => setRows(rows.with(index, row))}
        changeStyle={changeStyle}
      />
      <FormButtons confirm={confirm} reset={() => void begin()} />
    </ScrollView>
  )
}

async function rowOf(item: Item): Promise<ThemeRow<Item>> {
  const style = await item.getStyle()
  return {
    item,
    visible: (await item.isVisible()) === true,
    color: hexOf(style && (await readStyle(style)).getFillForeColor()),
    value: String((await item.getEnd()) ?? ''),
    caption: String((await item.getCaption()) ?? ''),
  }
}
