/*
 * Checks which contents of a cowork message `readEnvelope` lets through and which make it throw.
 */
import { expect, test } from 'vitest'
import { MsgConstant } from './MsgConstant'
import { readEnvelope } from './readEnvelope'

const { MSG_COWORK, MSG_COWORK_ADD, MSG_COWORK_GPS, MSG_COWORK_LIST } = MsgConstant
/**
 * A good message that the second row spoils in one field, so that only the caption can be the
 * reason for the refusal.
 */
const drawn = { type: MSG_COWORK_ADD, layerPath: 'Wells@Field', layerName: 'Wells@Field', caption: 'Wells' }

test.each<[string, boolean, object]>([
  ['an object', true, drawn],
  ['an object of a layer without a readable name', false, { ...drawn, caption: {} }],
  ['a position in words', false, { type: MSG_COWORK_GPS, longitude: '1', latitude: '2' }],
  ['members', true, { type: MSG_COWORK_LIST, members: [{ id: '1', name: 'Bo' }] }],
  ['a member without a readable name', false, { type: MSG_COWORK_LIST, members: [{ id: '1', name: {} }] }],
])('%s in a cowork is read: %s', (_, isRead, message) => {
  const user = { id: '1', name: 'Bo', groupID: 'Group_Cowork_1_1' }
  // Kept as a function because `toThrow` has to make the call itself to catch the error.
  const read = () => readEnvelope({ type: MSG_COWORK, user, time: 1, message })
  if (isRead) expect(read()).toMatchObject({ message })
  else expect(read).toThrow('of no use')
})
