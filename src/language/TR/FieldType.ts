/*
 * Names data field types in Turkish; BOOLEAN, BYTE, the integers, CHAR and WTEXT keep their
 * technical names.
 */
import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'Boolean',
  BYTE: 'Byte',
  INT16: 'Int16',
  INT32: 'Int32',
  INT64: 'Int64',
  SINGLE: 'Tek Hassasiyetli',
  DOUBLE: 'Çift Hassasiyetli',
  LONGBINARY: 'Uzun İkili Veri',
  TEXT: 'Metin',
  CHAR: 'Char',
  WTEXT: 'WText',
}
