/*
 * Checks which of five file names are left by entries of the menu of kinds and of the menu of
 * patterns.
 */
import { expect, test } from 'vitest'
import { filesOfKind } from './filesOfKind'

/**
 * The capitals of OLD.SHP check that the case of an ending doesn't matter.
 */
const files = ['utm.prj', 'roads.shp', 'OLD.SHP', 'photo.tif', 'map.xml'].map((name) => ({ name }))

test.each([
  [0, 0, 'All', 'utm.prj roads.shp OLD.SHP photo.tif map.xml'],
  [0, 1, 'Shape', 'utm.prj roads.shp OLD.SHP'],
  [0, 4, 'Image', 'photo.tif'],
  [1, 4, '*.tif', 'photo.tif'],
  [1, 7, '*.xml', 'map.xml'],
])('entry %2$i of menu %1$i leaves %4$s', (menu, place, entry, left) => {
  expect(filesOfKind(files, menu, place, entry).map(({ name }) => name)).toEqual(left.split(' '))
})
