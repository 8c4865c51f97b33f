import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'Booléen(ne)',
  BYTE: 'Byte',
  INT16: 'Int16',
  INT32: 'Int32',
  INT64: 'Int64',
  SINGLE: 'unique',
  DOUBLE: 'Double précision',
  LONGBINARY: 'Long binaire',
  TEXT: 'Texte',
  CHAR: 'Char',
  WTEXT: 'WText',
}
