import type { TextStyle } from '../document/style'
import { fontOf } from '../symbols/drawText'
import type { Context } from '../symbols/paths'

/**
 * How wide texts are, letter by letter: for a hundred thousand labels, of which few find room, a canvas would take half a
 * second.
 */
export class TextWidths {
  readonly #letters = new Map<string, number>()
  readonly #context: Context

  constructor(context: Context, style: TextStyle) {
    this.#context = context
    context.font = fontOf(style)
  }

  of(words: string): number {
    let width = 0
    for (const letter of words) {
      let own = this.#letters.get(letter)
      if (own === undefined) {
        own = this.#context.measureText(letter).width
        this.#letters.set(letter, own)
      }
      width += own
    }
    return width
  }
}
