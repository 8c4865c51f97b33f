/**
 * The library writes English names alone into the head of a MIF file. It gets others for these, as long as they are, which
 * give way to them afterwards.
 */
import type { DataHandle } from '../../storage/DataHandle'
import { bytesIn } from '../tableNames'

export function standIn(name: string, number: number): string {
  return /[^ -~]/.test(name) ? `ovName${number}`.padEnd(bytesIn(name), '_') : name
}

/** What stands before the first object. */
export function headOf(mif: DataHandle): string {
  const start = new Uint8Array(Math.min(mostBytes, mif.getSize()))
  mif.read(start, { at: 0 })
  const text = new TextDecoder().decode(start)
  return text.slice(0, text.indexOf(end) + end.length)
}

const mostBytes = 1 << 20
const end = '\nData\n\n'

/** Calls the fields of a file by their own names. Nothing moves: these are as long, or blanks follow. */
export function nameColumns(mif: DataHandle, names: ReadonlyMap<string, string>): void {
  const head = headOf(mif).replace(/^ {2}(\S+)(?= )/gm, (line, given: string) => {
    const name = names.get(given)
    return name === undefined ? line : `  ${name}${' '.repeat(given.length - bytesIn(name))}`
  })
  mif.write(new TextEncoder().encode(head), { at: 0 })
  mif.flush()
  mif.close()
}
