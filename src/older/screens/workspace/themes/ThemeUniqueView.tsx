/*
 * Edits a theme in which each value of an expression has its own colour. The read starts from a
 * copy of the layer's own theme, or makes a default one from the dataset when there is none or
 * when another expression or scheme was chosen. The theme and its table rows are then kept
 * together in one state. Colours and added or removed classes go into that theme at once, while
 * switches and typed values wait in the rows until `confirm` writes them to the items and passes
 * the theme to `commitTheme`.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { ColorGradientType, GeoStyle, heldStyle, ThemeUnique, ThemeUniqueItem } from '@/bridge/EngineBridge'
import { Button, CustomInputDialog, type CustomInputDialogHandle } from '@/components'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { commitTheme } from './commitTheme'
import { ownTheme } from './ownTheme'
import { readRows } from './readRows'
import { ExpressionRow, FormButtons, Rows, SchemeRow } from './ThemeRows'
import { type ThemeRow, ThemeTable } from './ThemeTable'
import { hexOf, partsOf, type ThemeParams } from './themeForm'

type Item = InstanceType<typeof ThemeUniqueItem>

/**
 * The choices to begin with. The scheme has to be a key of ColorGradientType, because `themeOf`
 * looks its code up there.
 */
const first = { expression: 'OVUSERID', scheme: 'YELLOWRED' }

/**
 * Gives undefined when there is no vector dataset or the expression is empty. The table then stays
 * without rows.
 */
async function themeOf(layer: ThemeParams['layer'], { expression, scheme }: typeof first) {
  const vector = await (await layer.getDataset())?.toDatasetVector()
  const code = ColorGradientType[scheme as keyof typeof ColorGradientType]
  return vector && expression ? new ThemeUnique().makeDefault(vector, expression, code) : undefined
}

