/*
 * Writes small friend lists to a temporary folder and asks which of Ann, Bo and Cy take a letter.
 * An item's id names its file, so the records in memory lead `takers` to the texts on the disk.
 * Only Ann has a readable list; the expected answer is therefore her alone or nobody.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { friendLists } from './friendLists.mjs'

const [ann, bo, cy, di] = ['11111111', '22222222', '33333333', '44444444']
const groupOf = (maker: string) => `Group_1700000000000_${maker}`
const friend = (id: string, isFriend: number) => ({ id, info: { isFriend } })
let folder: string
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvi-friends-'))
  const userInfo = [friend(bo, 2), friend(cy, 0)]
  await writeFile(join(folder, '1'), JSON.stringify({ userInfo: [friend(di, 1)], groupInfo: [] }))
  await writeFile(join(folder, '2'), JSON.stringify({ userInfo, groupInfo: [{ id: groupOf(cy) }] }))
  await writeFile(join(folder, '3'), 'no list')
})
afterAll(() => rm(folder, { recursive: true }))

/**
 * The id is also the time: '2' is newer than '1'. The size stays below the limit above which a
 * list isn't read.
 */
const item = (id: string, userName: string, fileName = 'friend.list.zip') => ({
  ...{ id, userName, fileName, createTime: Number(id), size: 100 },
})

test.each([
  ['somebody who was asked', bo, bo, true],
  ['a former friend', cy, cy, false],
  ['a friend on an older list', di, di, false],
  ['a stranger', '55555555', '55555555', false],
  ['a stranger in a group of one’s own', di, groupOf(cy), true],
  ['a stranger in a group that a friend has just made', di, groupOf(bo), true],
  ['a group of strangers', di, groupOf(di), false],
])('Ann takes letters from %s: %#', async (_, sender, talk, takes) => {
  // Ann's newer list comes first, so the last place doesn't win. File 3 is no JSON and file 4
  // doesn't exist: both count as empty lists.
  const items = [item('2', ann), item('1', ann, 'friend.list'), item('3', bo), item('4', cy)]
  const takers = friendLists({ all: () => items } as never, folder)
  expect(await takers([ann, bo, cy], sender, talk)).toEqual(takes ? [ann] : [])
})
