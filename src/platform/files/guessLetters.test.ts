/*
 * Checks that `guessLetters` finds from the bytes alone which letters a text is in. Each row's
 * text is turned into bytes of the letters it names, and the guess must give back that very name.
 * Both directions read through `lettersOf`, so the rows test the choice between the tables, not
 * the tables themselves.
 */
import { expect, test } from 'vitest'
import { guessLetters } from './guessLetters'
import { lettersOf } from './letters'

/** Writes a text in old letters: by looking up which bytes are read as each sign. */
function written(text: string, letters: string): Uint8Array {
  const decoder = lettersOf(letters)
  const bytes = new Map<string, number[]>()
  const upper = Array.from({ length: 128 }, (_, i) => 128 + i)
  for (const first of upper)
    for (const second of upper.concat(Array.from({ length: 64 }, (_, i) => 64 + i))) {
      const pair = decoder.decode(Uint8Array.of(first, second))
      // Letters of one byte a sign read a pair as two signs, so they add nothing here. Of several
      // pairs for one sign the first stays.
      if ([...pair].length === 1 && !bytes.has(pair)) bytes.set(pair, [first, second])
    }
  // With "850", byte 129 is read as "ü", so "Süd" becomes 83, 129, 100.
  for (const one of upper) bytes.set(decoder.decode(Uint8Array.of(one)), [one])
  // Every sign must exist in the row's letters: a missing one would silently become byte 0.
  return Uint8Array.from([...text].flatMap((sign) => (sign < '\x80' ? sign.charCodeAt(0) : bytes.get(sign)!)))
}

// In "m², © 2020" both words count as lone signs and are dropped; all scores are then 0 and the
// first language, windows-1252, stays.
test.each([
  ['windows-1252', 'Süd'],
  ['windows-1252', 'Forlì'],
  ['windows-1252', 'm², © 2020'],
  ['windows-1252', 'Müller – Café «Étoile»'],
  ['windows-1252', 'Brunnen Süd, Obere Straße 5, Mühlgraben, Große Höhe'],
  ['windows-1252', "Forêt d'Évreux, Rue de l'Église, Château d'eau, Bâtiment nº 3"],
  ['windows-1252', 'Camino Viejo a Málaga, Peñón, Fuente de la Niña, Río Júcar'],
  ['windows-1252', 'Sjælland, Ørsted, Århus å, Skærbæk'],
  ['windows-1252', 'Dänemark, Österreich, Südafrika, Curaçao, Färöer, Réunion'],
  ['windows-1252', 'België, Oekraïne, Curaçao, Indonesië'],
  ['windows-1250', 'Příkop, Vodní nádrž, Lužánky, Česká třída, Křižovatka'],
  ['windows-1250', 'Łódź, ulica Źródlana, Mała Wieś, Żabia Góra, Święty Krzyż'],
  ['windows-1250', 'Őrség, Fűzfő, Szőlőhegy, Gyűjtőcsatorna'],
  ['windows-1254', 'Çeşme, Yağmur suyu, Iğdır, Şişli, Eskişehir kuyusu'],
  ['windows-1251', 'Река Волга, колодец, улица Ленина'],
  ['windows-1251', 'Колодец'],
  ['ibm866', 'Река Волга, колодец, улица Ленина'],
  ['850', 'Brunnen Süd, Obere Straße 5, Mühlgraben'],
  ['850', "Forêt d'Évreux, Rue de l'Église, Château d'eau"],
  ['852', 'Příkop, Vodní nádrž, Lužánky, Česká třída'],
  ['852', 'Łódź, ulica Źródlana, Mała Wieś, Święty Krzyż'],
  ['857', 'Çeşme, Yağmur suyu, Iğdır, Şişli'],
  ['737', 'Πηγάδι, οδός Αθηνών, Λίμνη'],
  ['windows-1253', 'Πηγάδι, οδός Αθηνών, Λίμνη'],
  ['windows-1251', 'колодец, насосная станция'],
  ['windows-1255', 'באר מים, רחוב הרצל, נחל'],
  ['windows-1256', 'بئر الماء، شارع النيل، المدرسة'],
  ['gbk', '水井'],
  ['gbk', '检查井 阀门 污水 DN300铸铁'],
  ['gbk', '南边水井，人民路，学校，A3号管道'],
  ['big5', '水井，中山路，臺北市大安區，學校'],
  ['shift_jis', '井戸、東京都、みどり公園、第三小学校'],
  ['euc-kr', '우물, 서울시 강남구, 중앙로, 초등학교'],
  ['utf-8', 'Straße 水井'],
  ['utf-8', '\ufeffa mark and English letters'],
])('%s: %s', (letters, text) => {
  // `written` knows at most two bytes a sign, too few for "水" in UTF-8.
  const bytes = letters === 'utf-8' ? new TextEncoder().encode(text) : written(text, letters)
  expect(guessLetters(bytes)).toBe(letters)
})
