/*
 * Draws one setting with its title at the left and a control at the right, or below the title for
 * a radio group of several columns. The type prop picks the control in Right and also decides,
 * through the types, what getValue reports. Text rows go to Field, which holds the typed text
 * itself; the other kinds are handed to their own components with the props they need. A
 * renderRightView takes the place of all this unless it returns null or undefined.
 */
import { type ReactNode, useState } from 'react'
import {
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { size } from '@/styles'
import { Input } from '../Input/Input'
import { markProposal, markText } from '../Input/markText'
import { fieldLook, look } from '../look'
import { ChooseColor } from './ChooseColor'
import { ChooseNumber } from './ChooseNumber'
import { LabelBtn } from './LabelBtn'
import { Radio, type RadioRecord, type RadioValue } from './Radio'
import { RadioGroup, type RadioItem } from './RadioGroup'

const Type = {
  INPUT: 'input',
  INPUT_WRAP: 'input_wrap',
  RADIO: 'radio',
  RADIO_GROUP: 'radio_group',
  CHOOSE_NUMBER: 'choose_number',
  CHOOSE_COLOR: 'choose_color',
  TEXT_BTN: 'text_btn',
} as const
const InputType = { NUMERIC: 'numeric', DEFAULT: 'default' } as const

/** What each kind of row reports; the others are silent. */
interface Reports {
  /**
   * The title goes along with the text, so one handler can serve several rows.
   */
  input: { title: string; text: string }
  input_wrap: { title: string; text: string }
  radio_group: RadioRecord & { labelTitle: string }
  choose_number: number
  choose_color: string
  text_btn: string
}

interface RowBase {
  title?: string
  value?: RadioValue
  defaultValue?: RadioValue
  /** Takes no typing and no choice. */
  disable?: boolean
  /** Takes the place of the right part. */
  renderRightView?: () => ReactNode
  inputType?: (typeof InputType)[keyof typeof InputType]
  /** For "radio_group"; the gap counts in design units. */
  radioArr?: readonly RadioItem[]
  radioColumn?: number
  separatorHeight?: number
  /** For "choose_number". */
  minValue?: number | string
  maxValue?: number | string
  times?: number
  commonDifference?: number
  unit?: string
  style?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
  /** Of the field or the value button. */
  customRightStyle?: StyleProp<TextStyle>
  /** Of what covers a field that takes no typing. */
  disableStyle?: StyleProp<ViewStyle>
}

type Kind = (typeof Type)[keyof typeof Type]
/**
 * A kind that Reports doesn't list, such as "radio", can't be given a getValue at all.
 */
type RowOf<K extends Kind> = RowBase & {
  type: K
  getValue?: K extends keyof Reports ? (report: Reports[K]) => void : undefined
}
/**
 * Spreads the kinds into a union with one member for each, so that a switch on type also narrows
 * getValue. A row without a type reports like "input".
 */
export type RowProps =
  | { [K in Kind]: RowOf<K> }[Kind]
  | (RowBase & { type?: undefined; getValue?: (report: Reports['input']) => void })

/** A setting: its title, and what changes it. */
export function Row(props: RowProps) {
  // Long words need the whole width to stand side by side.
  const isBelow = props.type === 'radio_group' && (props.radioColumn ?? 0) > 1
  return (
    <View style={[styles.row, isBelow && styles.stacked, props.style]}>
      {Boolean(props.title) && (
        <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }, props.titleStyle]}>
          {props.title}
        </Text>
      )}
      <View style={!isBelow && styles.right}>{props.renderRightView?.() ?? <Right {...props} />}</View>
    </View>
  )
}

// Lets callers write Row.Type.RADIO_GROUP with no import but Row.
Row.Type = Type
Row.InputType = InputType

