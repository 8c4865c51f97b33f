/*
 * Names data field types in Chinese, telling fixed-length CHAR from variable-length TEXT.
 */
import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: '布尔值',
  BYTE: '字节',
  INT16: '16位整型',
  INT32: '32位整型',
  INT64: '64位整型',
  SINGLE: '单精度',
  DOUBLE: '双精度',
  LONGBINARY: '二进制',
  TEXT: '变长文本',
  CHAR: '定长文本',
  WTEXT: '宽字符',
}
