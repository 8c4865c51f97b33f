import { afterEach, expect, test, vi } from 'vitest'
import { position } from '@/platform/position'
import type { ExternalReceiver } from '@/platform/receivers/externalReceiver'
import { EventConst } from '../codes/EventConst'
import { createEvents } from '../session/events'
import { createOLocation } from './OLocation'

const sentence = '$GNGGA,081836.00,3954.0000,N,11623.4000,E,4,12,0.8,45.2,M,-9.2,M,1.0,0000*7A\r\n'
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
const service = createOLocation({ events }, [{ known: async () => [], choose: async () => receiver }])

afterEach(async () => {
  await service.closeGPS()
  await service.setDeviceName('local')
  await service.openGPS()
})

test('an external receiver that was found tells the position, also to those that watched before', async () => {
  const names: string[] = []
  events.on(EventConst.LOCATION_SEARCH_DEVICE, (name: string) => names.push(name))
  await service.searchDevice(true)
  expect(names).toEqual(['Rover 7'])
  await service.closeGPS()
  const watched: number[] = []
  const stop = position.watch(
    ({ latitude }) => watched.push(latitude),
    () => {},
  )
  await service.setDeviceName('external_Rover 7')
  await service.openGPS()
  const current = position.current()
  send(sentence.slice(0, 20))
  send(sentence.slice(20))
  expect(await current).toMatchObject({ latitude: 39.9, altitude: 36 })
  expect(watched).toEqual([39.9])
  stop()
  await service.closeGPS()
  expect(isOpen).toBe(false)
  await expect(position.current()).rejects.toMatchObject({ code: 'unavailable' })
})

test('a receiver that is not there is not replaced by a worse one', async () => {
  await service.closeGPS()
  await service.setDeviceName('external_Lost')
  await expect(service.openGPS()).rejects.toThrow('not connected')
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
      userActivation.isActive = false
      return undefined
    },
  })
  const { searchDevice } = createOLocation({ events }, [way('radio'), way('cable')])
  await searchDevice(true)
  userActivation.isActive = true
  await searchDevice(true)
  expect(asked).toEqual(['radio', 'cable'])
  vi.unstubAllGlobals()
})
