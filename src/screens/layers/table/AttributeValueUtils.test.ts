import { expect, test } from 'vitest'
import { FieldType } from '@/bridge/EngineBridge'
import { AttributeValueUtils, type CellContent } from './AttributeValueUtils'

const { BOOLEAN, BYTE, INT16, INT32, INT64, SINGLE, DOUBLE, TEXT } = FieldType

test.each<[type: number, typed: CellContent, byDefault: CellContent, kept: CellContent]>([
  [INT16, '12.7', null, 12],
  [INT16, '-3.9', null, -3],
  [INT16, '40000', null, 32767],
  [INT16, '-40000', null, -32768],
  [INT16, '', '40000', 32767],
  [INT16, '', null, ''],
  [INT32, '1e3', null, 1000],
  [INT64, '9007199254740993', null, '9007199254740993'],
  [INT64, '99999999999999999999', null, '9223372036854775807'],
  [INT64, '-1e400', null, '-9223372036854775808'],
  [SINGLE, '5e38', null, 3.4e38],
  [DOUBLE, '-5', null, -5],
  [DOUBLE, '1e309', null, 1.7e308],
  [DOUBLE, '', '2.5', '2.5'],
  [BOOLEAN, '1', null, true],
  [BOOLEAN, 'false', null, false],
  [BOOLEAN, 'yes', null, true],
  [BOOLEAN, '', '0', false],
  [BOOLEAN, '', null, ''],
  [TEXT, '', 'new', 'new'],
  [TEXT, 'x'.repeat(300), null, 'x'.repeat(255)],
  [BYTE, 7, null, 7],
])('a field of type %i keeps %j (default %j) as %j', (type, typed, byDefault, kept) => {
  expect(AttributeValueUtils.getValueWithDefault(typed, byDefault, type)).toBe(kept)
})
