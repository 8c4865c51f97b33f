/*
 * Runs the settings on records in memory, where a second `start` acts as a restart.
 */
import { expect, test } from 'vitest'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { DetectionSettings } from './DetectionSettings'

test('each account has its own settings, also after a restart, and begins with those of an earlier version', async () => {
  const records = memoryKeyValueStore()
  // The plain name, without an account, is where the shared record lies.
  await records.set('cameraSettings', { stroke: 7 })
  const session = { account: '/Quorvi/User/anna' }
  const start = () => new DetectionSettings(session, undefined, records)
  const settings = start()
  await settings.change(() => ({ names: false }))
  session.account = '/Quorvi/User/ben'
  // Anna's change went into her own record, so ben still gets `names: true` from the defaults and
  // 7 from the shared record.
  expect(await settings.own()).toMatchObject({ stroke: 7, names: true, confidence: true })
  await settings.change(() => ({ stroke: 2 }))
  session.account = '/Quorvi/User/anna'
  for (const each of [settings, start()]) expect(await each.own()).toMatchObject({ stroke: 7, names: false })
})
