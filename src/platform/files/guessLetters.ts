import { lettersOf } from './letters'

/**
 * In which letters an old text is written that says nothing about it. Read in the right ones it has the letters that one
 * language uses most; read in others it has letters of several, signs within words, or capitals after small letters.
 */

/**
 * Letters by the name that `lettersOf` knows, and the commonest of a language beyond the English ones, the most
 * frequent first. What is read alike in several is the one of more trust.
 */
const languages: [letters: string, commonest: string, trust?: number][] = [
  ['windows-1252', 'üäöß'],
  ['windows-1252', 'éèàêç’îôûâëïùœ'],
  ['windows-1252', 'óíáéñúü'],
  ['windows-1252', 'ãçáéêíóúâôàõ'],
  ['windows-1252', 'àèìòùé'],
  ['windows-1252', 'äöåé'],
  ['windows-1252', 'øåæéö'],
  ['windows-1252', 'ëçéïöü'],
  ['windows-1254', 'ışüçğöi̇âî'],
  ['windows-1252', 'íáðöéóúþæý'],
  // Several of them in one table.
  ['windows-1252', 'éüöäàèçóíáßñôêâøåëîïûùãòìúœæõ', 0.95],
  ['windows-1250', 'áíéýčšžěřúůľťňóôďäŕĺ'],
  ['windows-1250', 'łąęóżśćńź'],
  ['windows-1250', 'áéöóőüíúű', 0.97],
  ['windows-1250', 'čšžćđ', 0.98],
  ['windows-1250', 'ăţşîâ'],
  ['windows-1257', 'āīšėųžūēąįäõüöčņļęķģ', 0.9],
  ['windows-1251', 'оеаинтсрвлкмдпуяыьгзбчйхжшюцщэ'],
  ['ibm866', 'оеаинтсрвлкмдпуяыьгзбчйхжшюцщэ', 0.8],
  ['850', 'üäöß', 0.8],
  ['850', 'éèàêçîôûâëïù', 0.8],
  ['850', 'óíáéñúü', 0.8],
  ['850', 'ãçáéêíóúâôà', 0.8],
  ['850', 'äöåé', 0.8],
  ['850', 'øåæéö', 0.8],
  ['850', 'ëçéïöü', 0.8],
  ['850', 'íáðöéóúþæý', 0.8],
  ['852', 'áíéýčšžěřúůľťňóôďäŕĺ', 0.8],
  ['852', 'łąęóżśćńź', 0.8],
  ['852', 'áéöóőüíúű', 0.8],
  ['852', 'čšžćđ', 0.8],
  ['852', 'ăţşîâ', 0.8],
  ['775', 'āīšėųžūēąįäõüöčņļęķģ', 0.7],
  ['857', 'ışüçğöi̇âî', 0.8],
  ['737', 'αοιετσνηυρπκμλςήάωίόέγδθχύβφώ', 0.7],
  ['koi8-r', 'оеаинтсрвлкмдпуяыьгзбчйхжшюцщэ', 0.8],
  ['windows-1253', 'αοιετσνηυρπκμλςήάωίόέγδθχύβφώ'],
  ['862', 'יוהלאתרבשמנעדחקפגכםטזןךצףץ', 0.8],
  ['720', 'اليمنوترةبدعسفهكقحأجشطصخءىذزضثئغإظآؤ', 0.8],
  ['windows-1255', 'יוהלאתרבשמנעדחקפגכסםטזןךצףץ'],
  ['windows-1256', 'اليمنوترةبدعسفهكقحأجشطصخءىذزضثئغإظآؤ'],
  [
    'gbk',
    '的一是在不了有和人这中大为上个国我以要他时来用们生到作地于出就分对成会可主发年动同工也能下过子说产种面而方后多定行学法所民得经十三之进着等部度家电力里如水化高自二理起小物现实加量都两体制机当使点从业本去把性好应开它合还因由其些然前外天政四日那社义事平形相全表间样与关各重新线内数正心反你明看原又么利比或但质气第向道命此变条只没结解问意建月公无系军很情者最立代想已通并提直题党程展五果料象员革位入常文总次品式活设及管特件长求老头基资边流路级少图山统接知较将组见计别她手角期根论运农指几九区强放决西被干做必战先回则任取据处队南给色光门即保治北造百规热领七海口东导器压志世金增争济阶油思术极交受联什认六共权收证改清己美再采转更单风切打白教速花带安场身车例真务具万每目至达走积示议声报斗完类八离华名确才科张信马节话米整空元况今集温传土许步群广石记需段研界拉林律叫且究观越织装影算低持音众书布复容儿须际商非验连断深难近矿千周委素技备半办青省列习响约支般史感劳便团往酸历市克何除消构府称太准精值号率族维划选标写存候毛亲快效斯院查江型眼王按格养易置派层片始却专状育厂京识适属圆包火住调满县局照参红细引听该铁价严井村镇乡街桥站河湖池沟渠管房屋楼园店校医',
  ],
  [
    'big5',
    '的一是在不了有和人這中大為上個國我以要他時來用們生到作地於出就分對成會可主發年動同工也能下過子說產種面而方後多定行學法所民得經十三之進著等部度家電力裡如水化高自二理起小物現實加量都兩體制機當使點從業本去把性好應開它合還因由其些然前外天政四日那社義事平形相全表間樣與關各重新線內數正心反你明看原又麼利比或但質氣第向道命此變條只沒結解問意建月公無系軍很情者最立代想已通並提直題程展五果料象員位入常文總次品式活設及管特件長求老頭基資邊流路級少圖山統接知較將組見計別手角期根論運農指幾九區強放決西被做必戰先回則任取據處隊南給色光門即保治北造百規熱領七海口東臺灣灣市縣鄉鎮村里鄰井街橋站河湖池溝渠房屋樓園店校醫',
  ],
  [
    'shift_jis',
    'のにるたをはしがでてとないれかさっりものらよすこうあくきまえどだそめけつわじせおみろばやひびちごげほぶべゆぐむへぼふずねぬぞぎざづぜアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワンガギグゲゴザジズゼゾダデドバビブベボパピプペポッャュョー日本人大中国年月市町村区県府都道郡字東西南北京上下山川田野島水井戸池橋駅路線町丁目番地前後新原木林森高小石谷岡崎浜港海湖沼沢坂松竹梅吉福長古宮寺神社学校公園',
    0.95,
  ],
  [
    'euc-jp',
    'のにるたをはしがでてとないれかさっりものらよすこうあくきまえどだそめけつわじせおみろばやひびちごげほぶべゆぐむへぼふずねぬぞぎざづぜアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワンガギグゲゴザジズゼゾダデドバビブベボパピプペポッャュョー日本人大中国年月市町村区県府都道郡字東西南北京上下山川田野島水井戸池橋駅路線町丁目番地前後新原木林森高小石谷岡崎浜港海湖沼沢坂松竹梅吉福長古宮寺神社学校公園',
  ],
  [
    'euc-kr',
    '이다는을의에가고하지은로기사한도리시어서나아대를인자그있수일정해전부것주으보라만상구게과들장면성여스안제원신공오동마러무선소세조우계경화용문관비물년미군산강남북읍천역길교방중당광국학중서울포양평진호청충경전제항곡송금영',
  ],
]

