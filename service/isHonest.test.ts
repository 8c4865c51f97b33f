/*
 * Checks which envelopes from Ann are accepted, by where they go and what they say. Each row of
 * the table gives a target, an envelope and the expected answer; the target also picks the group's
 * record that `isHonest` gets. A last test sends as Bo, who made the group, what the table refuses
 * to Ann.
 */
import { expect, test } from 'vitest'
import { type Group, isHonest } from './isHonest.mjs'

const [ann, bo, cy] = ['11111111', '22222222', '33333333']
/** Bo made both. Ann is in the group, and invited to the cowork. */
const group = `Group_1700000000000_${bo}`
const cowork = `Group_Cowork_1700000000000_${bo}`
/**
 * The keys are the targets themselves. A person, or the group's name with a 0 behind it, finds
 * nothing here, so `isHonest` gets undefined as the group.
 */
const groups: Record<string, Group> = {
  [group]: { id: group, members: [bo, ann], invited: [], gone: [cy] },
  [cowork]: { id: cowork, members: [bo], invited: [ann], gone: [] },
}
/**
 * To a single person, `groupID` is the sender's own id, not the receiver's: Ann's text to Bo
 * carries Ann's id, and with Cy's it is refused. To a group it is the group's id.
 */
const inTalk = (groupID: string, id = ann, name = 'Ann') => ({ id, name, groupID })
const people = (...ids: string[]) => ({ members: ids.map((id) => ({ id, name: '' })) })
const invite = (coworkId: string) => ({ type: 21, module: 'MAP_EDIT', mapName: 'Survey', coworkId })

// The same type can pass or fail by its content: 913 is a farewell when it names Ann alone, but
// one more id, Bo's, makes all of it a removal that she may not order. In the cowork she is only
// invited, so she may join but not yet send a position.
test.each([
  ['a text', bo, { type: 1, user: inTalk(ann), message: 'SGk=' }, true],
  ["a text in somebody else's name", bo, { type: 1, user: inTalk(cy, cy), message: '' }, false],
  ["a text under somebody else's nickname", bo, { type: 1, user: inTalk(ann, ann, 'Cy') }, false],
  ["a text for somebody else's talk", bo, { type: 1, user: inTalk(cy), message: '' }, false],
  ['a group change outside the group', bo, { type: 914, user: inTalk(group), message: '' }, false],
  ['a logout of oneself', ann, { type: 999, user: {}, time: 1, message: '' }, true],
  ['a logout of somebody else', bo, { type: 999, user: {}, time: 1, message: '' }, false],
  ['a text to the group', group, { type: 2, user: inTalk(group), message: '' }, true],
  ['new members', group, { type: 912, user: inTalk(group), message: {} }, true],
  ['a farewell', group, { type: 913, user: inTalk(group), message: people(ann) }, true],
  ['a removal by a member', group, { type: 913, user: inTalk(group), message: people(ann, bo) }, false],
  ['a removal of nobody', group, { type: 913, user: inTalk(group), message: {} }, false],
  ['an end of the group by a member', group, { type: 914, user: inTalk(group), message: '' }, false],
  ['a position in the group', group, { type: 3, user: inTalk(group), message: { type: 11 } }, false],
  ['a text to an unknown group', `${group}0`, { type: 2, user: inTalk(`${group}0`), message: '' }, false],
  ['joining when invited', cowork, { type: 3, user: inTalk(cowork), message: { type: 1 } }, true],
  ['a position before joining', cowork, { type: 3, user: inTalk(cowork), message: { type: 11 } }, false],
  ['a group made of the cowork', cowork, { type: 912, user: inTalk(cowork), message: {} }, false],
  ['a member list to somebody who joined', bo, { type: 3, user: inTalk(ann), message: { type: 3 } }, true],
  ['a position past the cowork', bo, { type: 3, user: inTalk(ann), message: { type: 11 } }, false],
  [
    "an invitation to somebody else's cowork",
    cy,
    { type: 1, user: inTalk(ann), message: invite(cowork) },
    false,
  ],
  ['nothing at all', bo, {}, false],
])('%s from Ann: %s', (_, target, envelope, is) => {
  expect(isHonest({ id: ann, nickname: 'Ann' }, target, envelope, groups[target])).toBe(is)
})

// Bo's id ends the group's name. The 913 here names Ann just as her own farewell does; only the
// sender differs.
test('only who made the group removes others and ends it', () => {
  const send = (type: number, message: unknown) =>
    isHonest(
      { id: bo, nickname: 'Bo' },
      group,
      { type, user: inTalk(group, bo, 'Bo'), message },
      groups[group],
    )
  expect([send(913, people(ann)), send(914, '')]).toEqual([true, true])
})
