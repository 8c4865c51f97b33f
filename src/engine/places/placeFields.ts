import { FieldType } from '../codes/FieldType'
import type { Field } from '../data/types'

/** What fields that tell of a place are called, in small letters. An earlier word counts before a later one. */
const known = {
  name: 'name pointname roadname title label nom ad adı isim 名称 名字 名称 名前 الاسم'.split(' '),
  category:
    'category kind type amenity use class catégorie kategori tür 类别 类型 分类 種類 カテゴリ الفئة'.split(
      ' ',
    ),
  address: 'address addr adresse adres street 地址 住所 العنوان'.split(' '),
}

const texts: number[] = [FieldType.TEXT, FieldType.WTEXT, FieldType.CHAR]

export type PlaceFields = { [Kind in keyof typeof known]?: string }

/** The fields of a dataset that tell what is at a place, by their names or captions. */
export function placeFields(fields: readonly Field[]): PlaceFields {
  const find = (names: readonly string[]) =>
    names
      .map((wanted) =>
        fields.find(
          ({ type, name, caption }) =>
            texts.includes(type) && [name, caption].some((each) => each.toLowerCase() === wanted),
        ),
      )
      .find(Boolean)?.name
  return { name: find(known.name), category: find(known.category), address: find(known.address) }
}