/** Signs that stand in texts of any language. */
const signs = new Set('°²³½¼¾±µ§©®«»–—‘’“”„…€£×·№')
/** Languages with thousands of signs, of which no list has all. */
const wide = /(?![｡-ﾟ])[\p{Script=Han}\p{Script=Hangul}\p{Script=Hiragana}\p{Script=Katakana}]/u
const western = new TextDecoder('windows-1252')
const wordsLooked = 2000

/**
 * Which letters a sample is written in, by the name that `lettersOf` knows. It may begin and end anywhere. `isLikely`
 * says which ones come into question.
 */
export function guessLetters(
  sample: Uint8Array,
  isLikely: (letters: string) => boolean = () => true,
): string {
  if (isUtf8(sample)) return 'utf-8'
  const words = wordsIn(sample).filter((word) => !isLikely(western.encoding) || !isSign(word))
  let best = { letters: 'windows-1252', score: Number.NEGATIVE_INFINITY }
  const read = new Map<string, string[]>()
  for (const [letters, commonest, trust = 1] of languages) {
    if (!isLikely(letters)) continue
    let texts = read.get(letters)
    if (!texts) {
      const decoder = lettersOf(letters)
      texts = words.map((word) => decoder.decode(word))
      read.set(letters, texts)
    }
    const step = (/\p{Script=Latin}/u.test(commonest) ? 0.2 : 0.3) / commonest.length
    const common = new Map([...commonest].map((sign, rank) => [sign, trust - step * rank]))
    const score = texts.reduce(
      (sum, text, place) => sum + likeness(text, common) * beyondAscii(words[place]!),
      0,
    )
    if (score > best.score) best = { letters, score }
  }
  return best.letters
}

