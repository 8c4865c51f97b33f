/*
 * Runs `noticeOf` over a table of messages, each with the notice expected or undefined where
 * nothing is to be shown.
 */
import { expect, test } from 'vitest'
import type { MessageEnvelope } from './MessageEnvelope'
import { noticeOf } from './noticeOf'

/**
 * The group's name is there in one-to-one rows too, which shows that the message type decides the
 * title.
 */
const ann = { id: '1', name: 'Ann', groupID: '1', groupName: 'Bridge' }
const place = { type: 10, message: { message: 'Mill Lane 3', longitude: 1, latitude: 2 } }

test.each([
  ['a text of two lines', 1, 'Look at\r\nthis', { title: 'Ann', text: 'Look atthis' }],
  ['a text to a group', 2, 'Hello', { title: 'Bridge', text: 'Ann: Hello' }],
  ['a place', 1, place, { title: 'Ann', text: 'Mill Lane 3' }],
  ['a picture', 1, { type: 2, message: { fileName: 'a.png' } }, undefined],
  ['a friend request', 901, 'Ann 请求添加您为好友', undefined],
])('the device shows of %s what can be read in one line', (_, type, message, notice) => {
  // The cast lets rows of different shapes pass as envelopes; `time` plays no part in the result.
  expect(noticeOf({ type, user: ann, time: 0, message } as MessageEnvelope)).toEqual(notice)
})
