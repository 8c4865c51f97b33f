/*
 * Ties each slider bar for the style of a mark to the engine calls that read and write its number.
 * readNumber gives the slider its start value, range and title; writeNumber sends a new value to
 * the same mark, found by layer path and id. A bar without an entry is harmless to both: one
 * answers undefined, the other does nothing.
 */
import { OMap, type SelectedObject } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { type LanguagePack, words } from '@/language'
import type { TouchProgressInfo } from '../../FunctionModule'

/**
 * The engine's functions are stored as bare references and called on the entry, so they must not
 * need OMap as their "this".
 */
interface MarkNumber {
  title: keyof LanguagePack['Map_Main_Menu']
  unit?: string
  range: readonly [number, number]
  read(layerPath: string, id: number): Promise<number>
  write(value: number, layerPath: string, id: number): Promise<unknown>
}

/**
 * Shared by lines and the borders of regions, which use the same engine calls for their width.
 */
const width: MarkNumber = {
  title: 'STYLE_LINE_WIDTH',
  unit: 'mm',
  range: [1, 20],
  read: OMap.getTaggingLineWidth,
  write: OMap.setTaggingLineWidth,
}
const transparency: MarkNumber = {
  title: 'STYLE_TRANSPARENCY',
  unit: '%',
  range: [0, 100],
  read: OMap.getTaggingAlpha,
  write: OMap.setTaggingAlpha,
}

/** The numbers in a mark's style, by the bar that changes them. */
const numbers: Record<string, MarkNumber> = {
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_LINE_WIDTH]: width,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_REGION_BORDER_WIDTH]: width,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_POINT_SIZE]: {
    title: 'STYLE_SYMBOL_SIZE',
    unit: 'mm',
    range: [1, 100],
    read: OMap.getTaggingMarkerSize,
    write: OMap.setTaggingMarkerSize,
  },
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_POINT_ROTATION]: {
    title: 'STYLE_ROTATION',
    unit: '°',
    range: [0, 360],
    read: OMap.getTaggingAngle,
    write: OMap.setTaggingAngle,
  },
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_POINT_TRANSPARENCY]: transparency,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_REGION_TRANSPARENCY]: transparency,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_TEXT_FONT_SIZE]: {
    title: 'STYLE_FONT_SIZE',
    range: [1, 20],
    read: OMap.getTaggingTextSize,
    write: OMap.setTaggingTextSize,
  },
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_TEXT_ROTATION]: {
    title: 'STYLE_ROTATION',
    unit: '°',
    range: [0, 360],
    read: OMap.getTaggingTextAngle,
    write: OMap.setTaggingTextAngle,
  },
}

export const isNumber = (bar: string) => bar in numbers

/** For the slider: a whole number within the range. */
export async function readNumber(
  bar: string,
  { layerInfo, id }: SelectedObject,
): Promise<TouchProgressInfo | undefined> {
  const number = numbers[bar]
  if (!number) return undefined
  const { title, unit, range } = number
  // Decimals go first, then the range holds the result: a width of 22.7 becomes 22 and is shown as
  // 20, and 0.4 becomes 0 and is shown as 1. Only the slider gets the held value; the mark is not
  // written here.
  const value = Math.trunc(await number.read(layerInfo.path, id))
  const held = Math.min(range[1], Math.max(range[0], value))
  return { value: held, range, title: words().Map_Main_Menu[title], unit }
}

/**
 * Passes the value on as it comes; the range is not applied here.
 */
export const writeNumber = (bar: string, value: number, { layerInfo, id }: SelectedObject) =>
  numbers[bar]?.write(value, layerInfo.path, id)
