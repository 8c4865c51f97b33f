import { expect, test } from 'vitest'
import { readLook, writeLook } from './drawingStyle'

test('looks of objects go out and come back', () => {
  const line = { color: '#12AB00', width: 0.35 }
  const region = { line, fill: { color: '#FFFFFF', opacity: 0.2 } }
  expect(readLook(writeLook(region))).toEqual({ style: region })
  const text = { font: 'Arial', size: 4, color: '#0000FF', angle: 30, bold: true }
  expect(readLook(writeLook({ text }, 'a "b", c);'))).toEqual({ style: { text }, text: 'a "b", c);' })
})

test('a drawing made on black can be turned round', () => {
  const look = 'PEN(c:#ffffff,w:1px);BRUSH(fc:#000000,id:"ogr-brush-0")'
  expect(readLook(look, true).style).toMatchObject({ line: { color: '#000000' }, fill: { color: '#FFFFFF' } })
})
