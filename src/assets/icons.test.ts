/*
 * Walks the icon tables to check that their names lead to real outlines, then checks that pictures
 * are shared where they should be and differ where they must. The theme is a global value that the
 * asset functions read at each call, so tests set it first and it is cleared after each.
 */
import { afterEach, expect, test } from 'vitest'
import { DatasetType, ThemeType as EngineThemes } from '@/bridge/EngineBridge'
import { ThemeType } from '@/constants/ThemeType'
import { GLOBAL } from '@/utils/GLOBAL'
import drawings from './drawings.json'
import { getLayerIconByType, getLayerWhiteIconByType } from './getLayerIconByType'
import { getPublicAssets } from './getPublicAssets'
import { getThemeAssets } from './getThemeAssets'
import { getThemeIconByType, getThemeWhiteIconByType } from './getThemeIconByType'
import { getToolAssets } from './getToolAssets'
import { ownDrawings } from './ownDrawings'
import type { Picture } from './picture'

afterEach(() => {
  delete GLOBAL.ThemeType
})

/**
 * A value with a `uri` is a picture; anything else is a group to go into, which gives paths such
 * as `tabBar.tab_home`. Reading the entries runs the getters, so each picture is really drawn. The
 * getters must be enumerable to be found here.
 */
function picturesIn(table: object, path = ''): [path: string, uri: string][] {
  return Object.entries(table).flatMap(([key, value]) =>
    'uri' in value ? [[`${path}${key}`, (value as Picture).uri]] : picturesIn(value, `${path}${key}.`),
  )
}

// The counts keep a walk that finds too little from passing. They change with each icon that is
// added to or removed from these tables.
test.each([
  ['the light theme', ThemeType.LIGHT_THEME, getThemeAssets, 372],
  ['the dark theme', ThemeType.DARK_THEME, getThemeAssets, 372],
  ['every theme', undefined, getPublicAssets, 268],
])('every icon of %s has a drawing', (_, theme, read, count) => {
  GLOBAL.ThemeType = theme
  const pictures = picturesIn(read())
  // SVG path data has to begin with a move, M or m. The word "undefined" betrays a missing value
  // that was pasted into the picture's text.
  const without = pictures.filter(
    ([, uri]) => !/ d="[Mm]/.test(decodeURIComponent(uri)) || uri.includes('undefined'),
  )
  expect(without).toEqual([])
  expect(pictures).toHaveLength(count)
})

test('every icon of the map tools has a drawing', () => {
  const pictures = picturesIn(getToolAssets())
  expect(pictures.filter(([, uri]) => !/ d="[Mm]/.test(decodeURIComponent(uri)))).toEqual([])
})

test('no outline is empty', () => {
  // Takes the parts of each own drawing singly, paired with its name, so that a failure tells
  // which drawing is empty.
  const outlines = [
    ...Object.entries(drawings),
    ...Object.entries(ownDrawings).flatMap(([name, own]) => Object.values(own).map((part) => [name, part])),
  ]
  expect(outlines.filter(([, outline]) => !outline)).toEqual([])
})

test('a picture keeps its identity, so that a list row that is drawn again does not load it again', () => {
  // Each read runs the getter again, so this holds just as long as `picture` hands out the same
  // object for the same name and ink.
  expect(getThemeAssets().tabBar.tab_home).toBe(getThemeAssets().tabBar.tab_home)
})

test('kinds of layers and themes can be told apart, and an unknown kind has its own picture', () => {
  const { POINT, PointZ, LINE, REGION, TEXT, CAD, IMAGE, GRID, Network, TABULAR } = DatasetType
  const kinds = ['layerGroup', POINT, LINE, REGION, TEXT, CAD, IMAGE, GRID, Network, TABULAR]
  const pictures = [...kinds.map(getLayerIconByType), ...Object.values(EngineThemes).map(getThemeIconByType)]
  // Ten kinds of layers, with the unknown picture for `TABULAR`, and ten drawings of themes make
  // 20. The set compares by identity, so two kinds that came to share a picture would lower the
  // number.
  expect(new Set(pictures).size).toBe(20)
  expect(getLayerIconByType(PointZ)).toBe(getLayerIconByType(POINT))
  expect(getThemeWhiteIconByType(-1)).toBe(getThemeAssets().layerType.icon_unknown_selected)
  expect(getLayerWhiteIconByType(TABULAR)).toBe(getThemeAssets().layerType.icon_unknown_selected)
})
