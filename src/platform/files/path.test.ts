/*
 * Checks cleanPath, resolvePath and extension against tables of inputs, each with the result or
 * the 'bad-name' error it must give.
 */
import { expect, test } from 'vitest'
import { cleanPath, extension, resolvePath } from './path'

test.each([
  ['/Quorvi/Cache/', '/Quorvi/Cache'],
  ['//Quorvi//Cache', '/Quorvi/Cache'],
  ['file:///Quorvi/a b.png', '/Quorvi/a b.png'],
  ['', '/'],
])('"%s" is the path "%s"', (path, clean) => {
  expect(cleanPath(path)).toBe(clean)
})

// cleanPath resolves no dots, even where the result would stay inside the tree.
test.each(['/Quorvi/User/../Common', '/Quorvi/User/./Data', '/Quorvi/a\\b'])('refuses "%s"', (path) => {
  expect(() => cleanPath(path)).toThrow(expect.objectContaining({ code: 'bad-name' }))
})

test.each([
  ['Data/Map/a.xml', '/User/Data/Map/a.xml'],
  ['./Data\\Map\\a.xml', '/User/Data/Map/a.xml'],
  ['Data/../Map/a.xml', '/User/Map/a.xml'],
  ['', '/User'],
])('finds "%s" inside its folder', (relative, path) => {
  expect(resolvePath('/User/', relative)).toBe(path)
})

// In 'a/../../b' the first '..' takes back 'a' and the second finds nothing left to take, which
// counts as leaving.
test.each(['../a', 'a/../../b', '..\\a', '/etc/a', '\\\\server\\a', 'C:\\a', 'c:/a'])(
  '"%s" can not leave its folder',
  (relative) => {
    expect(() => resolvePath('/User', relative)).toThrow(expect.objectContaining({ code: 'bad-name' }))
  },
)

test.each([
  ['/a.b/Map.v2.XML', 'xml'],
  ['/a.b/Map', ''],
  ['/a/.hidden', ''],
])('the extension of %s is "%s"', (path, ending) => {
  expect(extension(path)).toBe(ending)
})
