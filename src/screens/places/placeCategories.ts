import { getThemeAssets } from '@/assets'
import { AudioKeywords } from '@/constants/AudioKeywords'
import { words } from '@/language'

type Texts = ReturnType<typeof words>['Map_PoiTitle']
type Icon = keyof ReturnType<typeof getThemeAssets>['search']

interface Category {
  title: keyof Texts
  icon: Icon
  /** What people say for it; its key is also what data of this house call it. */
  said: keyof typeof AudioKeywords.searchKeys
  /** What other data call such places besides, parted by commas. */
  own: string
}

/** The kinds of places that can be looked for, in the order of their tiles. */
const categories: readonly Category[] = [
  {
    title: 'FOOD',
    icon: 'search_icon_food',
    said: 'FOOD',
    own: 'cafe,café,fast food,bakery,canteen,bar,pub,boulangerie,lokanta,restoran,レストラン,مطعم',
  },
  {
    title: 'SCENE',
    icon: 'search_icon_scenic',
    said: 'SCENIC',
    own: 'museum,monument,viewpoint,musée,müze,観光地,متحف',
  },
  { title: 'BANK', icon: 'search_icon_bank', said: 'BANK', own: 'atm,banque,banka,銀行,بنك' },
  {
    title: 'SUPERMARKET',
    icon: 'search_icon_market',
    said: 'MARKET',
    own: 'grocery,convenience,supermarché,süpermarket,スーパー,سوبرماركت',
  },
  {
    title: 'HOTEL',
    icon: 'search_icon_hotel',
    said: 'HOTEL',
    own: 'hostel,guest house,motel,hôtel,otel,ホテル,فندق',
  },
  {
    title: 'TOILET',
    icon: 'search_icon_toilet',
    said: 'TOILET',
    own: 'toilets,wc,toilettes,tuvalet,トイレ,مرحاض',
  },
  {
    title: 'BUS_STOP',
    icon: 'search_icon_bus',
    said: 'BUS',
    own: 'bus station,arrêt de bus,otobüs durağı,バス停,موقف حافلات',
  },
  {
    title: 'PARKING_LOT',
    icon: 'search_icon_park',
    said: 'PARK',
    own: 'parking,parking lot,car park,otopark,駐車場,موقف سيارات',
  },
  {
    title: 'HOSPITAL',
    icon: 'search_icon_hospital',
    said: 'HOSPITAL',
    own: 'clinic,hôpital,hastane,病院,مستشفى',
  },
  {
    title: 'GAS_STATION',
    icon: 'search_icon_gas_station',
    said: 'GAS_STATION',
    own: 'fuel,petrol station,filling station,station service,benzin istasyonu,ガソリンスタンド,محطة وقود',
  },
  {
    title: 'MARKET',
    icon: 'search_icon_mall',
    said: 'MALL',
    own: 'shopping centre,shopping center,centre commercial,alışveriş merkezi,商業施設,مركز تسوق',
  },
  {
    title: 'SUBWAY',
    icon: 'search_icon_subway',
    said: 'SUBWAY',
    own: 'metro,subway station,métro,地下鉄,مترو',
  },
]

/** The tiles, in the present language. */
export const getPoiCategories = () =>
  categories.map(({ title, icon }) => ({
    title: words().Map_PoiTitle[title],
    icon: getThemeAssets().search[icon],
  }))

const isSame = (a: string, b: string) => a.toLowerCase() === b.toLowerCase()

/** All that data call a kind of place, by the title of its tile. */
export function categoryTitled(keyWords: string): string[] | undefined {
  const category = categories.find(({ title }) => isSame(words().Map_PoiTitle[title], keyWords))
  return category && wordsOf(category)
}

/** The same by any word for it. */
export function categorySaid(keyWords: string): string[] | undefined {
  return categories.map(wordsOf).find((known) => known.some((word) => isSame(word, keyWords)))
}

const wordsOf = ({ title, said, own }: Category) => [
  words().Map_PoiTitle[title],
  said,
  ...AudioKeywords.searchKeys[said].split(','),
  ...own.split(','),
]
