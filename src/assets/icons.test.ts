import { afterEach, expect, test } from 'vitest'
import { ThemeType } from '@/constants/ThemeType'
import { GLOBAL } from '@/utils/GLOBAL'
import drawings from './drawings.json'
import { getPublicAssets } from './getPublicAssets'
import { getThemeAssets } from './getThemeAssets'
import { ownDrawings } from './ownDrawings'
import type { Picture } from './picture'

afterEach(() => {
  delete GLOBAL.ThemeType
})

function picturesIn(table: object, path = ''): [path: string, uri: string][] {
  return Object.entries(table).flatMap(([key, value]) =>
    'uri' in value ? [[`${path}${key}`, (value as Picture).uri]] : picturesIn(value, `${path}${key}.`),
  )
}

test.each([
  ['the light theme', ThemeType.LIGHT_THEME, getThemeAssets, 358],
  ['the dark theme', ThemeType.DARK_THEME, getThemeAssets, 358],
  ['every theme', undefined, getPublicAssets, 196],
])('every icon of %s has a drawing', (_, theme, read, count) => {
  GLOBAL.ThemeType = theme
  const pictures = picturesIn(read())
  const without = pictures.filter(
    ([, uri]) => !/ d="[Mm]/.test(decodeURIComponent(uri)) || uri.includes('undefined'),
  )
  expect(without).toEqual([])
  expect(pictures).toHaveLength(count)
})

test('no outline is empty', () => {
  const outlines = [
    ...Object.entries(drawings),
    ...Object.entries(ownDrawings).flatMap(([name, own]) => Object.values(own).map((part) => [name, part])),
  ]
  expect(outlines.filter(([, outline]) => !outline)).toEqual([])
})

test('a picture keeps its identity, so that a list row that is drawn again does not load it again', () => {
  expect(getThemeAssets().tabBar.tab_home).toBe(getThemeAssets().tabBar.tab_home)
})
