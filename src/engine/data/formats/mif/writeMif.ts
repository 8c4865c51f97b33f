/**
 * Writes the objects of a dataset as a MIF file with its table. The library has written one with the first object alone:
 * what that says about system and columns holds for all.
 */
import type { DataFile } from '../../DataFile'
import { wkbKind, wkbStart } from '../../geopackage/wellKnown'
import { quoteName } from '../../quoteName'
import type { Statement } from '../../storage/Statement'
import type { Table } from '../../Table'
import type { TextFile } from '../TextFile'

/** What objects look like that have no looks of their own. */
const symbol = '    Symbol (35,0,12)\n'
const pen = '    Pen (1,2,0)\n'
const brush = `${pen}    Brush (1,0,16777215)\n`

/** Objects of several points came with this version. */
const versionOfPoints = 650

/** `head` is all that stands before the first object. False, with the files unfinished, where there is a curve. */
export function writeMif(
  file: DataFile,
  table: Table,
  head: string,
  { mif, mid }: Record<'mif' | 'mid', TextFile>,
): boolean {
  const kinds = [...head.matchAll(/^ {2}\S+ +([a-z]+)/gim)].map(([, kind]) => kind!.toLowerCase())
  const [key, from, shape] = [table.key, table.name, table.geometry!].map(quoteName)
  const columns = table.fields.map(({ name }) => quoteName(name))
  const version = (given: string) => String(Math.max(Number(given), versionOfPoints))
  mif.write(table.shape === 'MULTIPOINT' ? head.replace(/(?<=^Version )\d+/i, version) : head)
  let isPlain = true
  file.db.each(`SELECT ${[shape, ...columns].join(', ')} FROM ${from} ORDER BY ${key}`, [], (row) => {
    const text = isPlain ? shapeText(row.bytes(0)) : undefined
    isPlain = text !== undefined
    if (!text) return
    mif.write(text)
    mid.write(`${kinds.map((kind, place) => cellText(kind, row, place + 1)).join(',')}\n`)
  })
  return isPlain
}

function cellText(kind: string, row: Statement, place: number): string {
  const value = row.cell(place)
  if (kind === 'char') return `"${value === null ? '' : quoted(String(value))}"`
  if (value === null) return ''
  if (kind === 'datetime') return momentText(String(value))
  return String(value)
}

/** "2026-03-01T09:05:07.500Z" is 20260301090507500 here. Other programs keep mere days, and moments with their zone. */
const momentText = (text: string) =>
  text
    .replace(/[+-]\d\d:\d\d$/, '')
    .replace(/\D/g, '')
    .padEnd('yyyymmddhhmmssfff'.length, '0')

const quoted = (text: string) => text.replaceAll('"', '""').replace(/\r\n?|\n/g, '\\n')

/** Undefined for what is more than points, lines and regions. Heights and measures have no place. */
function shapeText(shape: Uint8Array): string | undefined {
  if (shape.length === 0) return 'NONE\n'
  const view = new DataView(shape.buffer, shape.byteOffset, shape.byteLength)
  let at = wkbStart(view)
  let little = true
  let step = 16
  const kind = () => {
    little = view.getUint8(at) === 1
    const { code, numbers } = wkbKind(view.getUint32(at + 1, little))
    step = numbers * 8
    at += 5
    return code
  }
  const count = () => {
    at += 4
    return view.getUint32(at - 4, little)
  }
  const positions = (number: number) => {
    let text = ''
    for (let i = 0; i < number; i++, at += step)
      text += `${view.getFloat64(at, little)} ${view.getFloat64(at + 8, little)}\n`
    return text
  }
  /** Each begins with how many positions it has. */
  const lines = (number: number) => {
    const found: string[] = []
    for (let i = 0; i < number; i++) {
      const length = count()
      if (length > 0) found.push(`  ${length}\n${positions(length)}`)
    }
    return found
  }
  const parts = <T>(read: () => T) =>
    Array.from({ length: count() }, () => {
      kind()
      return read()
    })

  const code = kind()
  if (code === 1)
    return Number.isNaN(view.getFloat64(at, little)) ? 'NONE\n' : `Point ${positions(1)}${symbol}`
  if (code === 4) {
    const points = parts(() => positions(1))
    return points.length > 0 ? `Multipoint ${points.length}\n${points.join('')}${symbol}` : 'NONE\n'
  }
  const isLine = code === 2 || code === 5
  if (!isLine && code !== 3 && code !== 6) return undefined
  const own = () => lines(isLine ? 1 : count())
  const found = code > 4 ? parts(own).flat() : own()
  if (found.length === 0) return 'NONE\n'
  if (!isLine) return `Region ${found.length}\n${found.join('')}${brush}`
  const [only] = found
  return found.length === 1
    ? `Pline${only!.slice(1)}${pen}`
    : `Pline Multiple ${found.length}\n${found.join('')}${pen}`
}
