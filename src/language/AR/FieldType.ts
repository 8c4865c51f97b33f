/*
 * Arabic names for the types of a field; SINGLE and DOUBLE are worded as precisions, WTEXT as
 * Unicode text.
 */
import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'قيمة منطقية',
  BYTE: 'بايت',
  INT16: 'عدد صحيح 16 بت',
  INT32: 'عدد صحيح 32 بت',
  INT64: 'عدد صحيح 64 بت',
  SINGLE: 'دقة مفردة',
  DOUBLE: 'دقة مزدوجة',
  LONGBINARY: 'بيانات ثنائية طويلة',
  TEXT: 'نص',
  CHAR: 'حرف',
  WTEXT: 'نص يونيكود',
}
