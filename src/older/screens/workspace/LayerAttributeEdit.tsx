/*
 * Shows the fields of a dataset as a table in which one can be chosen, and adds, changes or
 * removes fields. The fields are read through vectorOf, and the choice is kept as a name that is
 * looked up in the latest list. Adding and editing share one LayerAttributeAdd form, which calls
 * back into add or change; removing works on the choice directly. After a success the list is read
 * again and the caller is told, and for a change or removal the undo history is emptied before
 * that.
 */
import { useRef, useState } from 'react'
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
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { oneAtATime } from '@/platform/oneAtATime'
import { LayerAttributeAdd, type LayerAttributeAddHandle } from '@/screens/layers/fields/LayerAttributeAdd'
import { clearAttributeHistory, store } from '@/store'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { vectorOf } from './datasources'
import { tellOutcome } from './writeObject'

/** What a field holds, as users say it. */
function kindOf(type: number): string {
  // The words are fetched at each call, so the labels follow the present language.
  const { Workspace_Pages } = words()
  const kinds: [name: string, ...types: number[]][] = [
    [Workspace_Pages.TEXT, FieldType.WTEXT, FieldType.CHAR, FieldType.TEXT],
    [Workspace_Pages.NUMBER, FieldType.BYTE, FieldType.INT16, FieldType.INT32, FieldType.INT64],
    [Workspace_Pages.NUMBER, FieldType.LONGBINARY, FieldType.SINGLE, FieldType.DOUBLE],
    [Workspace_Pages.BOOLEAN, FieldType.BOOLEAN],
    [Workspace_Pages.DATE, FieldType.DATETIME],
  ]
  // The first entry that lists the type gives the label: INT16 is in the second entry and reads as
  // NUMBER, while a type in none of them reads as UNKNOWN_TYPE.
  return kinds.find(([, ...types]) => types.includes(type))?.[0] ?? Workspace_Pages.UNKNOWN_TYPE
}
/**
 * Pairs each title with the function that draws its cell. The heading and the rows both walk this
 * list, so a new column needs one entry here and can't get out of step.
 */
function columnsOf(): [title: string, text: (field: FieldEntry) => string][] {
  const { Map_Attribute, Prompt } = words()
  return [
    [Map_Attribute.NAME, ({ name }) => name],
    [Map_Attribute.ALIAS, ({ caption }) => caption],
    [Map_Attribute.TYPE, ({ type }) => kindOf(type)],
    [Map_Attribute.LENGTH, ({ length }) => String(length)],
    [Map_Attribute.DEFAULT, ({ defaultValue }) => String(defaultValue ?? '')],
    [Map_Attribute.REQUIRED, ({ isRequired }) => (isRequired ? Prompt.YES : Prompt.NO)],
  ]
}

/** Objects know their photos by one field alone. */
const isKept = ({ isSystemField, name }: FieldEntry) => isSystemField || name === 'MediaFilePaths'

interface LayerAttributeEditProps {
  /** Nothing shows without it. */
  dataset?: Dataset | DatasetVector
  /**
   * Runs after a successful add, change or removal, once the fields have been read again.
   */
  callBack?(): void
}

