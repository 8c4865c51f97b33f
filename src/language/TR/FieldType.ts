import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'Boolean',
  BYTE: 'Byte',
  INT16: 'Int16',
  INT32: 'Int32',
  INT64: 'Int64',
  SINGLE: 'Single',
  DOUBLE: 'Double',
  LONGBINARY: 'Long Binary',
  TEXT: 'Text',
  CHAR: 'Char',
  WTEXT: 'WText',
}