function Right(props: RowProps) {
  const { title = '', value = '', defaultValue = '', disable } = props
  switch (props.type) {
    case undefined:
    case 'input':
    case 'input_wrap':
      return <Field {...props} />
    // An empty value leaves the choice to the default. If both are empty, the empty text is looked
    // up, which chooses nothing unless an item has it as its value.
    case 'radio_group':
      return (
        <RadioGroup
          aria-label={title}
          data={props.radioArr}
          column={props.radioColumn}
          defaultValue={value || defaultValue}
          disable={disable}
          separatorHeight={props.separatorHeight}
          getSelected={(radio) => props.getValue?.({ ...radio, labelTitle: title })}
        />
      )
    // Takes the default from props and not from the variable above, so that a missing one stays
    // undefined and doesn't become the empty text.
    case 'choose_number':
      return (
        <ChooseNumber
          value={value as number}
          defaultValue={props.defaultValue as number}
          minValue={props.minValue}
          maxValue={props.maxValue}
          times={props.times}
          commonDifference={props.commonDifference}
          unit={props.unit}
          disable={disable}
          getValue={props.getValue}
        />
      )
    // A tap reports the value that is already shown, as ValueButton hands back what it was given.
    case 'text_btn':
      return (
        <LabelBtn
          title={title}
          value={String(value)}
          getValue={props.getValue}
          style={props.customRightStyle as StyleProp<ViewStyle>}
        />
      )
    // The empty text becomes undefined, so ChooseColor gets no value rather than an empty one.
    case 'choose_color':
      return <ChooseColor title={title} value={String(value) || undefined} getValue={props.getValue} />
    // Gets only the title, so it starts unchosen and keeps its choice to itself.
    case 'radio':
      return <Radio title={title} />
  }
}

/** Keeps what is typed, until the owner brings another default. */
function Field(props: RowProps & { type?: 'input' | 'input_wrap' }) {
  const { title = '', value, defaultValue = '', disable = false, inputType = 'default' } = props
  // The text is stored with the default it started from, so that a later render can tell a new
  // default from a mere redraw.
  const [state, setState] = useState({ text: String(value || defaultValue), defaultValue })
  // With the default "A" and "AB" typed, a redraw with "A" keeps "AB", while the default "C"
  // replaces it, by value if there is one. A change of value alone doesn't touch the text.
  if (state.defaultValue !== defaultValue) setState({ text: String(value || defaultValue), defaultValue })

  // Serves typing and the clear button alike, so clearing is reported as an empty text.
  function change(text: string) {
    if (disable) return
    // Must store the present default as well; another one would make the check above throw the
    // typed text away on the next render.
    setState({ text, defaultValue })
    props.getValue?.({ title, text })
  }
  // The caller's style comes last, so a colour in it also wins over the quiet one of a disabled
  // field.
  const style = [disable && styles.covered, props.customRightStyle]
  return (
    <View>
      {props.type === 'input_wrap' ? (
        <Input
          value={state.text}
          editable={!disable}
          showClear={!disable}
          accessibilityLabel={title}
          onChangeText={change}
          onClear={() => change('')}
          style={style as StyleProp<ViewStyle>}
        />
      ) : (
        <TextInput
          value={state.text}
          editable={!disable}
          aria-label={title}
          keyboardType={inputType}
          onChangeText={change}
          onFocus={inputType === 'numeric' ? markText : markProposal}
          style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeLg) }, style]}
        />
      )}
      {disable && <View style={[styles.cover, props.disableStyle]} />}
    </View>
  )
}

/**
 * The cover is drawn after the field and fills the View that wraps both, whatever height the field
 * has.
 */
const styles = StyleSheet.create({
  row: { minHeight: 52, gap: 12, flexDirection: 'row', alignItems: 'center' },
  stacked: { flexDirection: 'column', alignItems: 'stretch' },
  // One below the other, the fields of most rows begin at one line.
  title: { minWidth: '30%', maxWidth: '45%', color: look.ink, textAlign: 'left' },
  right: { flex: 1, minWidth: 0 },
  field: { ...fieldLook, width: '100%', minHeight: 48, paddingHorizontal: 12, textAlign: 'center' },
  covered: { color: look.quiet },
  cover: { position: 'absolute', inset: 0, borderRadius: 8, backgroundColor: 'rgba(160, 160, 160, 0.25)' },
})
