/*
 * Names data field types in French; BYTE, the integers, CHAR and WTEXT keep their technical names.
 */
import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'Booléen',
  BYTE: 'Byte',
  INT16: 'Int16',
  INT32: 'Int32',
  INT64: 'Int64',
  SINGLE: 'Simple précision',
  DOUBLE: 'Double précision',
  LONGBINARY: 'Long binaire',
  TEXT: 'Texte',
  CHAR: 'Char',
  WTEXT: 'WText',
}
