/*
 * A panel with a form for one field of an attribute table: a new one, or one that is there, to be
 * looked at or changed. The owner opens it through the ref, which fills the form; each input then
 * merges its change into it. Confirming checks the form, builds the field from it and waits for
 * the owner's answer. Only a field that was taken closes the panel or makes way for the next form.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { type FieldEntry, FieldType, type NewField } from '@/bridge/EngineBridge'
import { Button, Header, PopModal, type PopModalHandle, Row } from '@/components'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { Toast } from '@/utils/toast'
import {
  defaultOf,
  emptyForm,
  type FieldForm,
  faultOf,
  fieldKinds,
  formOf,
  lengthOf,
  newField,
  nextForm,
  withName,
} from './fieldForm'

export interface LayerAttributeAddHandle {
  /** Shows a field as it is, or to be changed where that can be; without one, a form for a new field. */
  open(detail?: FieldEntry): void
}

/**
 * Whether changeAttributeField is given decides what becomes of a field that is there: with it the
 * form can be edited, without it the form is only shown.
 */
export interface LayerAttributeAddProps {
  ref?: Ref<LayerAttributeAddHandle>
  /** The new field is proposed after this one. */
  template?: FieldEntry
  /** What the fields of the table are called. */
  names?: readonly string[]
  /** Answers whether the table took the field. One that it refuses stays in the form. */
  addAttributeField(field: NewField): Promise<boolean>
  /** The same for a field that is there: it gets another name or alias, or needs a value. */
  changeAttributeField?(name: string, field: NewField): Promise<boolean>
  onClose?(): void
}

/** Describes a field of an attribute table, new or as it is. */
export function LayerAttributeAdd({ ref, template, onClose, ...owner }: LayerAttributeAddProps) {
  const across = isAcross(useDevice())
  const panel = useRef<PopModalHandle>(null)
  // A ref and not a state: a second press before the next render would otherwise send the same
  // field twice.
  const isAdding = useRef(false)
  // Form and detail are one state, so the values of one field never show under the title meant for
  // another. An undefined detail means a new field.
  const [{ form, detail }, setState] = useState<{ form: FieldForm; detail?: FieldEntry }>({ form: emptyForm })
  // True only for a field that is shown without a way to change it. Its inputs are disabled and
  // the buttons are left out.
  const isDetail = detail !== undefined && !owner.changeAttributeField
  // Works on the last state, so two changes between renders both count.
  const change = (changes: Partial<FieldForm>) =>
    setState((last) => ({ ...last, form: { ...last.form, ...changes } }))
  useImperativeHandle(ref, () => ({
    open(detail) {
      // The template fills the form but isn't kept as detail, so the field still counts as new in
      // the title, the checks and the way it is sent.
      setState({ form: formOf(detail ?? template, Boolean(detail)), detail })
      panel.current?.setVisible(true)
    },
  }))

  function close() {
    onClose?.()
    panel.current?.setVisible(false)
  }
  // With goesOn the panel stays open for another new field; otherwise it closes once the field is
  // taken.
  async function confirm(goesOn: boolean) {
    if (isAdding.current) return
    // A field of another program keeps its type, whatever that is.
    const fault = detail ? faultOf({ ...form, type: FieldType.TEXT }) : faultOf(form, owner.names)
    // Stops before the lock is set, so the mended form can be confirmed at once.
    if (fault) return Toast.show(fault)
    isAdding.current = true
    const field = newField(form)
    // A field that is there is addressed by its old name, since the form may hold a new one.
    const isAdded = await (detail
      ? owner.changeAttributeField?.(detail.name, field)
      : owner.addAttributeField(field))
    // Released before the answer is looked at: after a refusal the form stays as it is and can be
    // sent again.
    isAdding.current = false
    if (!isAdded) return
    if (goesOn) setState({ form: nextForm(form) })
    else close()
  }

  const { Map_Attribute, Map_Plotting, Map_Settings, Prompt } = words()
  const title = detail ? Map_Attribute.ATTRIBUTE_DETAIL : Map_Attribute.ATTRIBUTE_ADD
  const yesOrNo = [
    { title: Prompt.YES, value: true },
    { title: Prompt.NO, value: false },
  ]
  /** Without a value of its own, a field can't ask for one of all objects. */
  const canRequire = !detail || (!isDetail && (detail.isRequired || (detail.defaultValue ?? '') !== ''))
  // Anything but true counts as no, so choose gets a plain boolean.
  const radios = (
    title: string,
    chosen: boolean | undefined,
    isAble: boolean,
    choose: (value: boolean) => void,
  ) => (
    <Row
      type="radio_group"
      title={title}
      radioArr={yesOrNo}
      defaultValue={chosen}
      disable={!isAble}
      getValue={({ value }) => choose(value === true)}
    />
  )
  // The default of a field that is there stays locked even while its name and alias can be
  // changed. It may be other than text, hence String.
  const text = (title: string, key: 'name' | 'caption' | 'defaultValue', write: (text: string) => void) => (
    <Row
      type="input"
      title={title}
      defaultValue={String(form[key])}
      disable={isDetail || (detail && key === 'defaultValue')}
      getValue={({ text }) => write(text)}
    />
  )
  // The default is asked for only while a value is required: by yes or no if it is a boolean,
  // otherwise as text. A length of 0 is left blank.
  return (
    <PopModal
      ref={panel}
      aria-label={title}
      onCloseModal={onClose}
      contentStyle={across ? styles.atSide : styles.atBottom}
    >
      <Header title={title} backAction={close} />
      <ScrollView style={styles.list} contentContainerStyle={styles.rows} keyboardShouldPersistTaps="handled">
        {text(Map_Attribute.NAME, 'name', (name) => change(withName(form, name)))}
        {text(Map_Attribute.ALIAS, 'caption', (caption) => change({ caption, hasOwnCaption: true }))}
        <Row title={Map_Attribute.TYPE} renderRightView={() => <Kinds form={form} onChoose={choose} />} />
        <Row
          title={Map_Attribute.LENGTH}
          renderRightView={() => <Text style={styles.length}>{lengthOf(form.type) || ''}</Text>}
        />
        {radios(Map_Attribute.REQUIRED, form.isRequired, canRequire, (isRequired) => change({ isRequired }))}
        {form.isRequired &&
          (typeof form.defaultValue === 'boolean'
            ? radios(Map_Attribute.DEFAULT, form.defaultValue, !detail, (defaultValue) =>
                change({ defaultValue }),
              )
            : text(Map_Attribute.DEFAULT, 'defaultValue', (defaultValue) => change({ defaultValue })))}
      </ScrollView>
      {!isDetail && (
        <View style={styles.buttons}>
          {!detail && (
            <Button
              type="GRAY"
              title={Map_Plotting.PLOTTING_ANIMATION_CONTINUE}
              onPress={() => void confirm(true)}
              style={styles.button}
            />
          )}
          <Button
            title={detail ? Map_Settings.CONFIRM : Map_Attribute.CONFIRM_ADD}
            onPress={() => void confirm(false)}
            style={styles.button}
          />
        </View>
      )}
    </PopModal>
  )

  // The type of a field that is there can't be changed, so a press does nothing then. For a new
  // field the default is replaced along with the type, as the old one may not fit: a text can't
  // stay the default where yes or no is asked.
  function choose(type: number) {
    if (!detail) change({ type, defaultValue: defaultOf(type) })
  }
}

