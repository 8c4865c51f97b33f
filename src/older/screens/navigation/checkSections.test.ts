/*
 * Checks how folded and ticked find their target by title, with data in which 'Indoor' is both a
 * section and a group of another section.
 */
import { expect, test } from 'vitest'
import { type CheckSection, folded, ticked } from './checkSections'

const item = (name: string) => ({ name, checked: false })
const group = (title: string, ...names: string[]) => ({ title, visible: true, data: names.map(item) })
const sections: CheckSection[] = [
  { title: 'Indoor', visible: true, data: [item('Mall'), item('Station')] },
  { title: 'Outdoor', visible: true, data: [group('Indoor', 'ways'), group('Town', 'north', 'south')] },
]

test('a title means its section first, then the first group that has it', () => {
  const [indoor, outdoor] = sections
  // The group 'Indoor' inside Outdoor stays open, as the section of that title comes first.
  expect(folded(sections, 'Indoor')).toEqual([{ ...indoor, visible: false }, outdoor])
  expect(ticked(sections, 'Indoor', 1)[0]!.data[1]).toEqual({ name: 'Station', checked: true })
  // No section is called 'Town', so the group is changed, and index 1 in it is 'south'.
  expect(ticked(sections, 'Town', 1)[1]!.data).toEqual([
    group('Indoor', 'ways'),
    { title: 'Town', visible: true, data: [item('north'), { name: 'south', checked: true }] },
  ])
  expect(folded(sections, 'Town')[1]!.data[1]).toMatchObject({ title: 'Town', visible: false })
  // An unknown title is no error and changes nothing.
  expect(folded(sections, 'Nowhere')).toEqual(sections)
})
