import type { Column, Value } from './types'

/** Gathers the values of one field. Where texts stand among numbers, all are texts. */
export class ColumnBuilder {
  readonly #numbers: number[] = []
  #places: Map<string, number> | undefined

  /** How many different texts there are. */
  get texts(): number {
    return this.#places?.size ?? 0
  }

  add(value: Value): void {
    if (typeof value === 'string' && !this.#places) {
      this.#places = new Map()
      for (const [i, number] of this.#numbers.entries())
        if (!Number.isNaN(number)) this.#numbers[i] = this.#placeOf(String(number))
    }
    const isEmpty = value === null || value instanceof Uint8Array
    this.#numbers.push(isEmpty ? Number.NaN : this.#places ? this.#placeOf(String(value)) : Number(value))
  }

  finish(): Column {
    const numbers = new Float64Array(this.#numbers)
    return this.#places ? { numbers, texts: [...this.#places.keys()] } : { numbers }
  }

  #placeOf(text: string): number {
    const place = this.#places!.get(text) ?? this.#places!.size
    this.#places!.set(text, place)
    return place
  }
}
