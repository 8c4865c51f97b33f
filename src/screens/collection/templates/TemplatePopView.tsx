/*
 * Shows the sections of a template node as a form in a sliding panel and hands them back when
 * confirmed. The rows live in a copy in state: typing changes it through `type`, and picking a
 * datasource or dataset on the `TemplateSource` screen changes it through callbacks. Choosing a
 * dataset also fills the third section with that dataset's fields. The parent opens and closes the
 * panel through the ref, also after confirming, so it can keep the form open if it refuses the
 * input.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { PopView, type PopViewHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { AttributeValueUtils } from '../../layers/table/AttributeValueUtils'
import { datasetTitle } from '../../map/datasetTitle'
import { datasourceTitle } from '../../navigation/data/datasourceTitle'
import { TemplateItem, type TemplateItemProps } from './TemplateItem'
import { type FieldRecord, presetOf } from './TemplateNode'

export interface TemplateRow extends FieldRecord {
  /**
   * "text" marks a row that is pressed and not typed in, such as the datasource.
   */
  rightType?: TemplateItemProps['rightType']
}

export interface TemplateSection {
  title: string
  data: TemplateRow[]
}

/**
 * `section` has to be the very object from the state, as `press` finds its position by identity.
 */
interface RowTap {
  item: TemplateRow
  index: number
  section: TemplateSection
}

export interface TemplatePopViewHandle {
  setVisible(visible: boolean): void
}

export interface TemplatePopViewProps {
  ref?: Ref<TemplatePopViewHandle>
  data: readonly TemplateSection[]
  /** In layout units; −1: as high as it needs. */
  height?: number
  confirm(sections: TemplateSection[]): void
  cancel?(): void
  /** In place of the choice of datasource and dataset. */
  itemOnPress?(tap: RowTap): void
  cancelTitle?: string
  confirmTitle?: string
}

