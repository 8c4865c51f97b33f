import {
  type FieldEntry,
  FieldType,
  isSystemName,
  type NewField,
  plainField,
  takesValue,
} from '@/bridge/EngineBridge'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'

/** The types that a new field can have. Their length follows from the type. */
export const fieldKinds = [
  { key: 'BOOLEAN', type: FieldType.BOOLEAN, length: 1 },
  { key: 'INT16', type: FieldType.INT16, length: 2 },
  { key: 'INT32', type: FieldType.INT32, length: 4 },
  { key: 'INT64', type: FieldType.INT64, length: 8 },
  { key: 'SINGLE', type: FieldType.SINGLE, length: 4 },
  { key: 'DOUBLE', type: FieldType.DOUBLE, length: 8 },
  { key: 'TEXT', type: FieldType.TEXT, length: 255 },
] as const

export interface FieldForm {
  name: string
  caption: string
  /** The user has typed the caption, so a change of the name keeps it. */
  hasOwnCaption?: boolean
  type?: number
  defaultValue: string | boolean
  /** Undefined until it is chosen. */
  isRequired?: boolean
}

export const emptyForm: FieldForm = { name: '', caption: '', defaultValue: '' }

export const withName = (form: FieldForm, name: string): FieldForm => ({
  ...form,
  name,
  caption: form.hasOwnCaption ? form.caption : name,
})

export const lengthOf = (type?: number): number => fieldKinds.find((kind) => kind.type === type)?.length ?? 0

export function defaultOf(type: number): string | boolean {
  if (type === FieldType.BOOLEAN) return true
  return type === FieldType.TEXT ? '' : '0'
}

/** "OvID" is the system's own, and "ID" is free. */
const freed = (name: string) => (isSystemName(name) ? name.slice(2) : name)

/** The form with a field of the table: as it is, or as a proposal for the next one. */
export function formOf(field: FieldEntry | undefined, isDetail: boolean): FieldForm {
  if (!field) return emptyForm
  const proposed = (name: string) => (isDetail || !name ? name : `${freed(name)}_1`)
  const { type, defaultValue, isRequired } = field
  const given = defaultValue === null || defaultValue === undefined ? '' : String(defaultValue)
  return {
    name: proposed(field.name),
    caption: proposed(field.caption),
    hasOwnCaption: isDetail && field.caption !== field.name,
    // Tables of other programs have types that no new field can have.
    type: isDetail || lengthOf(type) ? type : undefined,
    defaultValue: type === FieldType.BOOLEAN ? ['1', 'true'].includes(given) : given,
    isRequired,
  }
}

/** For the next field after this one. */
export const nextForm = (form: FieldForm): FieldForm => ({
  ...form,
  name: `${form.name}_1`,
  caption: `${form.caption}_1`,
  hasOwnCaption: false,
})

const wholeNumbers: unknown[] = [FieldType.INT16, FieldType.INT32, FieldType.INT64]
const decimals: unknown[] = [FieldType.SINGLE, FieldType.DOUBLE]

function fits(value: string | boolean, type: NewField['type']): boolean {
  if (wholeNumbers.includes(type) && !/^(0|\+?[1-9]\d*)$/.test(String(value))) return false
  if (decimals.includes(type) && !/^\d+(\.\d+)?$/.test(String(value))) return false
  return takesValue({ ...plainField('', type), length: lengthOf(type) }, value)
}

/** What is still wrong with the form; nothing when the field can be made. `taken`: the names that others of the table have. */
export function faultOf(form: FieldForm, taken: readonly string[] = []): string | undefined {
  const { caption, type, defaultValue, isRequired } = form
  const name = withoutBlanks(form.name)
  const isEmpty = defaultValue === ''
  const { Application, Prompt } = words()
  const rules: [isBroken: boolean, fault: string][] = [
    [!name, Prompt.ENTER_NAME],
    [isSystemName(name), Application.NAME_KEPT],
    [taken.some((other) => other.toLowerCase() === name.toLowerCase()), Application.NAME_TAKEN],
    [!withoutBlanks(caption), Application.ENTER_FIELD_CAPTION],
    [type === undefined, Application.CHOOSE_FIELD_TYPE],
    [!lengthOf(type), Application.ENTER_FIELD_LENGTH],
    [Boolean(defaultValue) && !fits(defaultValue, type as NewField['type']), Application.DEFAULT_UNFIT],
    [isRequired === undefined, Application.CHOOSE_REQUIRED],
    [isRequired === true && isEmpty, Prompt.ATTRIBUTE_DEFAULT_VALUE_IS_NULL],
  ]
  return rules.find(([isBroken]) => isBroken)?.[1]
}

/** The field that a form without a fault describes. */
export function newField(form: FieldForm): NewField {
  const { name, caption, type, defaultValue, isRequired } = form
  return {
    caption: withoutBlanks(caption),
    name: withoutBlanks(name),
    type: type as NewField['type'],
    maxLength: lengthOf(type),
    required: isRequired,
    ...(isRequired && { defaultValue }),
  }
}
