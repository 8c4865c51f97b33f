/*
 * Runs small drawings written as text through the real library and reads back what arrives. In
 * both tests translateDrawing fills a data file in memory, and drawnFeatures then yields its
 * objects. The first test looks at letters, the second at collections and at a table longer than
 * its drawing.
 */
import { expect, test } from 'vitest'
import { MemoryHandle } from '../storage/MemoryHandle'
import { deviceBytes } from './deviceBytes'
import { Library } from './Library'
import { drawnFeatures, translateDrawing } from './readDrawing'
import { withDatasource } from './withDatasource'

const drawing = (letters: string, text: string) =>
  [
    ...['0', 'SECTION', '2', 'HEADER', '9', '$ACADVER', '1', 'AC1009', '9', '$DWGCODEPAGE', '3', letters],
    ...['0', 'ENDSEC', '0', 'SECTION', '2', 'ENTITIES', '0', 'TEXT', '8', 'walls', '10', '1', '20', '2'],
    ...['40', '1', '1', text, '0', 'ENDSEC', '0', 'EOF', ''],
  ].join('\r\n')

test('drawings are read in the letters that they name, one after another', async () => {
  // One library reads both drawings, so the code page chosen for the first must not linger for the
  // second.
  const library = await Library.load()
  const textIn = async (content: string) => {
    const [given, into] = [new MemoryHandle(), new MemoryHandle()]
    // One byte per letter: E1 is ß in code page 850, while 1252 has ß at DF.
    given.write(Buffer.from(content, 'latin1'), { at: 0 })
    const files = { 'old.dxf': deviceBytes(given) }
    translateDrawing(library, 'DXF', 'old.dxf', files, { path: 'into', handle: into }, () => {})
    return withDatasource(into, (file) => [...drawnFeatures(file, false).read()][0]!.text)
  }
  expect(await textIn(drawing('dos850', 'Stra\xe1e'))).toBe('Straße')
  expect(await textIn(drawing('ANSI_1252', 'Stra\xdfe'))).toBe('Straße')
})

/**
 * Three objects for the three table rows x, y and z; the second gathers a line and some points.
 */
const gathered = `Version 300
Delimiter ","
CoordSys Earth Projection 1, 104
Columns 1
  name Char(9)
Data

Point 1 2
  Collection 2
Pline 2
3 4
5 6
Multipoint 2
7 8
9 9
Point 5 5
`

test('what a MIF file gathers comes apart, and one that ends too soon is refused', async () => {
  const library = await Library.load()
  const shapesIn = (drawing: string) => {
    const into = new MemoryHandle()
    const files = Object.fromEntries(
      Object.entries({ 'a.mif': drawing, 'a.mid': '"x"\n"y"\n"z"\n' }).map(([name, content]) => {
        const given = new MemoryHandle()
        given.write(Buffer.from(content), { at: 0 })
        return [name, deviceBytes(given)]
      }),
    )
    translateDrawing(library, 'MapInfo File', 'a.mif', files, { path: 'into', handle: into }, () => {})
    return withDatasource(into, (file) =>
      [...drawnFeatures(file, false).read()].map(
        ({ geometry, values }) => `${values.name} ${geometry?.type}`,
      ),
    )
  }
  // Parts of collections are translated in a second pass, so z comes before both halves of y.
  expect(await shapesIn(gathered)).toEqual(['x Point', 'z Point', 'y LineString', 'y MultiPoint'])
  // One point is left against three rows. The error is thrown at once, not as a rejected promise,
  // hence the plain function.
  expect(() => shapesIn(gathered.replace(/ {2}Collection.*/s, ''))).toThrow('fewer objects')
})