/**
 * A type that isn't among the known kinds, as a field of another program may have, leaves all of
 * them unmarked.
 */
function Kinds({ form, onChoose }: { form: FieldForm; onChoose: (type: number) => void }) {
  return (
    <View role="radiogroup" aria-label={words().Map_Attribute.TYPE} style={styles.kinds}>
      {fieldKinds.map(({ key, type }) => (
        <Pressable
          key={key}
          role="radio"
          aria-checked={form.type === type}
          onPress={() => onChoose(type)}
          style={({ pressed }) => [styles.kind, form.type === type && styles.chosen, pressed && styles.held]}
        >
          <Text numberOfLines={2} style={[styles.kindName, { fontSize: size.fontSize.fontSizeXs }]}>
            {words().FieldType[key]}
          </Text>
        </Pressable>
      ))}
    </View>
  )
}

/**
 * Beside the content the panel takes 40% of the width but at least 400: 1200 gives 480, while 900
 * would give 360 and is raised. Two kinds with a basis of 40% share a row and grow to fill it; a
 * third no longer fits.
 */
const styles = StyleSheet.create({
  atSide: { top: 0, left: 'auto', width: '40%', minWidth: 400, maxWidth: '100%', borderTopRightRadius: 0 },
  atBottom: { height: '80%' },
  list: { flex: 1 },
  rows: { paddingHorizontal: 16, paddingVertical: 12, gap: 12 },
  length: { fontSize: letters(17), color: look.quiet, textAlign: 'center' },
  kinds: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  kind: {
    flexGrow: 1,
    flexBasis: '40%',
    // As wide as its longest word: where two such don't fit, each has a row.
    minWidth: 'auto',
    minHeight: 44,
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: look.line,
    borderRadius: 8,
  },
  chosen: { borderColor: color.selected_blue },
  held: { backgroundColor: look.held },
  kindName: { color: look.ink, textAlign: 'center' },
  buttons: {
    padding: 12,
    gap: 12,
    flexDirection: 'row',
    borderTopWidth: 1,
    borderTopColor: look.line,
  },
  button: { flex: 1 },
})
