/*
 * These tests pin down how the form for a field of a table is checked, filled and turned into a
 * new field. They run on plain objects, without a screen or a map. A table of single changes to
 * one valid form covers the checks. The others follow a form through its proposals, its caption
 * and its default value, up to the field that is finally made.
 */
import { expect, test } from 'vitest'
import { type FieldEntry, FieldType } from '@/bridge/EngineBridge'
import { type FieldForm, faultOf, formOf, newField, nextForm, withName } from './fieldForm'

const { BOOLEAN, INT16, INT64, SINGLE, DOUBLE, TEXT } = FieldType
/**
 * The base of the checks below: it has no fault itself, so a fault in a row comes from the changes
 * of that row.
 */
const valid: FieldForm = {
  name: 'Status',
  caption: 'Status',
  type: TEXT,
  defaultValue: 'new',
  isRequired: true,
}

// The first broken rule wins. "ovID" is a system name and also taken, yet the message about system
// names is expected because that rule stands earlier. The number "40000" passes the pattern for
// whole numbers and fails only on the range of INT16. A default of false counts as given, since
// only an empty string is empty.
test.each<[Partial<FieldForm>, string | undefined]>([
  [{}, undefined],
  [{ name: ' \u3000' }, 'Please enter the name'],
  [{ name: 'Overflow' }, undefined],
  [{ name: 'ovID' }, 'Quorvi needs this name itself. Choose another one.'],
  [{ name: 'depth ' }, 'This name is taken.'],
  [{ caption: '' }, 'Please input caption'],
  [{ type: undefined }, 'Please choice type'],
  [{ isRequired: undefined }, 'Please select required'],
  [{ defaultValue: '' }, 'Default value is null'],
  [{ type: INT16, defaultValue: '-5' }, 'Default value input error'],
  [{ type: INT16, defaultValue: '05', isRequired: false }, 'Default value input error'],
  [{ type: INT16, defaultValue: '40000' }, 'Default value input error'],
  [{ type: INT64, defaultValue: '+7' }, undefined],
  [{ type: DOUBLE, defaultValue: '1e3' }, 'Default value input error'],
  [{ type: SINGLE, defaultValue: '0.5' }, undefined],
  [{ type: BOOLEAN, defaultValue: false }, undefined],
])('a form with %j has the fault %j', (changes, fault) => {
  // Names are compared without outer blanks and regardless of case, so "depth " collides with
  // "Depth".
  expect(faultOf({ ...valid, ...changes }, ['OvID', 'Depth'])).toBe(fault)
})

test('the last column proposes the next field, and names of the system are never proposed', () => {
  const field = { name: 'OvID', caption: 'Overflow', type: INT64, isRequired: true } as FieldEntry
  // "OvID" loses its first two letters and gains "_1", which gives "ID_1". The caption "Overflow"
  // is no system name and only gains the ending.
  const form = formOf(field, false)
  expect(form).toMatchObject({ name: 'ID_1', caption: 'Overflow_1' })
  expect(nextForm(form)).toMatchObject({ name: 'ID_1_1', caption: 'Overflow_1_1' })
  expect(formOf(field, true)).toMatchObject({ name: 'OvID', caption: 'Overflow' })
})

test('a caption follows the name until somebody types one, also for the next field', () => {
  const named = withName(
    formOf({ name: 'Depth', caption: 'Deep', type: INT16 } as FieldEntry, false),
    'Level',
  )
  // The proposed caption "Deep_1" gives way, because a proposal never starts with a caption of its
  // own.
  expect(named.caption).toBe('Level')
  const own = withName({ ...named, caption: 'Water', hasOwnCaption: true }, 'Height')
  expect(own.caption).toBe('Water')
  // nextForm resets hasOwnCaption, so "Water_1" follows the name again.
  expect(withName(nextForm(own), 'Width').caption).toBe('Width')
})

test('the default of a yes-or-no field reads the same however often it is looked at', () => {
  const field = {
    name: 'Wet',
    caption: 'Wet',
    type: BOOLEAN,
    isRequired: true,
    defaultValue: '1',
  } as FieldEntry
  for (const defaultValue of ['1', 1, true, 'true'])
    expect(formOf({ ...field, defaultValue } as FieldEntry, true).defaultValue).toBe(true)
  // Looking at a field must leave the entry itself as it was, or a second look would start from
  // another value.
  formOf(field, true)
  expect(field.defaultValue).toBe('1')
})

test('only a required field brings a default along', () => {
  expect(newField({ ...valid, name: ' Status\u3000' })).toEqual({
    name: 'Status',
    caption: 'Status',
    type: TEXT,
    maxLength: 255,
    required: true,
    defaultValue: 'new',
  })
  // The key must be missing altogether, not just undefined.
  expect(newField({ ...valid, isRequired: false })).not.toHaveProperty('defaultValue')
})
