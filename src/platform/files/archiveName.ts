import { guessLetters } from './guessLetters'
import { type Letters, lettersOf } from './letters'

/** Names enough to show their letters. */
const namesLooked = 2000
const blank = 32
/** Archives are packed in the letters of the console, which are older than those of Windows. */
const isOfConsoles = (letters: string) => !/^(?:windows-125\d|koi8-r)$/.test(letters)

/** A name in an archive. Undefined where it isn't in UTF-8, whatever the archive says of itself. */
export function archiveName(name: Uint8Array): string | undefined {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(name)
  } catch {
    return undefined
  }
}

/** Other names are in the letters of the computer that packed them, which only the names themselves show. */
export const lettersOfNames = (names: readonly Uint8Array[]): Letters =>
  lettersOf(
    guessLetters(
      Uint8Array.from(names.slice(0, namesLooked).flatMap((name) => [...name, blank])),
      isOfConsoles,
    ),
  )