/** Edits one node of a template. It works on a copy: only Confirm hands it back. */
export function TemplatePopView({ data, height = -1, ...props }: TemplatePopViewProps) {
  const panel = useRef<PopViewHandle>(null)
  const [isOpen, setOpen] = useState(false)
  // The data last taken over, as text. A parent may build an equal array at each render, as
  // `TemplateDetail` does; compared by identity, each of them would wipe out the user's edits.
  const [given, setGiven] = useState('')
  const [sections, setSections] = useState<TemplateSection[]>([])
  if (JSON.stringify(data) !== given) {
    setGiven(JSON.stringify(data))
    // Copying the outer array is enough, because `change` replaces sections and rows and never
    // writes into them.
    setSections([...data])
  }
  function setVisible(visible: boolean) {
    setOpen(visible)
    panel.current?.setVisible(visible)
  }
  // Also runs for the back key and for `showFullMap`. The edits must be dropped here: if the same
  // node is opened again, its data equals `given` and wouldn't be taken over anew.
  function cancel() {
    setSections([...data])
    setVisible(false)
    props.cancel?.()
  }
  useImperativeHandle(props.ref, () => ({ setVisible }))
  useBackKey(isOpen, cancel)

  const { Analyst_Labels, Map_Settings, Analyst_Prompt } = words()

  // Merges the changes into one row and leaves the other sections as they are. It works on the
  // latest state, so two calls in a row, as after choosing a datasource, both take effect.
  function change(place: number, index: number, changes: Partial<TemplateRow>) {
    setSections((all) =>
      all.map((section, each) =>
        each === place
          ? { ...section, data: section.data.with(index, { ...section.data[index]!, ...changes }) }
          : section,
      ),
    )
  }
  // Writes to where the shown text came from. A row with only the default "5" gets "57" as its new
  // default; one with a value, or with neither, gets it as its value.
  const type = (place: number, index: number, text: string) => {
    const row = sections[place]!.data[index]!
    const isDefault = row.value === undefined && row.defaultValue !== undefined
    change(place, index, isDefault ? { defaultValue: text } : { value: text })
  }

  // A handler from the parent replaces all of this. Otherwise the two rows are found by their
  // names in the current language, so the sections must be built with the same words. Other rows
  // do nothing when pressed.
  function press(tap: RowTap) {
    if (props.itemOnPress) return props.itemOnPress(tap)
    const place = sections.indexOf(tap.section)
    const sourceAt = tap.section.data.findIndex(({ name }) => name === Map_Settings.DATASOURCES)
    const setAt = tap.section.data.findIndex(({ name }) => name === Map_Settings.DATASETS)
    const alias = String(tap.section.data[sourceAt]?.value ?? '')
    if (tap.index === sourceAt)
      return NavigationService.navigate('TemplateSource', {
        type: 'datasource',
        cb({ data: { alias: chosen = '' } }) {
          // Choosing the same datasource again keeps the dataset and the fields. Another one
          // clears both, since they belong to the former.
          if (chosen === alias) return
          change(place, sourceAt, { value: chosen })
          change(place, setAt, { value: '', type: '' })
          setFields([])
        },
      })
    if (tap.index !== setAt) return
    // The datasets are listed by the alias of their datasource, so that has to be chosen first.
    if (!alias) return Toast.show(Analyst_Prompt.SELECT_DATA_SOURCE_FIRST)
    NavigationService.navigate('TemplateSource', {
      type: 'dataset',
      datasource: { alias },
      // The dataset is shown at once and its fields follow when the engine has answered. Its
      // system fields are left out, and no answer counts as no fields.
      async cb({ data: { datasetName = '', datasetType } }) {
        change(place, setAt, { value: datasetName, type: datasetType })
        const fields = (await OMap.getFieldInfos({ alias, datasetName })) ?? []
        setFields(
          fields
            .filter(({ isSystemField }) => !isSystemField)
            .map((field) => ({ ...field, rightType: 'input' })),
        )
      },
    })
  }
  // The fields are expected in the third section, at index 2. Whoever builds the sections has to
  // keep that order; with fewer sections nothing is changed.
  const setFields = (fields: TemplateRow[]) =>
    setSections((all) => all.map((section, place) => (place === 2 ? { ...section, data: fields } : section)))

  return (
    <PopView ref={panel} contentStyle={height > 0 && { height }} showFullMap={cancel}>
      <View style={styles.bar}>
        <TextBtn btnText={props.cancelTitle ?? Analyst_Labels.CANCEL} btnClick={cancel} />
        <TextBtn
          btnText={props.confirmTitle ?? Analyst_Labels.CONFIRM}
          btnClick={() => props.confirm(sections)}
        />
      </View>
      <ScrollView style={styles.list} keyboardShouldPersistTaps="handled">
        {sections.map((section, place) => (
          <View key={section.title} role="group" aria-label={section.title}>
            <Text role="heading" style={[styles.head, { fontSize: size.fontSize.fontSizeMd }]}>
              {section.title}
            </Text>
            {section.data.map((item, index) => (
              <TemplateItem
                key={item.name}
                title={item.caption || item.name}
                value={shownValue(item, section)}
                rightType={item.rightType}
                keyboardType={AttributeValueUtils.getKeyboardType(Number(item.type))}
                autoCheckNumber
                isLast={index === section.data.length - 1}
                onChangeText={(text) => type(place, index, text)}
                onPress={() => press({ item, index, section })}
              />
            ))}
          </View>
        ))}
      </ScrollView>
    </PopView>
  )
}

/** Where objects are stored is told as on the map. */
function shownValue(item: TemplateRow, { data }: TemplateSection): string {
  // Only what is shown gets translated; the row keeps the raw alias or dataset name, which `press`
  // and the parent work with. Typed rows return early, since their field must show exactly the
  // text being edited. A dataset's title also needs the alias from the datasource row beside it.
  const { DATASOURCES, DATASETS } = words().Map_Settings
  const value = presetOf(item)
  if (item.rightType !== 'text' || !value) return value
  const source = data.find(({ name }) => name === DATASOURCES)
  if (item === source) return datasourceTitle(value)
  return item.name === DATASETS ? datasetTitle(value, presetOf(source ?? {})) : value
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 56,
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderBottomWidth: 1,
    borderColor: look.line,
  },
  list: { flex: 1 },
  head: {
    paddingVertical: 10,
    paddingHorizontal: 16,
    fontWeight: '600',
    color: look.quiet,
    textAlign: 'left',
    backgroundColor: look.held,
  },
})
