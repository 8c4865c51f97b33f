/*
 * Lists the fields of a dataset in a table and lets the user add, change or remove them. A tap on
 * a row makes that field the chosen one, which editing and removing work on and which the form
 * also gets as its template. Adding and changing run through the form, which calls back into this
 * component; removing goes straight to the dataset. After a successful change of any of these
 * kinds the choice is cleared, the fields are read again and the caller is told.
 */
import { useEffect, useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import {
  type Dataset,
  type DatasetVector,
  type FieldEntry,
  FieldType,
  type NewField,
} from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle } from '@/components'
import { look } from '@/components/look'
import { letters } from '@/platform/letters'
import { usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { LayerAttributeAdd, type LayerAttributeAddHandle } from '../layers/fields/LayerAttributeAdd'
import { vectorOf } from './datasources'
import { texts } from './texts'
import { whileLoading } from './whileLoading'

/**
 * Display names for the engine's field types. The first entry that holds the type wins, and two
 * entries may share a name: INT32 and DOUBLE both show as 数值. A type in none of them falls back to
 * 未知属性 in the columns below.
 */
const kinds: [name: string, ...types: number[]][] = [
  ['文本', FieldType.WTEXT, FieldType.CHAR, FieldType.TEXT],
  ['数值', FieldType.BYTE, FieldType.INT16, FieldType.INT32, FieldType.INT64, FieldType.LONGBINARY],
  ['数值', FieldType.SINGLE, FieldType.DOUBLE],
  ['布尔', FieldType.BOOLEAN],
  ['日期', FieldType.DATETIME],
]
/**
 * Header and cells are both drawn from this list, so a column added here appears in both, in the
 * same place. The titles serve as React keys and must stay unique.
 */
const columns: [title: string, text: (field: FieldEntry) => string][] = [
  ['名称', ({ name }) => name],
  ['别名', ({ caption }) => caption],
  ['类型', ({ type }) => kinds.find(([, ...types]) => types.includes(type))?.[0] ?? '未知属性'],
  ['长度', ({ length }) => String(length)],
  ['缺省值', ({ defaultValue }) => String(defaultValue ?? '')],
  ['必填', ({ isRequired }) => (isRequired ? '是' : '否')],
]

/** The fields of a dataset: they can be added, changed and removed. */
export function LayerAttributeEdit() {
  const { dataset, callBack } = usePageParams<{ dataset: Dataset | DatasetVector; callBack?(): void }>()
  const [fields, setFields] = useState<FieldEntry[]>([])
  const [chosen, setChosen] = useState<FieldEntry>()
  const frame = useRef<ContainerHandle>(null)
  const form = useRef<LayerAttributeAddHandle>(null)

  // Resolved anew for each operation instead of being kept in state. It may give nothing, which is
  // why the calls on it are optional and their results are compared with true.
  const vector = () => vectorOf(dataset)
  // Used for the first load and by refresh. If no fields come back, the list shown before stays
  // and a message appears.
  const read = () =>
    whileLoading(frame, async () => {
      const found = await (await vector())?.getFieldInfos()
      if (found) setFields(found.map(({ fieldInfo }) => fieldInfo))
      else Toast.show(texts.notRead)
    })
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, and after each change
  useEffect(() => void read(), [])
  async function refresh() {
    // The chosen entry is a copy of the state before the change, perhaps of a field that is now
    // renamed or gone, so it is dropped before reading.
    setChosen(undefined)
    await read()
    callBack?.()
  }

  // The result goes back to the form that called. Unlike change and remove, this shows no message
  // of its own.
  async function add(field: NewField) {
    const isAdded = (await (await vector())?.addFieldInfo(field)) === true
    if (isAdded) await refresh()
    return isAdded
  }
  // The name says which field to change and is passed apart from the new definition. As in add,
  // the form gets the outcome, and a failed change leaves list and choice as they were.
  async function change(name: string, field: NewField) {
    const isChanged = (await (await vector())?.changeFieldInfo(name, field)) === true
    Toast.show(isChanged ? '编辑成功' : '编辑失败')
    if (isChanged) await refresh()
    return isChanged
  }
  function edit() {
    if (!chosen) return Toast.show('请选择一个属性')
    // System fields can be chosen in the table, so both this method and remove have to turn them
    // away before anything reaches the dataset.
    if (chosen.isSystemField) return Toast.show('系统属性无法编辑')
    // Opening with a field edits it, while the add button opens the same form without one.
    form.current?.open(chosen)
  }
  async function remove() {
    if (!chosen) return Toast.show('请选择一个属性')
    if (chosen.isSystemField) return Toast.show('系统属性无法删除')
    // Only true counts as removed. A missing vector gives undefined and is reported as a failure,
    // without a refresh.
    const isRemoved = (await (await vector())?.removeFieldInfo(chosen.name)) === true
    Toast.show(isRemoved ? '删除成功' : '删除失败')
    if (isRemoved) await refresh()
  }

  return (
    <Container ref={frame} headerProps={{ title: '属性' }} showFullInMap>
      <View style={styles.bar}>
        <Button title="添加" onPress={() => form.current?.open()} />
        <Button title="编辑" onPress={edit} />
        <Button title="删除" onPress={() => void remove()} />
      </View>
      <ScrollView horizontal contentContainerStyle={styles.wide}>
        <ScrollView role="table">
          <View role="row" style={styles.row}>
            {columns.map(([title]) => (
              <Text key={title} role="columnheader" style={[styles.cell, styles.head]}>
                {title}
              </Text>
            ))}
          </View>
          {fields.map((field) => (
            <Pressable
              key={field.name}
              role="row"
              aria-label={field.name}
              aria-selected={field.name === chosen?.name}
              onPress={() => setChosen(field)}
              style={[styles.row, field.name === chosen?.name && styles.chosen]}
            >
              {columns.map(([title, text]) => (
                <Text key={title} role="cell" numberOfLines={1} style={styles.cell}>
                  {text(field)}
                </Text>
              ))}
            </Pressable>
          ))}
        </ScrollView>
      </ScrollView>
      <LayerAttributeAdd ref={form} template={chosen} addAttributeField={add} changeAttributeField={change} />
    </Container>
  )
}

const styles = StyleSheet.create({
  bar: { padding: 12, gap: 12, flexDirection: 'row', justifyContent: 'center' },
  wide: { minWidth: '100%' },
  row: { minHeight: 48, flexDirection: 'row', borderBottomWidth: 1, borderColor: look.line },
  chosen: { backgroundColor: look.held },
  cell: { width: 110, padding: 12, color: look.ink, fontSize: letters(16), textAlign: 'left' },
  head: { color: look.quiet },
})
