import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'قيمة منطقية',
  BYTE: 'بايت',
  INT16: '16رقم صحيح',
  INT32: '32رقم صحيح',
  INT64: 'رقم صحيح',
  SINGLE: 'فردى',
  DOUBLE: 'عشرى',
  LONGBINARY: 'رقم ثناثى طويل',
  TEXT: 'نص',
  CHAR: 'حرف',
  WTEXT: 'نص يونيكود',
}
