/*
 * Names data field types in Japanese, spelling out the integer widths as 16, 32 and 64 bits.
 */
import type { LanguagePack } from '../LanguagePack'

export const FieldType: LanguagePack['FieldType'] = {
  BOOLEAN: 'ブール型',
  BYTE: 'バイト型',
  INT16: '16ビット整数型',
  INT32: '32ビット整数型',
  INT64: '64ビット整数型',
  SINGLE: '単精度型',
  DOUBLE: '倍精度型',
  LONGBINARY: 'バイナリ型',
  TEXT: '可変長テキスト',
  CHAR: '定数テキスト',
  WTEXT: 'ワイド文字型',
}
