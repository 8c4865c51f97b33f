/*
 * Lists the ways to clean up roads with their texts, icons and the steps they ask for. Which of
 * prompt, next and touch an entry has steers the tool: next alone asks for a second road, touch
 * alone for a place from the start, and both for a road and then a place. Entries with neither
 * need one road only.
 */
import { getPublicAssets, getToolAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import type { TouchType } from '@/constants/TouchType'
import { type LanguagePack, words } from '@/language'
import type { ToolCode } from '../../FunctionModule'

const {
  MAP_TOPO_SMOOTH,
  MAP_TOPO_SPLIT_LINE,
  MAP_TOPO_SPLIT,
  MAP_TOPO_EXTEND_LINE,
  MAP_TOPO_TRIM_LINE,
  MAP_TOPO_RESAMPLE_LINE,
  MAP_TOPO_CHANGE_DIRECTION,
  MAP_TOPO_OBJECT_EDIT,
} = ConstToolType

type Icon = keyof ReturnType<typeof getPublicAssets>['navigation']

/**
 * Entries are checked against this shape, yet keep their exact keys for CleaningCode.
 */
interface Operation {
  title: keyof LanguagePack['Map_Main_Menu']
  image?: Icon
  /** What the user is told to do first. */
  prompt?: keyof LanguagePack['Prompt']
  /** What is asked for once the first road is chosen. */
  next?: keyof LanguagePack['Prompt']
  /** A tap means this place of a road, not the road: from the beginning, or after the first road is chosen. */
  touch?: TouchType
}

/** The ways to clean roads up, by the code of their bar. */
export const operations = {
  [MAP_TOPO_SMOOTH]: {
    title: 'MAP_TOPO_SMOOTH',
    image: 'icon_increment_smooth',
    prompt: 'SELECT_LINE_SMOOTH',
  },
  [MAP_TOPO_SPLIT_LINE]: {
    title: 'MAP_TOPO_SPLIT_LINE',
    image: 'icon_increment_line_split_line',
    prompt: 'SELECT_BASE_LINE',
    next: 'SELECT_SECOND_LINE',
  },
  [MAP_TOPO_SPLIT]: {
    title: 'MAP_TOPO_SPLIT',
    image: 'icon_incremnent_split',
    prompt: 'SELECT_A_POINT_INLINE',
    touch: 'MAP_TOPO_SPLIT_BY_POINT',
  },
  [MAP_TOPO_EXTEND_LINE]: {
    title: 'MAP_TOPO_EXTEND',
    image: 'icon_increment_extend',
    prompt: 'SELECT_BASE_LINE',
    next: 'SELECT_EXTEND_LINE',
    touch: 'MAP_TOPO_EXTEND_LINE',
  },
  [MAP_TOPO_TRIM_LINE]: {
    title: 'MAP_TOPO_TRIM',
    image: 'icon_incremnent_trim',
    prompt: 'SELECT_BASE_LINE',
    next: 'SELECT_TRIM_LINE',
    touch: 'MAP_TOPO_TRIM_LINE',
  },
  [MAP_TOPO_RESAMPLE_LINE]: {
    title: 'MAP_TOPO_RESAMPLE',
    image: 'icon_increment_resample',
    prompt: 'SELECT_RESAMPLE_LINE',
  },
  [MAP_TOPO_CHANGE_DIRECTION]: {
    title: 'MAP_TOPO_CHANGE_DIRECTION',
    image: 'icon_increment_change_direction',
    prompt: 'SELECT_CHANGE_DIRECTION_LINE',
  },
  [MAP_TOPO_OBJECT_EDIT]: { title: 'OBJ_EDIT' },
} as const satisfies Record<string, Operation>

export type CleaningCode = keyof typeof operations
/**
 * The list of ways shows in this order, which for codes that aren't whole numbers is the order of
 * the entries above.
 */
export const cleaningCodes = Object.keys(operations) as CleaningCode[]

/**
 * Takes the code of whatever bar is showing, hence the cast. Bars that aren't a way to clean up,
 * such as the list itself, have no entry and give undefined, so callers fall back to an empty
 * object or use optional access.
 */
export const operationOf = (type: ToolCode | undefined): Operation | undefined =>
  (operations as Record<ToolCode, Operation>)[type ?? '']

export const titleOf = (code: CleaningCode): string => words().Map_Main_Menu[operations[code].title]

export function imageOf(code: CleaningCode) {
  // Read through the wider type because MAP_TOPO_OBJECT_EDIT has no image and takes the general
  // icon for editing instead.
  const { image }: Operation = operations[code]
  return image ? getPublicAssets().navigation[image] : getToolAssets().mark.edit
}
