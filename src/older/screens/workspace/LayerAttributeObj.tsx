/*
 * Shows one object of a dataset as a form, or the table of all objects if no filter is given. The
 * form queries the object and pairs its properties with the dataset's fields to learn their types
 * and which are locked. Typed text is held apart from the values that were read, so a reset merely
 * drops it. Confirming converts the texts, writes only those that differ, reads the object again
 * and then tells the caller.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { type Dataset, type DatasetVector, FieldType, type Recordset } from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle } from '@/components'
import { isNumberText } from '@/components/Input/isNumberText'
import { textAfter } from '@/components/Input/typedNumber'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { oneAtATime } from '@/platform/oneAtATime'
import { AttributeValueUtils, type CellContent } from '@/screens/layers/table/AttributeValueUtils'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { DatasetTable } from './DatasetTable'
import { vectorOf } from './datasources'
import { shownValue, writeObject } from './writeObject'

interface LayerAttributeObjProps {
  /** Nothing shows without it. */
  dataset?: Dataset | DatasetVector
  /** Finds the object. Without it the page shows them all. */
  filter?: string
  /** Holds the object, perhaps among others. */
  recordset?: Recordset
  /** Its place in the dataset, where there is no record set. */
  index?: number
  /**
   * Runs after a successful write, once the object has been read again.
   */
  callBack?(): void
}

interface Line {
  name: string
  /**
   * The value as read, in the form that shownValue gives it; typed text is compared with it after
   * conversion.
   */
  value: CellContent
  type: number
  isSystemField: boolean
}

/** What an object of a dataset is. */
export function LayerAttributeObj(params: LayerAttributeObjProps) {
  const { dataset, filter } = params
  const Content = filter ? ObjectForm : DatasetTable
  // What was read or typed for one object or dataset is never written into another.
  return <Content key={JSON.stringify([dataset, filter])} {...params} />
}

/**
 * Holds the read object in found and the user's changes in typed. What a field shows and what
 * confirm writes both come from laying typed over the lines.
 */
function ObjectForm(params: LayerAttributeObjProps) {
  const { Workspace_Pages, Prompt, Analyst_Labels, Map_Main_Menu, Map_Label } = words()
  const { dataset, filter: attributeFilter, recordset, index = -1, callBack } = params
  // Keyed by field name, with entries only for fields that were touched, so an absent name means
  // unchanged.
  const [typed, setTyped] = useState<Record<string, string>>({})
  const frame = useRef<ContainerHandle>(null)
  const [once] = useState(oneAtATime)

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was found before changes nothing
  const [found, read] = useRead(
    (): Promise<{ id: number; lines: Line[] } | undefined> =>
      whileLoading(frame, async () => {
        const vector = await vectorOf(dataset)
        const fields = (await vector?.getFieldInfos()) ?? []
        // Only the first match is used, so the filter should fit a single object.
        const [object] = (await vector?.query({ attributeFilter }))?.geo.features ?? []
        // What was changed may not fit the filter any more.
        if (!object) return found
        const lines = Object.entries(object.properties).map(([name, value]): Line => {
          const field = fields.find((each) => each.name === name)
          // A property without a matching field counts as a system field and so can't be edited;
          // INT32 merely fills in the missing type.
          const { type = FieldType.INT32, isSystemField = true } = field ?? {}
          return { name, value: shownValue(value), type, isSystemField }
        })
        return { id: object.id, lines }
      }),
    [dataset, attributeFilter],
  )
  // Until the first read is done there are no lines and no id, and confirm does nothing.
  const { id, lines } = found ?? { lines: [] }

  async function confirm() {
    // A write needs the id and a way to the object, by record set or by place. Place 0 is valid;
    // only a negative one, such as the default -1, means that none was given.
    if ((!recordset && index < 0) || id === undefined) return
    // Returning an empty array from flatMap leaves a field out, so values ends up with the changed
    // fields alone.
    const values = Object.fromEntries(
      lines.flatMap(({ name, value, type }) => {
        const text = typed[name]
        // A lone minus is the beginning of a number that never came.
        if (text === undefined || (AttributeValueUtils.isNumber(type) && !isNumberText(text))) return []
        // The comparison comes after the conversion, because typed text is a string and the stored
        // value may be a number. If 12 is stored and the text converts to 12.5, the pair of name
        // and 12.5 is written; if it converts to 12 again, the field is left out.
        const next = AttributeValueUtils.getValueWithDefault(text, null, type)
        return next === value ? [] : [[name, next]]
      }),
    )
    if (Object.keys(values).length === 0) return Toast.show(Workspace_Pages.NOTHING_CHANGED)
    const write = async () => {
      // A refused write returns before typed is cleared, so the entries stay in the form for
      // another try.
      if (!(await writeObject({ dataset, recordset, index }, id, values))) return
      // Once this is cleared the fields show what was read, which the next line brings up to date.
      setTyped({})
      await read()
      callBack?.()
    }
    // The catch covers the reading after the write as well as the write itself.
    await whileLoading(frame, write, Workspace_Pages.BEING_EDITED).catch((error: unknown) =>
      tellFailure(Workspace_Pages.NOT_EDITED, error),
    )
  }

  // Passing read lets the page of fields renew this form after a field was added, changed or
  // removed.
  const open = () => NavigationService.navigate('LayerAttributeEdit', { dataset, callBack: read })
  return (
    <Container ref={frame} headerProps={{ title: Workspace_Pages.OBJECT_ATTRIBUTES }} showFullInMap>
      <View style={styles.bar}>
        <Button title={Map_Main_Menu.EDIT} onPress={open} />
      </View>
      <View style={styles.row}>
        <Text style={[styles.name, styles.head]}>{Map_Label.NAME}</Text>
        <Text style={[styles.name, styles.head]}>{Map_Label.ATTRIBUTE}</Text>
      </View>
      <ScrollView keyboardShouldPersistTaps="handled">
        {lines.map(({ name, value, type, isSystemField }) => {
          // A field emptied by the user stays empty, since only undefined falls back to the stored
          // value. A stored null shows as blank.
          const shown = typed[name] ?? String(value ?? '')
          const keyboardType = AttributeValueUtils.getKeyboardType(type)
          return (
            <View key={name} style={styles.row}>
              <Text numberOfLines={1} style={styles.name}>
                {name}
              </Text>
              <TextInput
                aria-label={name}
                editable={!isSystemField}
                keyboardType={keyboardType}
                value={shown}
                onChangeText={(text) => setTyped({ ...typed, [name]: textAfter(shown, text, keyboardType) })}
                style={styles.value}
              />
            </View>
          )
        })}
      </ScrollView>
      <View style={styles.bar}>
        <Button type="GRAY" title={Analyst_Labels.RESET} onPress={() => setTyped({})} />
        <Button title={Prompt.CONFIRM} onPress={() => void once(confirm)} />
      </View>
    </Container>
  )
}

/**
 * The names take 40% of the row, and minWidth 0 lets a long value shrink into the rest.
 */
const styles = StyleSheet.create({
  bar: { padding: 12, gap: 12, flexDirection: 'row', justifyContent: 'center' },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderColor: look.line,
  },
  name: { width: '40%', padding: 12, color: look.ink, fontSize: letters(16), textAlign: 'left' },
  head: { color: look.quiet },
  value: { flex: 1, minWidth: 0, minHeight: 48, padding: 12, color: look.ink, fontSize: letters(16) },
})
