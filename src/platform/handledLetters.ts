/**
 * The last letter of each sender that was handled. Senders number their letters, so this also knows all earlier ones.
 * Written together with what a letter brought, it keeps letters that come again after a break from counting twice.
 */
export type HandledLetters = { readonly [sender: string]: string }

/** An id names the sender, one run of the sender's application, and the place of the letter in that run. */
const parts = (id: string) => id.split(' ') as [sender: string, run: string, place: string]

export function isHandled(handled: HandledLetters, id: string): boolean {
  const [sender, run, place] = parts(id)
  const [, lastRun, lastPlace] = parts(handled[sender] ?? '')
  return run === lastRun && Number(place) <= Number(lastPlace)
}

export const withHandled = (handled: HandledLetters, id: string): HandledLetters => ({
  ...handled,
  [parts(id)[0]]: id,
})