/** The fields of a dataset: they can be added, changed and removed. */
export function LayerAttributeEdit({ dataset, callBack }: LayerAttributeEditProps) {
  const { Workspace_Pages, Prompt, Analyst_Labels, Map_Main_Menu, Map_Label } = words()
  // A name outlasts a new read, whereas the field objects are replaced by it.
  const [chosenName, choose] = useState<string>()
  const frame = useRef<ContainerHandle>(null)
  const form = useRef<LayerAttributeAddHandle>(null)
  // React calls oneAtATime on the first render and keeps its result. One made anew at each render
  // would know nothing of a removal still under way.
  const [once] = useState(oneAtATime)

  const vector = () => vectorOf(dataset)
  const [fields = [], read] = useRead(
    () =>
      whileLoading(frame, async () => {
        const found = await (await vectorOf(dataset))?.getFieldInfos()
        // A missing dataset and a missing answer both end in the error callback below. An empty
        // list is no error and gives an empty table.
        if (!found) throw new Error('The dataset names no fields')
        return found.map(({ fieldInfo }) => fieldInfo)
      }),
    [dataset],
    (error) => tellFailure(Workspace_Pages.NOT_READ, error),
  )
  // Undefined while nothing is chosen or the name is no longer in the list. The form receives it
  // as its template too.
  const chosen = fields.find(({ name }) => name === chosenName)
  async function refresh() {
    // The choice goes before the read, so the buttons can't act on a field that was just renamed
    // or removed.
    choose(undefined)
    await read()
    callBack?.()
  }

  /** Edits that can be undone name their fields. */
  async function refreshChanged() {
    // This has to come before the refresh ends: an undo kept from earlier could write to a field
    // name that is gone. Adding a field leaves the other names alone, so add calls refresh
    // directly.
    await store.dispatch(clearAttributeHistory())
    await refresh()
  }

  async function add(field: NewField) {
    // Comparing with true makes a missing vector, which gives undefined, count as a failure like
    // false.
    const isAdded = (await (await vector())?.addFieldInfo(field)) === true
    if (isAdded) await refresh()
    else await tellOutcome(false, [Prompt.ATTRIBUTE_ADD_SUCCESS, Prompt.ATTRIBUTE_ADD_FAILED], dataset)
    return isAdded
  }
  // The name is the one the field has now, while the new description may carry another.
  async function change(name: string, field: NewField) {
    const isChanged = (await (await vector())?.changeFieldInfo(name, field)) === true
    // The first text is for success and the second for failure, an order that remove follows too.
    await tellOutcome(isChanged, [Workspace_Pages.EDITED, Workspace_Pages.NOT_EDITED], dataset)
    if (isChanged) await refreshChanged()
    return isChanged
  }
  // Opens the form with the chosen field, after refusing when there is none or when isKept
  // protects it. The button for adding opens the same form without a field.
  function edit() {
    if (!chosen) return Toast.show(Workspace_Pages.CHOOSE_ATTRIBUTE)
    if (isKept(chosen)) return Toast.show(Workspace_Pages.SYSTEM_NOT_EDITED)
    form.current?.open(chosen)
  }
  async function remove() {
    if (!chosen) return Toast.show(Workspace_Pages.CHOOSE_ATTRIBUTE)
    if (isKept(chosen)) return Toast.show(Workspace_Pages.SYSTEM_NOT_DELETED)
    // The name comes from the render in which the button was pressed, so a later choice doesn't
    // redirect a removal already begun.
    const isRemoved = (await (await vector())?.removeFieldInfo(chosen.name)) === true
    await tellOutcome(isRemoved, [Prompt.DELETED_SUCCESS, Prompt.FAILED_TO_DELETE], dataset)
    if (isRemoved) await refreshChanged()
  }

  const columns = columnsOf()
  return (
    <Container ref={frame} headerProps={{ title: Map_Label.ATTRIBUTE }} showFullInMap>
      <View style={styles.bar}>
        <Button title={Analyst_Labels.ADD} onPress={() => form.current?.open()} />
        <Button title={Map_Main_Menu.EDIT} onPress={edit} />
        <Button title={Prompt.DELETE} onPress={() => void once(remove)} />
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
              aria-selected={field === chosen}
              onPress={() => choose(field.name)}
              style={[styles.row, field === chosen && styles.chosen]}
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

/**
 * Header and rows are separate views and line up only because each cell is 110 wide. Six columns
 * need 660, hence the horizontal scrolling; on a wider screen the minimum of 100% stretches the
 * table.
 */
const styles = StyleSheet.create({
  bar: { padding: 12, gap: 8, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  wide: { minWidth: '100%' },
  row: { minHeight: 48, flexDirection: 'row', borderBottomWidth: 1, borderColor: look.line },
  chosen: { backgroundColor: look.held },
  cell: { width: 110, padding: 12, color: look.ink, fontSize: letters(16), textAlign: 'left' },
  head: { color: look.quiet },
})
