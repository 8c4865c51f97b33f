/**
 * Looks of single objects in the words that drawing formats share: "PEN(c:#FF0000,w:0.5mm);BRUSH(fc:#00FF00)".
 */
import type { Color, ObjectStyle } from '../../document/style'

interface Tool {
  name: string
  values: Record<string, string>
}

const toolPattern = /([A-Z]+)\s*\(((?:"(?:[^"\\]|\\.)*"|[^")])*)\)/g
const valuePattern = /(\w+)\s*:\s*(?:"((?:[^"\\]|\\.)*)"|([^,]*))/g

/** Millimetres of each unit of length that a look may use; ground units have none. */
const units: Record<string, number> = { mm: 1, cm: 10, in: 25.4, pt: 25.4 / 72, px: 25.4 / 96 }

/** `swaps` exchanges black and white: drawings are made on a black ground, maps on a white one. */
export function readLook(text: string, swaps = false): { style?: ObjectStyle; text?: string } {
  const style: ObjectStyle = {}
  let words: string | undefined
  for (const { name, values } of toolsIn(text)) {
    const ink = (key: string) => colorOf(values[key], swaps)
    if (name === 'PEN') style.line = { ...ink('c'), ...sizeOf('width', values.w) }
    if (name === 'BRUSH') style.fill = ink('fc')
    if (name === 'SYMBOL') style.marker = { ...ink('c'), ...sizeOf('size', values.s), ...angleOf(values.a) }
    if (name !== 'LABEL') continue
    words = values.t
    const flags = { bo: 'bold', it: 'italic', un: 'underline', st: 'strikeout' } as const
    style.text = { ...ink('c'), ...sizeOf('size', values.s), ...angleOf(values.a) }
    if (values.f) style.text.font = values.f
    for (const [key, flag] of Object.entries(flags)) if (values[key] === '1') style.text[flag] = true
  }
  return {
    ...(Object.keys(style).length > 0 ? { style } : {}),
    ...(words === undefined ? {} : { text: words }),
  }
}

/** Millimetres of a text that says nothing about its size. */
const usualText = 3

/**
 * The look of an object, for formats that keep one. Letters of drawings are measured on the ground: `millimetre` is
 * what one of ours covers there.
 */
export function writeLook(style: ObjectStyle, text?: string, millimetre?: number): string {
  const { marker, line, fill, text: letters } = style
  const tools: string[] = []
  const tool = (name: string, parts: (string | number | false | null | undefined)[]) => {
    const given = parts.filter(Boolean)
    if (given.length > 0) tools.push(`${name}(${given.join(',')})`)
  }
  const ink = (key: string, look?: { color?: Color; opacity?: number }) =>
    look?.color && `${key}:${look.color}${alpha(look.opacity)}`
  if (text !== undefined) {
    const words = text.replace(/["\\]/g, '\\$&')
    tool('LABEL', [
      `t:"${words}"`,
      letters?.font && `f:"${letters.font}"`,
      millimetre ? `s:${(letters?.size ?? usualText) * millimetre}g` : letters?.size && `s:${letters.size}mm`,
      letters?.angle && `a:${letters.angle}`,
      ink('c', letters),
      letters?.bold && 'bo:1',
      letters?.italic && 'it:1',
      letters?.underline && 'un:1',
      letters?.strikeout && 'st:1',
    ])
    return tools.join(';')
  }
  tool('BRUSH', [ink('fc', fill)])
  tool('PEN', [ink('c', line), line?.width && `w:${line.width}mm`])
  tool('SYMBOL', [
    ink('c', marker),
    marker?.size && `s:${marker.size}mm`,
    marker?.angle && `a:${marker.angle}`,
  ])
  return tools.join(';')
}

function toolsIn(text: string): Tool[] {
  return [...text.matchAll(toolPattern)].map(([, name, content]) => ({
    name: name!,
    values: Object.fromEntries(
      [...content!.matchAll(valuePattern)].map(([, key, quoted, plain]) => [
        key!,
        quoted === undefined ? plain!.trim() : quoted.replace(/\\(.)/g, '$1'),
      ]),
    ),
  }))
}

function colorOf(text: string | undefined, swaps: boolean): { color?: Color; opacity?: number } {
  const [, rgb, transparency] = /^#([\da-f]{6})([\da-f]{2})?$/i.exec(text ?? '') ?? []
  if (!rgb) return {}
  const plain = rgb.toUpperCase()
  const other = { '000000': 'FFFFFF', FFFFFF: '000000' }[plain]
  const opacity = transparency ? { opacity: Number.parseInt(transparency, 16) / 255 } : {}
  return { color: `#${swaps && other ? other : plain}`, ...opacity }
}

const alpha = (opacity = 1) =>
  opacity < 1
    ? Math.round(opacity * 255)
        .toString(16)
        .padStart(2, '0')
    : ''

function sizeOf<Key extends string>(key: Key, text = ''): { [K in Key]?: number } {
  const [, number, unit = 'px'] = /^([\d.]+)\s*([a-z]*)$/.exec(text) ?? []
  const millimetres = Number(number) * (units[unit || 'px'] ?? Number.NaN)
  return (millimetres > 0 ? { [key]: Math.round(millimetres * 100) / 100 } : {}) as { [K in Key]?: number }
}

function angleOf(text: string | undefined): { angle?: number } {
  const angle = Number.parseFloat(text ?? '')
  return angle ? { angle } : {}
}
