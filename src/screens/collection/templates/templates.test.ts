/*
 * Checks the template tools without a device: the file functions are replaced by a map in memory
 * or a fixed text. The first two tests cover writing and reading XML, the third the codes that
 * edits of the tree give out, and the last one the bounds of number fields.
 */
import { expect, test, vi } from 'vitest'
import { FileTools } from '@/utils/FileTools'
import { addChild, addRoot, defaultTree, insertAfter, nodeAt, removeNode } from './editNodes'
import { withinRange } from './numberRange'
import type { TemplateNode } from './TemplateNode'
import { XMLUtil } from './XMLUtil'

/**
 * The name holds characters that XML must escape. The three fields differ in their preset: an
 * empty value beside a default, a default alone, and neither.
 */
const oak: TemplateNode = {
  code: '0100',
  name: 'Oak & "elm" <1>',
  type: 1,
  datasourceAlias: 'Field',
  datasetName: 'Trees',
  fields: [
    { name: 'species', caption: 'Art', value: '', defaultValue: 5 },
    { name: 'height', defaultValue: 5 },
    { name: 'note' },
  ],
  childGroups: [
    { code: '0100_0', name: 'Young', type: '', datasourceAlias: '', datasetName: '', fields: [] },
  ],
}

test('a template comes back from its file as it was written', async () => {
  const files = new Map<string, string>()
  // `Map.set` returns the map, so `Boolean` makes this the true of a successful write.
  vi.spyOn(FileTools, 'writeFile').mockImplementation(async (path, text) => Boolean(files.set(path, text)))
  vi.spyOn(FileTools, 'readFile').mockImplementation(async (path) => {
    if (!files.has(path)) throw new Error('There is no such file')
    return files.get(path)!
  })
  const path = '/Template/Trees.xml'
  const written = await XMLUtil.writeXML(path, [oak])
  expect(written).toMatchObject({ xmlObj: { featureSymbol: { template: [{ $: { name: 'Trees' } }] } } })

  let read: TemplateNode[] = []
  expect(await XMLUtil.readXML(path, (nodes) => (read = nodes))).toBe(true)
  const [{ fields, childGroups, ...attributes }] = read as [TemplateNode]
  // The type went in as the number 1 and comes back as its name.
  expect(attributes).toEqual({
    code: '0100',
    name: 'Oak & "elm" <1>',
    type: 'Point',
    datasourceAlias: 'Field',
    datasetName: 'Trees',
  })
  // An empty value wins over the default 5, while a field with only the default gets the text "5".
  expect(fields.map(({ name, caption, value }) => [name, caption, value])).toEqual([
    ['species', 'Art', ''],
    ['height', '', '5'],
    ['note', '', ''],
  ])
  // The child has no fields, so this also covers a `fields` element that is read as a text.
  expect(childGroups).toEqual(oak.childGroups)
  // Writing what was read gives the same document and text, so a type that is already a name has
  // to pass through unchanged.
  expect(await XMLUtil.writeXML(path, read)).toEqual({ ...written })

  const callback = vi.fn()
  // The root element is never closed, so parsing fails although the file exists.
  files.set('/broken.xml', '<featureSymbol><template name="x"><feature code="1"/></template>')
  expect(await XMLUtil.readXML('/broken.xml', callback)).toBe(true)
  expect(await XMLUtil.readXML('/missing.xml', callback)).toBe(false)
  expect(callback).not.toHaveBeenCalled()
})

test('a group without a list of fields is none the worse for it', async () => {
  // The outer group goes straight to its child, without a `fields` element of its own.
  const group =
    '<feature code="0100"><feature code="0101"><fields><field name="NO"/></fields></feature></feature>'
  const text = `<featureSymbol><template name="Trees">${group}</template></featureSymbol>`
  vi.spyOn(FileTools, 'readFile').mockResolvedValue(text)
  let read: TemplateNode[] = []
  await XMLUtil.readXML('/Trees.xml', (nodes) => (read = nodes))
  expect(read).toMatchObject([{ code: '0100', fields: [], childGroups: [{ fields: [{ name: 'NO' }] }] }])
})

test('nodes get codes that no other has, and the one that was meant goes', () => {
  const codes = (nodes: readonly TemplateNode[] = []) => nodes.map(({ code }) => code)
  const three = addRoot(addRoot(defaultTree()))
  expect(codes(three)).toEqual(['0100', '0101', '0102'])
  // Two roots are left, so counting starts at 2; 0102 is taken and 0103 is the next free code.
  expect(codes(addRoot(removeNode(three, [1])))).toEqual(['0100', '0102', '0103'])
  // At the top level the number of siblings, 3, is joined to 0101 without an underscore.
  expect(codes(insertAfter(three, [1]))).toEqual(['0100', '0101', '01013', '0102'])

  const family = addChild(addChild(addChild(three, [1]), [1]), [1])
  expect(codes(nodeAt(family, [1])?.childGroups)).toEqual(['0100_0', '0100_1', '0100_2'])
  const fewer = removeNode(family, [1, 0])
  // Two children are left, so 0100_2 is tried first, found taken and passed over for 0100_3.
  expect(codes(nodeAt(addChild(fewer, [1]), [1])?.childGroups)).toEqual(['0100_1', '0100_2', '0100_3'])
  // Below the top level the underscore joins the sibling's code 0100_1 and the count 2.
  expect(codes(nodeAt(insertAfter(fewer, [1, 0]), [1])?.childGroups)).toEqual([
    '0100_1',
    '0100_1_2',
    '0100_2',
  ])
  // Removing the only root gives a fresh default tree, not an empty one.
  expect(removeNode(defaultTree(), [0])).toEqual(defaultTree())
})

// A round bracket sends a value at the bound back to the initial 50, so 100 in "(0, 100)" becomes
// 50 while 99 stays. Text that is no number takes the lower bound, or the upper one if there is no
// lower.
test.each([
  ['[0, 100]', '150', '100'],
  ['[0, 100]', '-5', '0'],
  ['[0, 100]', 'abc', '0'],
  ['[0, 100]', '', ''],
  ['(0, 100)', '100', '50'],
  ['(0, 100)', '99', '99'],
  ['[, 10]', '20', '10'],
  ['[, 10]', 'abc', '10'],
  ['(,)', 'abc', ''],
])('in the range %s a typed "%s" becomes "%s"', (range, typed, taken) => {
  expect(withinRange(typed, range, '50')).toBe(taken)
})
