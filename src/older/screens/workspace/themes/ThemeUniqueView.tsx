import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import {
  ColorGradientType,
  GeoStyle,
  heldStyle,
  readStyle,
  ThemeUnique,
  ThemeUniqueItem,
} from '@/bridge/EngineBridge'
import { Button, CustomInputDialog, type CustomInputDialogHandle } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { commitTheme } from './commitTheme'
import { ownTheme } from './ownTheme'
import { readRows } from './readRows'
import { ExpressionRow, FormButtons, Rows, SchemeRow } from './ThemeRows'
import { type ThemeRow, ThemeTable } from './ThemeTable'
import { hexOf, partsOf, type ThemeParams } from './themeForm'

type Theme = InstanceType<typeof ThemeUnique>
type Item = InstanceType<typeof ThemeUniqueItem>

const first = { expression: 'OVUSERID', scheme: 'YELLOWRED' }

/** Each value has a colour of its own. */
export function ThemeUniqueView(params: ThemeParams) {
  const { Workspace_Pages, Workspace_Tools, Prompt, Analyst_Labels, Map_Main_Menu, Map_Layer } = words()
  const [{ expression, scheme }, setForm] = useState(first)
  const [theme, setTheme] = useState<Theme>()
  const [rows, setRows] = useState<ThemeRow<Item>[]>([])
  const [selected, setSelected] = useState<number>()
  const value = useRef<CustomInputDialogHandle>(null)

  async function show(next?: Theme) {
    if (!next) return
    setTheme(next)
    setSelected(undefined)
    setRows(await readRows<Item>(next, rowOf))
  }
  /** Another field or other colours make another theme. */
  async function make(next: typeof first) {
    setForm(next)
    const vector = await (await params.layer.getDataset())?.toDatasetVector()
    const code = ColorGradientType[next.scheme as keyof typeof ColorGradientType]
    if (vector && next.expression)
      await show(await new ThemeUnique().makeDefault(vector, next.expression, code))
  }
  async function begin() {
    const own = await ownTheme(ThemeUnique, params)
    if (!own) return make(first)
    setForm({ ...first, expression: String((await own.getUniqueExpression()) ?? '') })
    await show(own)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => void begin(), [])

  /** True closes the dialog. */
  async function add(text: string): Promise<boolean> {
    const item = await new ThemeUniqueItem().createObj()
    await item?.setUnique(text)
    const place = item && (await theme?.add(item))
    const isAdded = typeof place === 'number' && place >= 0
    Toast.show(isAdded ? Prompt.ADD_SUCCESS : place === -1 ? Workspace_Pages.VALUE_EXISTS : Prompt.ADD_FAILED)
    if (isAdded) await show(theme)
    return isAdded
  }
  async function remove() {
    if (selected === undefined) return Toast.show(Workspace_Tools.CHOOSE_OBJECT_FIRST)
    if ((await theme?.remove(selected)) !== true) return Toast.show(Prompt.FAILED_TO_DELETE)
    await show(theme)
    Toast.show(Prompt.DELETED_SUCCESS)
  }
  const change = (index: number, row: ThemeRow<Item>) => setRows(rows.with(index, row))
  const changeStyle = (row: ThemeRow<Item>, index: number) =>
    NavigationService.navigate('ColorPickerPage', {
      defaultColor: row.color,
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
          choose={(next) => void make({ scheme, expression: next })}
        />
        <SchemeRow value={scheme} choose={(next) => void make({ expression, scheme: next })} />
      </Rows>
      <View style={styles.bar}>
        <Button
          title={Analyst_Labels.ADD}
          onPress={() =>
            value.current?.setDialogVisible(true, { title: Workspace_Pages.UNIQUE_VALUE, confirmAction: add })
          }
        />
        <Button title={Prompt.DELETE} onPress={() => void remove()} />
      </View>
      <ThemeTable
        tableHead={[Map_Layer.VISIBLE, Map_Main_Menu.STYLE, Workspace_Pages.UNIQUE_VALUE]}
        rows={rows}
        selected={selected}
        selectRow={setSelected}
        change={change}
        changeStyle={changeStyle}
      />
      <FormButtons confirm={confirm} reset={() => void begin()} />
      <CustomInputDialog ref={value} />
    </ScrollView>
  )
}

async function rowOf(item: Item): Promise<ThemeRow<Item>> {
  const style = await item.getStyle()
  return {
    item,
    visible: (await item.isVisible()) === true,
    color: hexOf(style && (await readStyle(style)).getLineColor()),
    value: String((await item.getUnique()) ?? ''),
  }
}

const styles = StyleSheet.create({ bar: { gap: 12, flexDirection: 'row', justifyContent: 'center' } })
