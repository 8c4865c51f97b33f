/*
 * Edits the theme that sorts numbers into coloured classes. Two states work together: `wanted`
 * holds what the user asked of the form, and `found` holds the theme with the table rows read from
 * it. Changing the form makes a new theme and new rows, while changing a row touches only the
 * table. Confirming writes the rows into the theme's items and commits it.
 */
import { useState } from 'react'
import { ScrollView } from 'react-native'
import {
  ColorGradientType,
  type GeoStyle,
  RangeMode,
  ThemeRange,
  type ThemeRangeItem,
} from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { commitTheme } from './commitTheme'
import { ownTheme } from './ownTheme'
import { readRows } from './readRows'
import { ExpressionRow, FormButtons, Rows, SchemeRow } from './ThemeRows'
import { type ThemeRow, ThemeTable } from './ThemeTable'
import { hexOf, type ThemeParams } from './themeForm'

type Item = InstanceType<typeof ThemeRangeItem>
type Mode = (typeof RangeMode)[keyof typeof RangeMode]

/**
 * A function, so that the titles are looked up at each render and not once when the module loads.
 */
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
/**
 * `count` has two meanings: the number of classes, or the length of one class when the mode is
 * `CUSTOMINTERVAL`.
 */
const first = {
  ...{ expression: 'OVUSERID', scheme: 'YELLOWRED', precision: 1, count: 5 },
  mode: RangeMode.EQUALINTERVAL as Mode,
}

type Form = typeof first

/**
 * For a custom interval of length 100, `count` becomes 100. In other modes `length` is false, so a
 * theme with 7 classes gives 7. A result of 0 falls through to the next source, in the end to 5.
 * The scheme isn't read from the theme and remains the start value.
 */
async function formOf(theme: InstanceType<typeof ThemeRange>): Promise<Form> {
  const mode = ((await theme.getRangeMode()) ?? first.mode) as Mode
  const length = mode === RangeMode.CUSTOMINTERVAL && (await theme.getCustomInterval())
  return {
    ...first,
    mode,
    expression: String((await theme.getRangeExpression()) ?? ''),
    count: Number(length || (await theme.getCount()) || first.count),
    precision: Number((await theme.getPrecision()) ?? first.precision),
  }
}
/**
 * Gives nothing when the layer has no vector dataset, and the table then stays empty. The
 * precision isn't among the arguments of `makeDefault`, so it is set on the finished theme.
 */
async function themeOf(layer: ThemeParams['layer'], { expression, scheme, mode, count, precision }: Form) {
  const vector = await (await layer.getDataset())?.toDatasetVector()
  const code = ColorGradientType[scheme as keyof typeof ColorGradientType]
  const made = vector && (await new ThemeRange().makeDefault(vector, expression, mode, count, code))
  await made?.setPrecision(precision)
  return made
}

/** Numbers fall into classes, each with a colour. */
export function ThemeRangeView(params: ThemeParams) {
  const { Workspace_Pages, Analyst_Labels, Map_Main_Menu, Map_Layer } = words()
  /** Whatever the form says makes another theme. As long as it says nothing, the layer's own one shows. */
  const [wanted, want] = useState<{ form?: Form }>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: the layer stays the same
  const [found, , setFound] = useRead(async () => {
    const own = wanted.form ? undefined : await ownTheme(ThemeRange, params)
    const form = wanted.form ?? (own ? await formOf(own) : first)
    const theme = own ?? (await themeOf(params.layer, form))
    return { form, theme, rows: theme ? await readRows<Item>(theme, rowOf) : [] }
  }, [wanted])
  const { theme, rows = [] } = found ?? {}
  // The wanted form comes first, so the controls show a change at once while its theme is still
  // being made.
  const form = wanted.form ?? found?.form ?? first
  const { expression, scheme, mode, count, precision } = form
  const isOwn = mode === RangeMode.CUSTOMINTERVAL
  // The new object makes the read above run again. The rows are then those of another theme, and
  // entries made in the table before are gone.
  const make = (changes: Partial<Form>) => want({ form: { ...form, ...changes } })
  const setRows = (next: ThemeRow<Item>[]) => setFound((last) => last && { ...last, rows: next })

  // `Number('')` is 0, so an empty end is checked for apart; otherwise it would set the class end
  // to 0. An end such as "12a" gives NaN and is skipped too, which leaves the item's former end,
  // while "250" is written as 250. An empty caption is written, and only an undefined one is
  // skipped.
  async function confirm() {
    for (const { item, visible, value, caption } of rows) {
      await item.setVisible(visible)
      if (value !== '' && Number.isFinite(Number(value))) await item.setEnd(Number(value))
      if (caption !== undefined) await item.setCaption(caption)
    }
    await commitTheme(params, theme)
  }
  // The style page gets the item itself. Its callback reads the rows from the theme again, so that
  // the table shows the new colour.
  const changeStyle = ({ item }: ThemeRow<Item>) =>
    NavigationService.navigate('ThemeStyle', {
      ...params,
      item,
      cb: async () => theme && setRows(await readRows<Item>(theme, rowOf)),
    })

  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <Rows>
        <ExpressionRow
          layer={params.layer}
          value={expression}
          choose={(next) => make({ expression: next })}
        />
        <Row
          type="radio_group"
          title={Analyst_Labels.INTERVAL_MODE}
          radioColumn={2}
          radioArr={modesOf().map(([title, value]) => ({ title, value }))}
          defaultValue={mode}
          getValue={({ value }) => make({ mode: value as Mode })}
        />
        {mode !== RangeMode.STDDEVIATION && (
          <Row
            type="choose_number"
            title={isOwn ? Workspace_Pages.RANGE_LENGTH : Map_Main_Menu.RANGE}
            minValue={isOwn ? 1 : 2}
            maxValue={isOwn ? Number.MAX_SAFE_INTEGER : 32}
            value={count}
            getValue={(next) => make({ count: next })}
          />
        )}
        <Row
          type="choose_number"
          title={Workspace_Pages.RANGE_PRECISION}
          minValue={0.00000001}
          maxValue={10_000_000}
          times={10}
          value={precision}
          getValue={(next) => make({ precision: next })}
        />
        <SchemeRow value={scheme} choose={(next) => make({ scheme: next })} />
      </Rows>
      <ThemeTable
        tableHead={[
          Map_Layer.VISIBLE,
          Map_Main_Menu.STYLE,
          Workspace_Pages.RANGE_END,
          Workspace_Pages.CAPTION,
        ]}
        rows={rows}
        isNumeric
        change={(index, row) => setRows(rows.with(index, row))}
        changeStyle={changeStyle}
      />
      <FormButtons confirm={confirm} reset={() => want({})} />
    </ScrollView>
  )
}

/**
 * Numbers become text because the table edits text. A missing end becomes an empty string, which
 * `confirm` leaves unwritten.
 */
const rowOf = async (item: Item, style?: GeoStyle) => ({
  color: hexOf(style?.getFillForeColor()),
  value: String((await item.getEnd()) ?? ''),
  caption: String((await item.getCaption()) ?? ''),
})