/** "30°": a lone sign of the western letters is most likely that. */
const isSign = (word: Uint8Array) =>
  beyondAscii(word) === 1 && signs.has(western.decode(word.filter((byte) => byte > 127)))

const beyondAscii = (word: Uint8Array) => word.reduce((count, byte) => count + (byte > 127 ? 1 : 0), 0)

/** From 1, when all letters of a word are the commonest of a language, down. */
function likeness(word: string, common: ReadonlyMap<string, number>): number {
  let [sum, count] = [0, 0]
  for (const sign of word) {
    if (sign < '\x80') continue
    count++
    const known = common.get(sign.toLowerCase())
    if (known) sum += known
    else if (sign === '\ufffd') sum -= 5
    else if (wide.test(sign)) sum += 0.3
    else sum -= /\p{L}/u.test(sign) || signs.has(sign) ? 0.3 : 1
  }
  // Only Chinese, Japanese and Korean words stand beside English letters without a blank, but not between them.
  const isMixed =
    (wide.test(word) && /[a-z][^\0-\x7f]+[a-z]/.test(word)) ||
    (/[a-z]/i.test(word) &&
      /[｡-ﾟ\p{Script=Cyrillic}\p{Script=Greek}\p{Script=Arabic}\p{Script=Hebrew}]/u.test(word))
  // Latin words have English letters too.
  const isOdd = /^[^a-z]*$/i.test(word) && /\p{Script=Latin}.*\p{Script=Latin}/u.test(word)
  const isDisordered = /\p{Ll}\p{Lu}/u.test(word)
  return sum / Math.max(count, 1) - (isMixed || isOdd ? 1 : 0) - (isDisordered ? 0.5 : 0)
}

/** Words with something else than English letters. No letter of any kind has a second byte below "@". */
function wordsIn(sample: Uint8Array): Uint8Array[] {
  const words: Uint8Array[] = []
  let start = 0
  for (let i = 0; i <= sample.length && words.length < wordsLooked; i++) {
    if (i < sample.length && sample[i]! >= 0x40) continue
    const word = sample.subarray(start, i)
    if (word.some((byte) => byte > 127)) words.push(word)
    start = i + 1
  }
  return words
}

/** A cell, or the sample's end, may have cut a letter in two: a few broken ones say nothing. */
function isUtf8(sample: Uint8Array): boolean {
  let [whole, broken] = [0, 0]
  // The mark that some texts begin with shows it, too.
  const decoder = new TextDecoder('utf-8', { ignoreBOM: true })
  for (const sign of decoder.decode(sample, { stream: true }))
    if (sign === '\ufffd') broken++
    else if (sign > '\x7f') whole++
  return whole > 0 ? broken * 10 <= whole : sample.every((byte) => byte < 128)
}
