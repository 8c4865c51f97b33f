import { expect, test } from 'vitest'
import { sceneAddress } from './onlineScenes'

test.each([
  ['map.town.example/scenes', 'http://map.town.example/scenes'],
  ['192.168.1.5:8090/scenes', 'http://192.168.1.5:8090/scenes'],
  [' Https://map.town.example ', 'Https://map.town.example'],
  ['javascript://alert(1)', undefined],
  ['http://', undefined],
  ['', undefined],
])('the typed address "%s" means %s', (typed, address) => {
  expect(sceneAddress(typed)).toBe(address)
})
