/*
 * Checks createOLocation with made-up receivers and reads the outcome from the platform's shared
 * position. The first service is shared between tests, so it is put back on the device's own
 * receiver after each of them. A test speaks for a receiver through the function that open was
 * given.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { position } from '@/platform/position'
import type { ExternalReceiver } from '@/platform/receivers/externalReceiver'
import { EventConst } from '../codes/EventConst'
import { createEvents } from '../session/events'
import { createOLocation } from './OLocation'

/**
 * Latitude 3954.0000 is 39 degrees and 54 minutes: 39 + 54 / 60 = 39.9. The altitude is 45.2 − 9.2
 * = 36.
 */
const sentence = '$GNGGA,081836.00,3954.0000,N,11623.4000,E,4,12,0.8,45.2,M,-9.2,M,1.0,0000*7A\r\n'
/**
 * Set when a receiver is opened, so it can't be called before that.
 */
let send: (text: string) => void
let isOpen = false
const receiver: ExternalReceiver = {
  name: 'Rover 7',
  async open(hear) {
    isOpen = true
    send = hear
    return async () => {
      isOpen = false
    }
  },
}
const events = createEvents()
/**
 * Nothing is known beforehand, so the receiver is found only by choosing it.
 */
const service = createOLocation({ events }, [{ known: async () => [], choose: async () => receiver }])

afterEach(async () => {
  // The name has to change before opening, because openGPS reads it at its start.
  await service.closeGPS()
  await service.setDeviceName('local')
  await service.openGPS()
})

test('an external receiver that was found tells the position, also to those that watched before', async () => {
  const names: string[] = []
  events.on(EventConst.LOCATION_SEARCH_DEVICE, (name) => names.push(name))
  await service.searchDevice(true)
  expect(names).toEqual(['Rover 7'])
  await service.closeGPS()
  const watched: number[] = []
  // Begins while positioning is off, and has to carry over to the receiver that is connected
  // later.
  const stop = position.watch(
    ({ latitude }) => watched.push(latitude),
    () => {},
  )
  await service.setDeviceName('external_Rover 7')
  await service.openGPS()
  const current = position.current()
  // The sentence comes in two pieces, as data from a port may. Just one position may result.
  send(sentence.slice(0, 20))
  send(sentence.slice(20))
  expect(await current).toMatchObject({ latitude: 39.9, altitude: 36 })
  expect(watched).toEqual([39.9])
  stop()
  await service.closeGPS()
  expect(isOpen).toBe(false)
  await expect(position.current()).rejects.toMatchObject({ code: 'unavailable' })
})

test('a receiver that is switched on late, or was unplugged, is connected by itself', async () => {
  vi.useFakeTimers()
  let isThere = false
  let lose = (_: string) => {}
  const opened = vi.fn()
  const rover: ExternalReceiver = {
    name: 'Rover 8',
    async open(hear, onLost) {
      opened()
      lose = onLost
      send = hear
      // Hanging up fails here, as with a device that is gone; closeGPS must still succeed.
      return () => Promise.reject(new Error('It has gone'))
    },
  }
  const known = async () => (isThere ? [rover] : [])
  const { setDeviceName, openGPS, closeGPS } = createOLocation({ events }, [
    { known, choose: async () => undefined },
  ])
  const told: unknown[] = []
  await closeGPS()
  const stop = position.watch(
    ({ latitude }) => told.push(latitude),
    ({ code }) => told.push(code),
  )
  await setDeviceName('external_Rover 8')
  // The first try fails, yet the search goes on and finds the receiver once isThere is true.
  await expect(openGPS()).rejects.toThrow('not connected')
  isThere = true
  await vi.advanceTimersByTimeAsync(5000)
  // Drops the errors from before the connection, so that the list below holds only what follows.
  told.length = 0
  send(sentence)
  lose('Unplugged')
  await expect(position.current()).rejects.toThrow('Unplugged')
  await vi.advanceTimersByTimeAsync(5000)
  send(sentence)
  expect(told).toEqual([39.9, 'unavailable', 39.9])
  lose('Unplugged')
  await closeGPS()
  await vi.advanceTimersByTimeAsync(60_000)
  // Once at the first connection and once after the first loss. After the second loss closeGPS
  // ends the search, so a further minute adds nothing.
  expect(opened).toHaveBeenCalledTimes(2)
  stop()
  vi.useRealTimers()
})

test('a receiver that is chosen while the one before still hangs up is switched off again later', async () => {
  const open = new Set<string>()
  // Replaced when Slow begins to close; calling it then lets the closing finish.
  let hungUp = () => {}
  const rover = (name: string, closing: () => Promise<void>): ExternalReceiver => ({
    name,
    async open() {
      open.add(name)
      return async () => {
        await closing()
        open.delete(name)
      }
    },
  })
  const slow = rover('Slow', () => new Promise((resolve) => (hungUp = resolve)))
  const known = async () => [slow, rover('Quick', async () => {})]
  const { setDeviceName, openGPS, closeGPS } = createOLocation({ events }, [
    { known, choose: async () => undefined },
  ])
  await setDeviceName('external_Slow')
  await openGPS()
  // Not awaited, so Slow is still closing while Quick is chosen and opened.
  const closing = closeGPS()
  await setDeviceName('external_Quick')
  await openGPS()
  hungUp()
  await closing
  // The late end of Slow must not take the connection of Quick with it, or the next closeGPS would
  // leave Quick open.
  expect([...open]).toEqual(['Quick'])
  await closeGPS()
  expect([...open]).toEqual([])
})

test('a receiver that is not there is not replaced by a worse one', async () => {
  await service.closeGPS()
  await service.setDeviceName('external_Lost')
  await expect(service.openGPS()).rejects.toThrow('not connected')
  // The device's own receiver must not step in for the missing one.
  await expect(position.current()).rejects.toMatchObject({ code: 'unavailable' })
})

test('whoever looked too long at the first list gets the second one with the next search', async () => {
  const userActivation = { isActive: true }
  vi.stubGlobal('navigator', { userActivation })
  const asked: string[] = []
  const way = (name: string) => ({
    known: async () => [],
    async choose() {
      asked.push(name)
      // Stands for a tap that has run out while the list was open, so the same search can't ask
      // the next port.
      userActivation.isActive = false
      return undefined
    },
  })
  const { searchDevice } = createOLocation({ events }, [way('radio'), way('cable')])
  await searchDevice(true)
  // A new tap. The radio port has moved to the back by now, so the cable is asked first.
  userActivation.isActive = true
  await searchDevice(true)
  expect(asked).toEqual(['radio', 'cable'])
  vi.unstubAllGlobals()
})
