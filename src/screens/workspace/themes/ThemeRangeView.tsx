/*
 * Edits a theme that sorts numbers into classes and gives them colours. A change to the form
 * builds a new default theme from the dataset at once, and its items are read into table rows; an
 * existing theme is loaded without rebuilding it. Edits in the table live only in the rows until
 * confirm writes them to the items and commits the theme. Form, theme and rows therefore have to
 * follow each other: the rows hold items of the theme in state.
 */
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

const modes: [string, Mode][] = [
  ['等距分段', RangeMode.EQUALINTERVAL],
  ['平方根分段', RangeMode.SQUAREROOT],
  ['标准差分段', RangeMode.STDDEVIATION],
  ['对数分段', RangeMode.LOGARITHM],
  ['等计数分段', RangeMode.QUANTILE],
  ['自定义分段', RangeMode.CUSTOMINTERVAL],
]
/**
 * The defaults for a layer without a range theme. The colour scheme also stays at this value when
 * an existing theme is loaded, since begin doesn't read one from it.
 */
const first = {
  ...{ expression: 'OVUSERID', scheme: 'YELLOWRED', precision: 1, count: 5 },
  mode: RangeMode.EQUALINTERVAL as Mode,
}

/** Numbers fall into classes, each with a colour. */
export function ThemeRangeView(params: ThemeParams) {
  const [form, setForm] = useState(first)
  const [theme, setTheme] = useState<Theme>()
  const [rows, setRows] = useState<ThemeRow<Item>[]>([])
  const { expression, scheme, mode, count, precision } = form
  // In this mode count means the length of one class instead of the number of classes, so its
  // title and limits change below.
  const isOwn = mode === RangeMode.CUSTOMINTERVAL

  /** Whatever the form says makes another theme. */
  async function make(next: typeof first) {
    // Set before the slow work, so the inputs show the choice at once. If no theme can be made,
    // the form keeps it while the former theme and rows stay.
    setForm(next)
    const { expression, scheme, mode, count, precision } = next
    const vector = await (await params.layer.getDataset())?.toDatasetVector()
    // The form holds the name of the scheme, and the engine takes the value filed under that name.
    const code = ColorGradientType[scheme as keyof typeof ColorGradientType]
    const made = vector && (await new ThemeRange().makeDefault(vector, expression, mode, count, code))
    if (!made) return
    // Precision isn't an argument of makeDefault, so it is set afterwards, yet before the rows are
    // read.
    await made.setPrecision(precision)
    setTheme(made)
    await read(made)
  }
  // Callers that have just set a theme pass it in, because the state of this render still holds
  // the former one.
  async function read(made = theme) {
    if (made) setRows(await readRows<Item>(made, rowOf))
  }
  async function begin() {
    const own = await ownTheme(ThemeRange, params)
    if (!own) return make(first)
    const mode = ((await own.getRangeMode()) ?? first.mode) as Mode
    // False in the other modes, so the count below falls through to the theme's own. A custom
    // interval of 250 gives count 250; an equal interval theme with 7 classes gives 7; if neither
    // yields a number above zero, it is 5.
    const length = mode === RangeMode.CUSTOMINTERVAL && (await own.getCustomInterval())
    setForm({
      ...first,
      mode,
      expression: String((await own.getRangeExpression()) ?? ''),
      count: Number(length || (await own.getCount()) || first.count),
      precision: Number((await own.getPrecision()) ?? first.precision),
    })
    // The theme is taken over as it is. Going through make here would replace its classes and
    // styles by defaults.
    setTheme(own)
    await read(own)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => void begin(), [])

  async function confirm() {
    for (const { item, visible, value, caption } of rows) {
      await item.setVisible(visible)
      // The text may be empty or half typed. The empty check is needed because Number('') is 0,
      // which would pass as a limit. Input such as "12a" gives NaN and is skipped too, and the
      // item keeps its end.
      if (value !== '' && Number.isFinite(Number(value))) await item.setEnd(Number(value))
      // Undefined leaves the caption alone, while an empty text is written and clears it.
      if (caption !== undefined) await item.setCaption(caption)
    }
    await commitTheme(params, theme)
  }
  // The style page works on the item itself, so the rows are read again to show its new colour.
  // The arrow function keeps arguments of the callback from being taken for a theme.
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
          title="分段方法"
          radioColumn={2}
          radioArr={modes.map(([title, value]) => ({ title, value }))}
          defaultValue={mode}
          getValue={({ value }) => void make({ ...form, mode: value as Mode })}
        />
        {mode !== RangeMode.STDDEVIATION && (
          <Row
            type="choose_number"
            title={isOwn ? '单段长度' : '段数'}
            minValue={isOwn ? 1 : 2}
            maxValue={isOwn ? Number.MAX_SAFE_INTEGER : 32}
            defaultValue={count}
            getValue={(next) => void make({ ...form, count: next })}
          />
        )}
        <Row
          type="choose_number"
          title="分段舍入精度"
          minValue={0.00000001}
          maxValue={10_000_000}
          times={10}
          defaultValue={precision}
          getValue={(next) => void make({ ...form, precision: next })}
        />
        <SchemeRow value={scheme} choose={(next) => void make({ ...form, scheme: next })} />
      </Rows>
      <ThemeTable
        tableHead={['可见', '风格', '段值', '标题']}
        rows={rows}
        change={(index, row) => setRows(rows.with(index, row))}
        changeStyle={changeStyle}
      />
      <FormButtons confirm={confirm} reset={() => void begin()} />
    </ScrollView>
  )
}

/**
 * Turns an item into plain values that the table can edit. The item is kept beside them, as
 * changeStyle and confirm need it to write back. Missing ends and captions become empty text, and
 * only a clear true counts as visible.
 */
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