/** Each value has a colour of its own. */
export function ThemeUniqueView(params: ThemeParams) {
  const { Workspace_Pages, Workspace_Tools, Prompt, Analyst_Labels, Map_Main_Menu, Map_Layer } = words()
  // An index into the rows. It is cleared whenever they are read anew, since the same index could
  // then mean another class.
  const [selected, setSelected] = useState<number>()
  const value = useRef<CustomInputDialogHandle>(null)
  // The function is handed over as the initial state, so React calls it for the first render and
  // keeps the result. Later renders share it, which a plain call here would not achieve.
  const [once] = useState(oneAtATime)

  /** Another field or other colours make another theme. Until they are chosen, the layer's own one shows. */
  const [wanted, want] = useState<{ form?: typeof first }>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: the layer stays the same
  const [found, , setFound] = useRead(async () => {
    // `want` gets a new object each time, so even `want({})` from the reset button starts this
    // read again and brings the layer's own theme back.
    const own = wanted.form ? undefined : await ownTheme(ThemeUnique, params)
    const expression = own && String((await own.getUniqueExpression()) ?? '')
    // A chosen form is taken whole. Otherwise the own theme's expression replaces the default: an
    // expression of 'NAME' gives { expression: 'NAME', scheme: 'YELLOWRED' }.
    const form = wanted.form ?? { ...first, ...(own && { expression }) }
    const theme = own ?? (await themeOf(params.layer, form))
    setSelected(undefined)
    return { form, theme, rows: theme ? await readRows<Item>(theme, rowOf) : [] }
  }, [wanted])
  const { theme, rows = [] } = found ?? {}
  // The newest choice comes first, so the two rows at the top show it while its theme is still
  // being made.
  const { expression, scheme } = wanted.form ?? found?.form ?? first
  // Keeps the form and the theme beside the new rows, and does nothing as long as no read has
  // succeeded.
  const setRows = (next: ThemeRow<Item>[]) => setFound((last) => last && { ...last, rows: next })
  /** After values were added or removed. */
  async function showAgain() {
    setSelected(undefined)
    if (theme) setRows(await readRows<Item>(theme, rowOf))
  }

  /** True closes the dialog. */
  async function add(text: string): Promise<boolean> {
    const item = await new ThemeUniqueItem().createObj()
    // The value has to be on the item before the theme takes it, since the theme compares values
    // when adding.
    await item?.setUnique(text)
    const place = item && (await theme?.add(item))
    // A place of 0 or more means that it was added. With 4 the table is read again and the dialog
    // closes; with -1 the value exists already, and with undefined the adding failed, so both
    // leave the dialog open for another try.
    const isAdded = typeof place === 'number' && place >= 0
    Toast.show(isAdded ? Prompt.ADD_SUCCESS : place === -1 ? Workspace_Pages.VALUE_EXISTS : Prompt.ADD_FAILED)
    if (isAdded) await showAgain()
    return isAdded
  }
  async function remove() {
    if (selected === undefined) return Toast.show(Workspace_Tools.CHOOSE_OBJECT_FIRST)
    // Compared with true, so that a missing theme, which gives undefined, counts as a failure too.
    if ((await theme?.remove(selected)) !== true) return Toast.show(Prompt.FAILED_TO_DELETE)
    await showAgain()
    Toast.show(Prompt.DELETED_SUCCESS)
  }
  // `with` copies the array, so the rows in the state are not changed in place and React sees a
  // new value.
  const change = (index: number, row: ThemeRow<Item>) => setRows(rows.with(index, row))
  const changeStyle = (row: ThemeRow<Item>, index: number) =>
    NavigationService.navigate('ColorPickerPage', {
      defaultColor: row.color,
      // Line and fill get the same colour, as the table has one colour for each class and `rowOf`
      // reads it from the line. The item is changed first, and the row follows once that has
      // worked.
      async cb(color: string) {
        const style = new GeoStyle()
        style.setLineColor(...partsOf(color))
        style.setFillForeColor(...partsOf(color))
        await row.item.setStyle(await heldStyle(style))
        change(index, { ...row, color })
      },
    })
  async function confirm() {
    if (!expression) return Toast.show(Workspace_Pages.CHOOSE_EXPRESSION)
    // The items have to carry the edits before the theme goes to the map below. They are written
    // one after another.
    for (const { item, visible, value: unique } of rows) {
      await item.setVisible(visible)
      await item.setUnique(unique)
    }
    await commitTheme(params, theme)
  }

  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <Rows>
        <ExpressionRow
          layer={params.layer}
          value={expression}
          choose={(next) => want({ form: { scheme, expression: next } })}
        />
        <SchemeRow value={scheme} choose={(next) => want({ form: { expression, scheme: next } })} />
      </Rows>
      <View style={styles.bar}>
        <Button
          title={Analyst_Labels.ADD}
          onPress={() =>
            value.current?.setDialogVisible(true, { title: Workspace_Pages.UNIQUE_VALUE, confirmAction: add })
          }
        />
        <Button title={Prompt.DELETE} onPress={() => void once(remove)} />
      </View>
      <ThemeTable
        tableHead={[Map_Layer.VISIBLE, Map_Main_Menu.STYLE, Workspace_Pages.UNIQUE_VALUE]}
        rows={rows}
        selected={selected}
        selectRow={setSelected}
        change={change}
        changeStyle={changeStyle}
      />
      <FormButtons confirm={confirm} reset={() => want({})} />
      <CustomInputDialog ref={value} />
    </ScrollView>
  )
}

/**
 * Supplies the part of a row that depends on the kind of theme. A class without a style appears
 * white, and one without a value gets an empty text.
 */
const rowOf = async (item: Item, style?: GeoStyle) => ({
  color: hexOf(style?.getLineColor()),
  value: String((await item.getUnique()) ?? ''),
})

const styles = StyleSheet.create({ bar: { gap: 12, flexDirection: 'row', justifyContent: 'center' } })
